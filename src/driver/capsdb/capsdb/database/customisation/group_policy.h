// What the group policies of the current user say about printing.
#pragma once

#include "foundation/system/basic_types.h"

class DataAccessAdapter;

enum class PolicyType {
    Lock,
    HalfLock,  // a lock only where the printer's access mode asks for it, else a preset
    Preset,
};

struct PolicySetting {
    std::u16string itemName;
    std::u16string value;
    PolicyType type;
};

// A new limit for the texts of an item.
struct PolicyStringLimit {
    std::u16string itemName;
    std::u16string property;
    std::u16string value;
};

struct GroupPolicy {
    // Later ones win.
    std::vector<PolicySetting> settings;
    std::vector<PolicyStringLimit> stringLimits;
};

// Empty unless the policies are switched on for this driver.
GroupPolicy readGroupPolicy(const DataAccessAdapter& data);
// Equal texts stand for equal policies; empty for none.
std::u16string listPolicies(const GroupPolicy& policy);
