#pragma once

#include <windef.h>

#include <string>

// A file time as people read it, to the second.
struct DateTime {
    WORD year = 0;
    WORD month = 1;
    WORD day = 1;
    WORD hour = 0;
    WORD minute = 0;
    WORD second = 0;

    static DateTime fromSystemTime(const SYSTEMTIME& time);
    SYSTEMTIME toSystemTime() const;

    // "2024-01-05 09:30:07"
    std::u16string formatDateTime() const;
    // "20240105093007"
    std::u16string formatDateTimeCompact() const;

    bool operator==(const DateTime&) const = default;
};
