#include "window/listener_set.h"

#include <algorithm>

#include "window/application.h"

void ListenerSet::add(Application* application) {
    if (application && !contains(application))
        members_.push_back(application);
}

void ListenerSet::remove(Application* application) {
    std::erase(members_, application);
}

void ListenerSet::broadcast(const Application* except, bool commit) {
    // A member's refresh may end other screens and make new ones.
    const std::vector<Application*> members = members_;
    for (Application* member : members) {
        if (member != except && contains(member))
            member->update(false, commit);
    }
}

void ListenerSet::invalidateAll() {
    for (Application* member : members_)
        member->markStale();
}

bool ListenerSet::contains(const Application* application) const {
    return std::find(members_.begin(), members_.end(), application) != members_.end();
}
