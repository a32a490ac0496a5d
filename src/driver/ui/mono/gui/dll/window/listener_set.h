#pragma once

#include <vector>

class Application;

// The Applications of screens that show the same values. It owns none: an Application leaves its
// sets when it ends.
class ListenerSet {
public:
    void add(Application* application);
    void remove(Application* application);
    // Every member but one shows its values again.
    void broadcast(const Application* except, bool commit);
    const std::vector<Application*>& members() const { return members_; }
    // Every member reads its items anew at their next use.
    void invalidateAll();

private:
    bool contains(const Application* application) const;

    std::vector<Application*> members_;
};
