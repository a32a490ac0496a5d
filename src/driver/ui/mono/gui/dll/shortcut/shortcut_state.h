#pragma once

#include <map>
#include <memory>

#include "foundation/system/basic_types.h"

class Application;
class ShortcutStorage;

using ShortcutSettings = std::map<std::u16string, std::u16string>;

// The settings that shortcuts hold, and how the present ones compare with the chosen shortcut's.
class ShortcutState {
public:
    // With `ignoreMissing`, settings that the device lacks never count as failed. Throws
    // std::runtime_error when the factory's index names no settings.
    ShortcutState(std::shared_ptr<Application> application, ShortcutStorage& factory,
                  bool ignoreMissing);

    const std::shared_ptr<Application>& application() const { return application_; }
    const ShortcutSettings& defaults() const { return defaults_; }
    // Whether the device has them all, though perhaps not with its present options.
    bool isOffered(const ShortcutSettings& settings) const;
    // What differs from the defaults now.
    ShortcutSettings changedValues() const;

    // These settings are what `differs` compares with from now on; the rest is at its default.
    void select(const ShortcutSettings& settings);
    // The same with what they come to on this device. The present settings stay.
    void selectOutcome(const ShortcutSettings& settings);
    bool differs() const;
    // Makes them the present settings. Answers those that didn't take.
    WideStrings applySettings(const ShortcutSettings& settings);
    void applyDefaults();

private:
    ShortcutSettings overDefaults(const ShortcutSettings& settings) const;
    ShortcutSettings presentValues(const WideStrings& names) const;

    WideStrings featureNames_;
    ShortcutSettings defaults_;
    ShortcutSettings expected_;
    std::shared_ptr<Application> application_;
    bool ignoreMissing_;
};
