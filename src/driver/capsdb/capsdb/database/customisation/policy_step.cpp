#include "database/customisation/policy_step.h"

bool applyPolicies(CapsDatabase&, const std::u16string&, ItemTable&, bool) {
    return true;
}
