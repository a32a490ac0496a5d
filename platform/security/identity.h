// Who the process and its threads work for.
#pragma once

#include <string>

namespace platform {

struct Account {
    std::u16string name;
    std::u16string domain;
};

Account processAccount();
// The client whose token the calling thread carries, else the process's account.
Account effectiveAccount();

}  // namespace platform
