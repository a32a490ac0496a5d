#include "shortcut/shortcut.h"

#include <stdexcept>

#include "foundation/text/text_conversion.h"
#include "shortcut/shortcut_storage.h"

namespace {

constexpr const char* settingsMember = "settings";

std::u16string textOf(const Json::Value& value) {
    return value.isString() ? utf8ToWide(value.asString()) : std::u16string();
}

}  // namespace

std::u16string FixedShortcut::property(const std::u16string& key) const {
    if (key == u"name_id")
        return id() + u"_name";
    return key == u"comment_id" ? id() + u"_comment" : std::u16string();
}

ShortcutSettings FixedShortcut::settings() const {
    return state() ? state()->defaults() : ShortcutSettings();
}

WideStrings FixedShortcut::apply() {
    if (state())
        state()->applyDefaults();
    return {};
}

StoredShortcut::StoredShortcut(std::u16string id, std::shared_ptr<ShortcutStorage> storage,
                               std::shared_ptr<ShortcutState> state, ShortcutSettings settings,
                               Properties properties)
    : Shortcut(std::move(id), std::move(state)),
      storage_(std::move(storage)),
      settings_(std::move(settings)),
      properties_(std::move(properties)) {
    if (properties_.empty())
        throw std::invalid_argument("properties is empty");
}

std::shared_ptr<StoredShortcut> StoredShortcut::open(
    const std::u16string& id, const std::shared_ptr<ShortcutStorage>& storage,
    const std::shared_ptr<ShortcutState>& state) {
    const Json::Value& document = storage->document(id);
    if (!document.isObject())
        return nullptr;
    Properties properties;
    ShortcutSettings settings;
    for (const std::string& name : document.getMemberNames()) {
        const Json::Value& member = document[name];
        if (name != settingsMember) {
            properties[utf8ToWide(name)] = textOf(member);
        } else if (member.isObject()) {
            for (const std::string& setting : member.getMemberNames())
                settings[utf8ToWide(setting)] = textOf(member[setting]);
        }
    }
    if (properties.empty())
        return nullptr;
    auto shortcut = std::make_shared<StoredShortcut>(id, storage, state, std::move(settings),
                                                     std::move(properties));
    shortcut->isStored_ = true;
    shortcut->changed_ = false;
    return shortcut;
}

std::shared_ptr<StoredShortcut> StoredShortcut::copyAs(
    const std::u16string& id, const std::shared_ptr<ShortcutStorage>& storage) const {
    return std::make_shared<StoredShortcut>(id, storage, state(), settings_, properties_);
}

ShortcutKind StoredShortcut::type() const {
    return storage_->kind();
}

std::u16string StoredShortcut::property(const std::u16string& key) const {
    const auto found = properties_.find(key);
    return found == properties_.end() || !storage_->rights().read ? std::u16string()
                                                                  : found->second;
}

bool StoredShortcut::setProperty(const std::u16string& key, const std::u16string& text) {
    if (!storage_->rights().modify)
        return false;
    properties_[key] = text;
    changed_ = true;
    return true;
}

bool StoredShortcut::equals(const StoredShortcut& other) const {
    return id() == other.id() && settings_ == other.settings_ && properties_ == other.properties_;
}

bool StoredShortcut::save() {
    if (!changed_)
        return true;
    // Somebody deleted it meanwhile: written alone, it would be listed nowhere.
    if (isStored_ && !storage_->exists(id()))
        return false;
    Json::Value document = isStored_ ? storage_->document(id()) : Json::Value();
    if (!document.isObject()) {
        document = Json::Value(Json::objectValue);
        Json::Value& settings = document[settingsMember] = Json::Value(Json::objectValue);
        for (const auto& [name, value] : settings_)
            settings[wideToUtf8(name)] = wideToUtf8(value);
    }
    for (const auto& [key, text] : properties_)
        document[wideToUtf8(key)] = wideToUtf8(text);
    if (!storage_->save(id(), document))
        return false;
    isStored_ = true;
    changed_ = false;
    return true;
}
