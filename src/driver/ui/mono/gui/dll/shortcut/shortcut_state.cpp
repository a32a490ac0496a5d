#include "shortcut/shortcut_state.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/capabilities/feature_values.h"
#include "foundation/text/strings.h"
#include "shortcut/shortcut_storage.h"
#include "window/application.h"

namespace {

// Shortcuts hold lengths in millimetres and, for devices that offer it, once more in inches with
// the unit that the user chose.
bool isOtherUnit(const std::u16string& name) {
    return name.ends_with(u"_inch") || name.ends_with(u"_unit");
}

}  // namespace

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
            return item || isOtherUnit(setting.first);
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

ShortcutSettings ShortcutState::presentValues(const WideStrings& names) const {
    ShortcutSettings values;
    for (const std::u16string& name : names) {
        const NullableText value = application_->getValue(name);
        if (!value.isNull())
            values.emplace(name, value.text());
    }
    return values;
}

void ShortcutState::select(const ShortcutSettings& settings) {
    expected_ = overDefaults(settings);
}

void ShortcutState::selectOutcome(const ShortcutSettings& settings) {
    select(settings);
    if (!differs())
        return;
    // Some settings change others. Only what differs is tried out: where the settings came from
    // this shortcut, that changes nothing.
    const ShortcutSettings before = presentValues(application_->getFeatureNames());
    ShortcutSettings wanted = expected_;
    std::erase_if(wanted, [&](const auto& setting) {
        const auto present = before.find(setting.first);
        return present == before.end() || present->second == setting.second;
    });
    application_->setValues(wanted, true);
    expected_ = presentValues(featureNames_);
    ShortcutSettings changed = before;
    std::erase_if(changed, [&](const auto& setting) {
        return application_->getValue(setting.first).text() == setting.second;
    });
    if (!changed.empty())
        application_->setValues(changed, true);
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
    expected_ = presentValues(featureNames_);
    WideStrings failed;
    for (const auto& [name, value] : settings) {
        const auto present = expected_.find(name);
        const bool isMissing = present == expected_.end();
        if (isMissing ? !ignoreMissing_ && !isOtherUnit(name) &&
                            std::ranges::find(featureNames_, name) != featureNames_.end()
                      : present->second != value)
            failed.push_back(name);
    }
    return failed;
}

void ShortcutState::applyDefaults() {
    application_->resetValues(featureNames_);
    expected_ = presentValues(featureNames_);
}
