#pragma once

#include "shortcut/shortcut_collection.h"

// The shortcuts to choose from, the two fixed ones among them, and the one that the present
// settings match.
class ShortcutSelection {
public:
    // An empty identifier stands for the defaults.
    ShortcutSelection(const std::u16string& currentId,
                      std::shared_ptr<ShortcutCollection> collection,
                      std::shared_ptr<ShortcutState> state);

    // "untitled" only while it is current.
    WideStrings ids() const;
    std::shared_ptr<Shortcut> find(const std::u16string& id) const;
    std::u16string current();
    // Puts a shortcut into effect. Answers the settings that didn't take.
    WideStrings select(const std::u16string& id);
    // Whether the settings have left the current shortcut; "untitled" is current then.
    bool checkModified();
    bool canRegister() const;
    // Answers the new shortcut's identifier, empty when it isn't stored.
    std::u16string registerShortcut(const StoredShortcut::Properties& properties);

private:
    std::shared_ptr<ShortcutState> state_;
    std::shared_ptr<ShortcutCollection> collection_;
    std::u16string current_;
    std::shared_ptr<Shortcut> default_;
    std::shared_ptr<Shortcut> untitled_;
};
