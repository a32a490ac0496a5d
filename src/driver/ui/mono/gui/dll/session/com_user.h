#pragma once

class CriticalSection;

// Keeps COM initialised for the sheets of this module. Since Windows Vista the system does that
// itself.
class ComUser {
public:
    explicit ComUser(CriticalSection* lock);
    ~ComUser();
    ComUser(const ComUser&) = delete;
    ComUser& operator=(const ComUser&) = delete;

private:
    CriticalSection* lock_;
};
