#pragma once

#include <windef.h>

#include <vector>

inline constexpr WORD noControlId = 0xFFFF;
inline constexpr WORD firstControlId = 1000;
inline constexpr WORD lastControlId = 32767;

// The identifiers by which the controls of one screen are told apart, its sub-screens' included.
class ControlIdPool {
public:
    explicit ControlIdPool(WORD first = firstControlId, WORD last = lastControlId,
                           WORD fallback = noControlId)
        : last_(last), first_(first), fallback_(fallback), next_(first) {}

    // The one given back last comes first; the fallback when all are in use.
    WORD allocate();
    void release(WORD id);

private:
    WORD last_;
    WORD first_;
    WORD fallback_;
    WORD next_;
    std::vector<WORD> free_;
};
