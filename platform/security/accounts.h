// Accounts and their security identifiers.
#pragma once

#include <securitybaseapi.h>

#include <vector>

#include "security/identity.h"

namespace platform {

std::vector<BYTE> sidOfAccount(const Account& account);
// Users exist once the process has met them: an identifier made from a name can't be read back.
void rememberAccount(const Account& account);
// Everybody is but the accounts that setLimitedUsers names.
bool isAdministrator(const Account& account);

}  // namespace platform
