// Share modes, between all handles of all processes. They are locks on bytes far beyond the file's
// end, one for each use that a handle makes and one for each that it denies to others; the host
// drops them when their process dies.
#pragma once

#include <windef.h>

namespace platform {

// As the bits of a share mode.
enum FileUse : unsigned { usesRead = 1, usesWrite = 2, usesDelete = 4 };

unsigned usesOf(DWORD access);

// Whoever opens the file waits while this lives.
class ShareGate {
public:
    explicit ShareGate(int file);
    ~ShareGate();
    ShareGate(const ShareGate&) = delete;
    ShareGate& operator=(const ShareGate&) = delete;

    // Whether the file may be used so beside those who have it open.
    bool allows(unsigned uses, DWORD shareMode) const;

private:
    int file_;
};

// Takes the file for such use; false when others don't allow it. The descriptor must be readable.
bool lockShare(int file, unsigned uses, DWORD shareMode);
// Before the descriptor is closed: a child process may still hold a copy.
void unlockShare(int file);

}  // namespace platform
