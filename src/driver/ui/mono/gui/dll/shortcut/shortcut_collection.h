#pragma once

#include <functional>

#include "shortcut/shortcut_group.h"

// Which groups an operation means; both by default.
enum ShortcutGroups : BYTE { sharedShortcuts = 1, personalShortcuts = 2, allShortcuts = 3 };

// All shortcuts of a sheet but the two fixed ones.
class ShortcutCollection {
public:
    explicit ShortcutCollection(std::shared_ptr<ShortcutContext> context);

    std::shared_ptr<StoredShortcut> find(const std::u16string& id,
                                         BYTE groups = allShortcuts) const;
    // As they are shown.
    WideStrings ids(BYTE groups = allShortcuts) const;
    const ShortcutGroup& sharedGroup() const { return *sharedGroup_; }
    const ShortcutGroup& personalGroup() const { return *personalGroup_; }
    bool canAddPersonal() const;

    // From here on changes can be rolled back, and none is stored but by store. An edit that was
    // begun already goes on.
    void snapshot();
    void rollBack();
    // When it fails, some changes may be stored and others not; no shortcut is lost.
    bool store();

    // The first group that takes the change.
    bool change(BYTE groups, const std::function<bool(ShortcutGroup&)>& operation);
    // To the other group. Answers the shortcut's identifier there, empty when it stays.
    std::u16string moveToOtherGroup(const std::u16string& id);
    // As a personal shortcut. Answers its identifier, empty when the user may not.
    std::u16string importShortcut(const ShortcutSettings& settings,
                                  const StoredShortcut::Properties& properties);
    // The present settings as a personal shortcut, stored at once. Answers its identifier, empty
    // when it isn't stored.
    std::u16string registerShortcut(const StoredShortcut::Properties& properties);

private:
    std::shared_ptr<ShortcutContext> context_;
    std::unique_ptr<ShortcutGroup> sharedGroup_;
    std::unique_ptr<ShortcutGroup> personalGroup_;
    std::unique_ptr<ShortcutGroup> sharedBackup_;
    std::unique_ptr<ShortcutGroup> personalBackup_;
};
