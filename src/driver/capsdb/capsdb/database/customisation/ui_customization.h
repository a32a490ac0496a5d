// What an administrator changes in a model before its locks. Every operation answers whether the
// model was customised.
#pragma once

#include <string>

#include "database/customisation/group_policy.h"

class CustomizationFile;
class FeatureLockPolicy;
class ItemTable;

// New limits of texts, and other data values of options.
bool applyModifyItems(ItemTable& table, const CustomizationFile& file);
bool applyPolicyStringLimits(ItemTable& table, const std::vector<PolicyStringLimit>& limits);

bool addCustomerId(ItemTable& table, const CustomizationFile& file);
// When the device is asked for its configuration, whatever a printer was told before.
bool addBidiUpdateItems(ItemTable& table, const CustomizationFile& file,
                        const FeatureLockPolicy& locks);

// What items begin with, and whether they are shown. `lockValues`: the user can't change them.
bool applyDeviceSettings(ItemTable& table, const CustomizationFile& file,
                         std::u16string_view driverName, bool lockValues);
bool applyPolicyDefaults(ItemTable& table, const std::vector<PolicySetting>& settings);
