// Conversions between time forms.
#pragma once

#include <windef.h>

PLATFORM_API BOOL FileTimeToSystemTime(const FILETIME* fileTime, SYSTEMTIME* systemTime);
PLATFORM_API BOOL SystemTimeToFileTime(const SYSTEMTIME* systemTime, FILETIME* fileTime);
// By the offset that holds now, whatever the time converted.
PLATFORM_API BOOL FileTimeToLocalFileTime(const FILETIME* fileTime, FILETIME* localTime);
