// Share modes, between all handles of all processes. They are locks on bytes far beyond the file's
// end, one for each use that a handle makes and one for each that it denies to others; the host
// drops them when their process dies.
#pragma once

#include <windef.h>

namespace platform {

// As the bits of a share mode.
enum FileUse : unsigned { usesRead = 1, usesWrite = 2, usesDelete = 4 };

unsigned usesOf(DWORD access);

// While it lives, whoever wants to deny a use of the file to others waits.
class ShareGate {
public:
    explicit ShareGate(int file);
    ~ShareGate();
    ShareGate(const ShareGate&) = delete;
    ShareGate& operator=(const ShareGate&) = delete;

private:
    int file_;
};

// Whether the file may be used so beside those who have it open.
bool othersAllow(int file, unsigned uses, DWORD shareMode);

// Takes the file for such use; false when others don't allow it. The descriptor must be readable.
bool lockShare(int file, unsigned uses, DWORD shareMode);
// Before the descriptor is closed: a child process may still hold a copy.
void unlockShare(int file);

}  // namespace platform
