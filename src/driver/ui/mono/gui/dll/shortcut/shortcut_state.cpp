#include "shortcut/shortcut_state.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/capabilities/feature_values.h"
#include "foundation/text/strings.h"
#include "shortcut/shortcut_storage.h"
#include "window/application.h"

ShortcutState::ShortcutState(std::shared_ptr<Application> application, ShortcutStorage& factory,
                             bool ignoreMissing)
    : featureNames_(factory.readList(shortcutIndex, u"features")),
      application_(std::move(application)),
      ignoreMissing_(ignoreMissing) {
    if (featureNames_.empty())
        throw std::runtime_error("No settings for shortcuts");
    for (const std::u16string& name : featureNames_) {
        if (const CDB_Item_S* item = application_->getItem(name))
            defaults_.emplace(name, textOrEmpty(item->resetValue));
    }
}

bool ShortcutState::isOffered(const ShortcutSettings& settings) const {
    return std::ranges::all_of(settings, [this](const auto& setting) {
        const CDB_Item_S* item = application_->getItem(setting.first);
        if (!item || !isItemKind(item->kind, u"pickone"))
            return item != nullptr;
        const WideStrings options = getPickOneElementNames(item, false);
        return std::ranges::find(options, setting.second) != options.end();
    });
}

ShortcutSettings ShortcutState::changedValues() const {
    ShortcutSettings changed;
    for (const auto& [name, defaultValue] : defaults_) {
        const NullableText value = application_->getValue(name);
        if (!value.isNull() && value.text() != defaultValue)
            changed.emplace(name, value.text());
    }
    return changed;
}

ShortcutSettings ShortcutState::overDefaults(const ShortcutSettings& settings) const {
    ShortcutSettings all = defaults_;
    for (auto& [name, value] : all) {
        if (const auto setting = settings.find(name); setting != settings.end())
            value = setting->second;
    }
    return all;
}

void ShortcutState::select(const ShortcutSettings& settings) {
    expected_ = overDefaults(settings);
}

bool ShortcutState::differs() const {
    return std::ranges::any_of(expected_, [this](const auto& setting) {
        const NullableText value = application_->getValue(setting.first);
        return !value.isNull() && value.text() != setting.second;
    });
}

WideStrings ShortcutState::applySettings(const ShortcutSettings& settings) {
    application_->setValues(overDefaults(settings), true);
    // Some settings change others: what came out is what the shortcut means here.
    expected_.clear();
    for (const std::u16string& name : featureNames_) {
        const NullableText value = application_->getValue(name);
        if (!value.isNull())
            expected_.emplace(name, value.text());
    }
    WideStrings failed;
    for (const auto& [name, value] : settings) {
        const auto present = expected_.find(name);
        const bool isMissing = present == expected_.end();
        if (isMissing
                ? !ignoreMissing_ && std::ranges::find(featureNames_, name) != featureNames_.end()
                : present->second != value)
            failed.push_back(name);
    }
    return failed;
}

void ShortcutState::applyDefaults() {
    application_->resetValues(featureNames_);
    expected_ = defaults_;
}
