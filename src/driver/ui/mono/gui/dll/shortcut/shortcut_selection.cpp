#include "shortcut/shortcut_selection.h"

ShortcutSelection::ShortcutSelection(const std::u16string& currentId,
                                     std::shared_ptr<ShortcutCollection> collection,
                                     std::shared_ptr<ShortcutState> state)
    : state_(std::move(state)),
      collection_(std::move(collection)),
      current_(currentId.empty() ? defaultShortcutId : currentId),
      default_(std::make_shared<FixedShortcut>(defaultShortcutId, state_)),
      untitled_(std::make_shared<FixedShortcut>(untitledShortcutId, nullptr)) {
    const std::shared_ptr<Shortcut> shortcut = find(current_);
    if (!shortcut || shortcut == untitled_) {
        current_ = untitledShortcutId;
        state_->select(state_->changedValues());
    } else {
        if (shortcut == default_)
            state_->select(shortcut->settings());
        else
            state_->selectOutcome(shortcut->settings());
        checkModified();
    }
}

WideStrings ShortcutSelection::ids() const {
    WideStrings ids = collection_->ids();
    ids.insert(ids.begin(), defaultShortcutId);
    if (current_ == untitledShortcutId)
        ids.push_back(untitledShortcutId);
    return ids;
}

std::shared_ptr<Shortcut> ShortcutSelection::find(const std::u16string& id) const {
    if (id == defaultShortcutId)
        return default_;
    return id == untitledShortcutId ? untitled_ : collection_->find(id);
}

std::u16string ShortcutSelection::current() {
    // Its settings outlive a shortcut that was deleted.
    if (!find(current_))
        current_ = untitledShortcutId;
    return current_;
}

WideStrings ShortcutSelection::select(const std::u16string& id) {
    const std::shared_ptr<Shortcut> shortcut = find(id);
    if (!shortcut)
        return {};
    WideStrings failed = shortcut->apply();
    // Only now: whoever was told of a changed setting meanwhile compared it with the old shortcut.
    current_ = id;
    return failed;
}

bool ShortcutSelection::checkModified() {
    if (!state_->differs())
        return false;
    current_ = untitledShortcutId;
    return true;
}

bool ShortcutSelection::canRegister() const {
    return current_ == untitledShortcutId && collection_->canAddPersonal();
}

std::u16string ShortcutSelection::registerShortcut(const StoredShortcut::Properties& properties) {
    const std::u16string id = collection_->registerShortcut(properties);
    if (!id.empty())
        select(id);
    return id;
}
