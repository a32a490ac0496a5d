#include "shortcut/shortcut_collection.h"

ShortcutCollection::ShortcutCollection(std::shared_ptr<ShortcutContext> context)
    : context_(std::move(context)),
      sharedGroup_(std::make_unique<ShortcutGroup>(context_, ShortcutKind::Shared)),
      personalGroup_(std::make_unique<ShortcutGroup>(context_, ShortcutKind::Personal)) {}

std::shared_ptr<StoredShortcut> ShortcutCollection::find(const std::u16string& id,
                                                         BYTE groups) const {
    std::shared_ptr<StoredShortcut> shortcut;
    if (groups & sharedShortcuts)
        shortcut = sharedGroup_->find(id);
    if (!shortcut && groups & personalShortcuts)
        shortcut = personalGroup_->find(id);
    return shortcut;
}

WideStrings ShortcutCollection::ids(BYTE groups) const {
    WideStrings ids;
    if (groups & sharedShortcuts)
        ids = sharedGroup_->order();
    if (groups & personalShortcuts) {
        const WideStrings personal = personalGroup_->order();
        ids.insert(ids.end(), personal.begin(), personal.end());
    }
    return ids;
}

bool ShortcutCollection::canAddPersonal() const {
    return context_->storages().personal->rights().create;
}

void ShortcutCollection::snapshot() {
    if (personalBackup_)
        return;
    sharedBackup_ = sharedGroup_->clone();
    personalBackup_ = personalGroup_->clone();
}

void ShortcutCollection::rollBack() {
    if (!personalBackup_)
        return;
    sharedGroup_ = std::move(sharedBackup_);
    personalGroup_ = std::move(personalBackup_);
}

bool ShortcutCollection::store() {
    ShortcutGroup& shared = *sharedGroup_;
    ShortcutGroup& personal = *personalGroup_;
    const auto writeIndices = [&](bool keepRemoved) {
        return shared.writeIndex(personal.order(), keepRemoved) &&
               personal.writeIndex(shared.order(), keepRemoved);
    };
    // A shortcut that changes groups is listed in both before it leaves one.
    const bool isMoving = shared.hasRemoved() || personal.hasRemoved();
    if (!shared.writeShortcuts() || !personal.writeShortcuts() ||
        (isMoving && !writeIndices(true)) || !writeIndices(false))
        return false;
    shared.deleteRemoved();
    personal.deleteRemoved();
    sharedBackup_.reset();
    personalBackup_.reset();
    return true;
}

bool ShortcutCollection::change(BYTE groups, const std::function<bool(ShortcutGroup&)>& operation) {
    return (groups & sharedShortcuts && operation(*sharedGroup_)) ||
           (groups & personalShortcuts && operation(*personalGroup_));
}

std::u16string ShortcutCollection::moveToOtherGroup(const std::u16string& id) {
    // The shared shortcuts stand among the user's own then, and aren't arranged here.
    if (context_->ordering() == ShortcutOrdering::PerUser)
        return {};
    const bool isShared = sharedGroup_->find(id) != nullptr;
    ShortcutGroup& from = isShared ? *sharedGroup_ : *personalGroup_;
    ShortcutGroup& to = isShared ? *personalGroup_ : *sharedGroup_;
    const std::shared_ptr<StoredShortcut> shortcut = from.find(id);
    const std::u16string newId = shortcut ? to.add(*shortcut) : std::u16string();
    if (newId.empty())
        return {};
    if (from.remove(id))
        return newId;
    to.remove(newId);
    return {};
}

std::u16string ShortcutCollection::importShortcut(const ShortcutSettings& settings,
                                                  const StoredShortcut::Properties& properties) {
    return personalGroup_->addNew(settings, properties);
}

std::u16string ShortcutCollection::registerShortcut(const StoredShortcut::Properties& properties) {
    // An edit that may still be rolled back must not reach the storages.
    if (personalBackup_)
        return {};
    std::unique_ptr<ShortcutGroup> changed = personalGroup_->clone();
    const std::u16string id = changed->registerCurrent(properties);
    if (id.empty() || !changed->writeShortcuts() ||
        !changed->writeIndex(sharedGroup_->order(), false))
        return {};
    changed->deleteRemoved();
    personalGroup_ = std::move(changed);
    return id;
}
