#pragma once

#include "shortcut/shortcut.h"
#include "shortcut/shortcut_context.h"

// Shortcuts that are arranged together: those for all users, or the user's own, which may stand
// among the others. Changes stay in memory until they are written.
class ShortcutGroup {
public:
    // `ownKind` is where new shortcuts go, Shared or Personal.
    ShortcutGroup(std::shared_ptr<ShortcutContext> context, ShortcutKind ownKind);
    // Shares nothing that changes.
    std::unique_ptr<ShortcutGroup> clone() const;

    // Identifiers as they are shown.
    WideStrings order() const;
    std::shared_ptr<StoredShortcut> find(const std::u16string& id) const;

    // These answer the new identifier, empty when the user may not.
    std::u16string add(const StoredShortcut& shortcut);
    std::u16string addNew(const ShortcutSettings& settings,
                          const StoredShortcut::Properties& properties);
    // The present settings, perhaps in place of a shortcut of the same name.
    std::u16string registerCurrent(const StoredShortcut::Properties& properties);

    // False when nothing changed.
    bool remove(const std::u16string& id);
    bool moveUp(const std::u16string& id);
    bool moveDown(const std::u16string& id);
    // Brings the shipped shortcuts back, to the top.
    bool restoreFactory();

    // In this order; a step that failed must end the writing. Until the last one, what was removed
    // is still there.
    bool writeShortcuts();
    // With `keepRemoved`, the index still lists what was removed. `other` are the identifiers of
    // the group beside this one.
    bool writeIndex(const WideStrings& other, bool keepRemoved);
    void deleteRemoved();
    bool hasRemoved() const { return !removed_.empty(); }

private:
    void load();
    // Empty for a shipped one that the device can't follow, too.
    std::shared_ptr<StoredShortcut> open(const std::u16string& id,
                                         const std::shared_ptr<ShortcutStorage>& storage);
    WideStrings loadPerUserOrder();
    void endPerUserOrder(WideStrings& order);
    bool isHiddenFromAll(const ShortcutStorage& storage, const std::u16string& id,
                         const WideStrings& order) const;
    bool move(const std::u16string& id, std::ptrdiff_t distance);
    bool writeCommonIndex(bool keepRemoved);
    bool writePerUserOrder(const WideStrings& order);

    std::shared_ptr<ShortcutContext> context_;
    std::shared_ptr<ShortcutStorage> storage_;
    // Those that are shown and those removed.
    std::map<std::u16string, std::shared_ptr<StoredShortcut>> shortcuts_;
    // Those that aren't shown at present keep their places in it: shipped ones for other devices,
    // as the printer may become one of those, and what can't be read.
    WideStrings order_;
    WideStrings removed_;
    // Stored here, but at present not to be read: they stay listed.
    WideStrings unreadable_;
    bool changed_ = false;
};
