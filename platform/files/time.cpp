#include <time.h>
#include <windows.h>

#include <chrono>

#include "files/host_file.h"
#include "system/last_error.h"

namespace {

using namespace platform;

constexpr LONGLONG ticksPerMillisecond = 10'000;

ULONGLONG ticksOf(const FILETIME& time) {
    return static_cast<ULONGLONG>(time.dwHighDateTime) << 32 | time.dwLowDateTime;
}

}  // namespace

LONG CompareFileTime(const FILETIME* first, const FILETIME* second) {
    const ULONGLONG left = ticksOf(*first);
    const ULONGLONG right = ticksOf(*second);
    return left < right ? -1 : left > right;
}

BOOL FileTimeToSystemTime(const FILETIME* fileTime, SYSTEMTIME* systemTime) {
    using namespace std::chrono;
    if (ticksOf(*fileTime) >> 63)
        return failWith(ERROR_INVALID_PARAMETER);
    const timespec host = toHostTime(*fileTime);
    const sys_seconds time{seconds(host.tv_sec)};
    const sys_days day = floor<days>(time);
    const year_month_day date(day);
    const hh_mm_ss clock(time - day);
    *systemTime = {static_cast<WORD>(static_cast<int>(date.year())),
                   static_cast<WORD>(static_cast<unsigned>(date.month())),
                   static_cast<WORD>(weekday(day).c_encoding()),
                   static_cast<WORD>(static_cast<unsigned>(date.day())),
                   static_cast<WORD>(clock.hours().count()),
                   static_cast<WORD>(clock.minutes().count()),
                   static_cast<WORD>(clock.seconds().count()),
                   static_cast<WORD>(host.tv_nsec / 1'000'000)};
    return TRUE;
}

BOOL SystemTimeToFileTime(const SYSTEMTIME* systemTime, FILETIME* fileTime) {
    using namespace std::chrono;
    const year_month_day date{year(systemTime->wYear), month(systemTime->wMonth),
                              day(systemTime->wDay)};
    if (systemTime->wYear < 1601 || systemTime->wYear > 30827 || !date.ok() ||
        systemTime->wHour > 23 || systemTime->wMinute > 59 || systemTime->wSecond > 59 ||
        systemTime->wMilliseconds > 999)
        return failWith(ERROR_INVALID_PARAMETER);
    const seconds time = sys_days(date).time_since_epoch() + hours(systemTime->wHour) +
                         minutes(systemTime->wMinute) + seconds(systemTime->wSecond);
    *fileTime = toFileTime({time.count(), systemTime->wMilliseconds * 1'000'000L});
    return TRUE;
}

BOOL FileTimeToLocalFileTime(const FILETIME* fileTime, FILETIME* localTime) {
    tzset();
    const time_t now = time(nullptr);
    tm local;
    localtime_r(&now, &local);
    const LONGLONG ticks =
        static_cast<LONGLONG>(ticksOf(*fileTime)) + local.tm_gmtoff * 1000 * ticksPerMillisecond;
    if (ticks < 0)
        return failWith(ERROR_INVALID_PARAMETER);
    *localTime = {static_cast<DWORD>(ticks), static_cast<DWORD>(ticks >> 32)};
    return TRUE;
}
