#pragma once

#include "shortcut/shortcut_rights.h"
#include "shortcut/shortcut_state.h"

class ShortcutStorage;

// The text that stands for the settings as they are, when they match no shortcut.
inline const std::u16string untitledShortcutId = u"untitled";
inline const std::u16string defaultShortcutId = u"default";

// A named set of settings that takes effect in one step.
class Shortcut {
public:
    Shortcut(std::u16string id, std::shared_ptr<ShortcutState> state)
        : id_(std::move(id)), state_(std::move(state)) {}
    virtual ~Shortcut() = default;

    const std::u16string& id() const { return id_; }
    virtual ShortcutKind type() const = 0;
    // "name", "comment", or with "_id" after it the key of the wording. Empty when there is none.
    virtual std::u16string property(const std::u16string& key) const = 0;
    virtual ShortcutSettings settings() const = 0;
    // Answers the settings that didn't take.
    virtual WideStrings apply() = 0;

protected:
    const std::shared_ptr<ShortcutState>& state() const { return state_; }

private:
    std::u16string id_;
    std::shared_ptr<ShortcutState> state_;
};

// The two that are always there: all defaults, and, without a state, the settings as they are.
class FixedShortcut : public Shortcut {
public:
    using Shortcut::Shortcut;

    ShortcutKind type() const override {
        return state() ? ShortcutKind::Default : ShortcutKind::Untitled;
    }
    std::u16string property(const std::u16string& key) const override;
    ShortcutSettings settings() const override;
    WideStrings apply() override;
};

// One that a storage keeps as a document. Its settings never change.
class StoredShortcut : public Shortcut {
public:
    using Properties = std::map<std::u16string, std::u16string>;

    // Throws std::invalid_argument without properties.
    StoredShortcut(std::u16string id, std::shared_ptr<ShortcutStorage> storage,
                   std::shared_ptr<ShortcutState> state, ShortcutSettings settings,
                   Properties properties);
    // Null when there is no document to read.
    static std::shared_ptr<StoredShortcut> open(const std::u16string& id,
                                                const std::shared_ptr<ShortcutStorage>& storage,
                                                const std::shared_ptr<ShortcutState>& state);
    // The same under another identifier, to be stored elsewhere.
    std::shared_ptr<StoredShortcut> copyAs(const std::u16string& id,
                                           const std::shared_ptr<ShortcutStorage>& storage) const;

    const std::shared_ptr<ShortcutStorage>& storage() const { return storage_; }
    ShortcutKind type() const override;
    std::u16string property(const std::u16string& key) const override;
    ShortcutSettings settings() const override { return settings_; }
    WideStrings apply() override { return state()->applySettings(settings_); }

    // False when the user may not change it.
    bool setProperty(const std::u16string& key, const std::u16string& text);
    bool equals(const StoredShortcut& other) const;
    // Writes what isn't stored yet.
    bool save();

private:
    std::shared_ptr<ShortcutStorage> storage_;
    ShortcutSettings settings_;
    Properties properties_;
    // The storage has a document of it; only then its properties alone are written.
    bool isStored_ = false;
    bool changed_ = true;
};
