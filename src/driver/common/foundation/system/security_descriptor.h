// Access lists for objects that the spooler, its hosts and every user's applications share.
#pragma once

#include <minwinbase.h>
#include <securitybaseapi.h>

#include <string>
#include <vector>

enum class Account : DWORD {
    Administrators = 0,
    LocalSystem = 1,
    CreatorOwner = 2,
    Everyone = 3,
    Named = 4
};

struct AccessEntry {
    Account kind = Account::Everyone;
    bool allow = true;
    DWORD mask = 0;
    std::u16string account;
};
using AccessList = std::vector<AccessEntry>;

// Null on any failure. Denials come first; an empty list denies everyone.
PSECURITY_DESCRIPTOR buildSecurityDescriptor(const AccessList& entries);
void freeSecurityDescriptor(PSECURITY_DESCRIPTOR descriptor);

// What the calls that create an object take: the access list, for handles that child processes
// inherit. Without a list, or with one that can't be built, the creator's default holds.
class SharedAttributes {
public:
    explicit SharedAttributes(const AccessList* entries);
    ~SharedAttributes();
    SharedAttributes(const SharedAttributes&) = delete;
    SharedAttributes& operator=(const SharedAttributes&) = delete;

    SECURITY_ATTRIBUTES* get() { return attributes_.lpSecurityDescriptor ? &attributes_ : nullptr; }

private:
    SECURITY_ATTRIBUTES attributes_;
};

// A mutex of the global namespace that every account may use; null when refused.
HANDLE createGlobalMutex(const std::u16string& name);
