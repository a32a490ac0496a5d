#pragma once

#include "foundation/system/basic_types.h"

class CustomizationFile;
class ItemTable;
class PrinterInfoAccessor;
class XmlValue;
struct PolicySetting;

// Locks items to what an administrator decided. The user can't leave a lock, unlike a preset, which
// only changes what an item begins with. Every operation answers whether the model was customised.
class FeatureLockPolicy {
public:
    FeatureLockPolicy(ItemTable& table, const PrinterInfoAccessor& printer);

    // An item keeps the first of its locks.
    bool applyFileLocks(const CustomizationFile& file) const;
    // Replaces earlier locks.
    bool applyGroupPolicy(const std::vector<PolicySetting>& settings) const;
    bool lockItemValue(std::u16string_view itemName, const std::u16string& value) const;

private:
    void lockFeature(const CustomizationFile& file, const std::u16string& itemName,
                     const XmlValue& fixValue) const;
    bool presetItemValue(std::u16string_view itemName, std::u16string_view value) const;
    // Of the values that contain "@", only "@loginname" has a meaning.
    std::u16string substituteLoginName(const std::u16string& value) const;

    ItemTable& table_;
    const PrinterInfoAccessor& printer_;
    bool halfLocksHold_;
};
