#include "files/share_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#include <windows.h>

#include <optional>

namespace platform {

namespace {

constexpr off_t firstByte = off_t{1} << 62;
constexpr unsigned useCount = 3;
constexpr unsigned allUses = usesRead | usesWrite | usesDelete;

// Calls with each run of bits that are set: its first byte and its length.
template <class Action>
bool forEachRun(unsigned bits, Action action) {
    for (unsigned first = 0; bits >> first;) {
        if (!(bits >> first & 1)) {
            ++first;
            continue;
        }
        unsigned length = 1;
        while (bits >> (first + length) & 1)
            ++length;
        if (!action(firstByte + first, length))
            return false;
        first += length;
    }
    return true;
}

struct flock byteRange(short type, off_t start, unsigned length) {
    struct flock range {};
    range.l_type = type;
    range.l_whence = SEEK_SET;
    range.l_start = start;
    range.l_len = length;
    return range;
}

}  // namespace

unsigned usesOf(DWORD access) {
    unsigned uses = 0;
    if (access & (GENERIC_READ | GENERIC_ALL))
        uses |= usesRead;
    if (access & (GENERIC_WRITE | GENERIC_ALL))
        uses |= usesWrite;
    if (access & (DELETE | GENERIC_ALL))
        uses |= usesDelete;
    return uses;
}

ShareGate::ShareGate(int file) : file_(file) {
    flock(file_, LOCK_EX);
}

ShareGate::~ShareGate() {
    flock(file_, LOCK_UN);
}

bool othersAllow(int file, unsigned uses, DWORD shareMode) {
    const unsigned denied = ~shareMode & allUses;
    return forEachRun(denied | uses << useCount, [&](off_t start, unsigned length) {
        struct flock range = byteRange(F_WRLCK, start, length);
        // Where the host has no such locks, nothing is denied.
        return fcntl(file, F_OFD_GETLK, &range) != 0 || range.l_type == F_UNLCK;
    });
}

bool lockShare(int file, unsigned uses, DWORD shareMode) {
    if (!uses)
        return true;
    const unsigned denied = ~shareMode & allUses;
    // Who denies nothing passes by: a process may be stopped inside the gate.
    std::optional<ShareGate> gate;
    if (denied)
        gate.emplace(file);
    // Shown before it looks, so that at least one of two that don't go together sees the other.
    forEachRun(uses | denied << useCount, [&](off_t start, unsigned length) {
        struct flock range = byteRange(F_RDLCK, start, length);
        fcntl(file, F_OFD_SETLK, &range);
        return true;
    });
    if (othersAllow(file, uses, shareMode))
        return true;
    unlockShare(file);
    return false;
}

void unlockShare(int file) {
    struct flock range = byteRange(F_UNLCK, firstByte, 2 * useCount);
    fcntl(file, F_OFD_SETLK, &range);
}

}  // namespace platform
