// Files, folders and their times.
#pragma once

#include <minwinbase.h>
#include <windef.h>
#include <winnt.h>

// Declares the Win32 calls that open, read, position, date and search files, with the constants
// they take. CreateFileW yields the handle on which the reading, writing, size, position and time
// calls work, while the attribute, deletion and folder calls take a name instead. A search has its
// own handle, which passes from FindFirstFileW through FindNextFileW to FindClose.
inline constexpr DWORD FILE_SHARE_READ = 1;
inline constexpr DWORD FILE_SHARE_WRITE = 2;
inline constexpr DWORD FILE_SHARE_DELETE = 4;

inline constexpr DWORD CREATE_NEW = 1;
inline constexpr DWORD CREATE_ALWAYS = 2;
inline constexpr DWORD OPEN_EXISTING = 3;
inline constexpr DWORD OPEN_ALWAYS = 4;
inline constexpr DWORD TRUNCATE_EXISTING = 5;

inline constexpr DWORD FILE_ATTRIBUTE_READONLY = 0x01;
inline constexpr DWORD FILE_ATTRIBUTE_HIDDEN = 0x02;
inline constexpr DWORD FILE_ATTRIBUTE_DIRECTORY = 0x10;
inline constexpr DWORD FILE_ATTRIBUTE_NORMAL = 0x80;
inline constexpr DWORD FILE_ATTRIBUTE_REPARSE_POINT = 0x400;
// Has every bit set, so a test for FILE_ATTRIBUTE_DIRECTORY would succeed on it; compare with this
// value first.
inline constexpr DWORD INVALID_FILE_ATTRIBUTES = 0xFFFFFFFF;

inline constexpr DWORD FILE_BEGIN = 0;
inline constexpr DWORD FILE_END = 2;
inline constexpr DWORD INVALID_SET_FILE_POINTER = 0xFFFFFFFF;
// Also a valid low half: a size of 0x1FFFFFFFF gives this with a high half of 1, so GetLastError
// must tell the two apart.
inline constexpr DWORD INVALID_FILE_SIZE = 0xFFFFFFFF;

PLATFORM_API HANDLE CreateFileW(LPCWSTR name, DWORD access, DWORD shareMode,
                                SECURITY_ATTRIBUTES* security, DWORD disposition,
                                DWORD flagsAndAttributes, HANDLE templateFile);
// At the end of a file it succeeds with a count of 0.
PLATFORM_API BOOL ReadFile(HANDLE file, LPVOID buffer, DWORD count, DWORD* read, OVERLAPPED*);
PLATFORM_API BOOL WriteFile(HANDLE file, LPCVOID buffer, DWORD count, DWORD* written, OVERLAPPED*);
PLATFORM_API DWORD GetFileSize(HANDLE file, DWORD* high);
PLATFORM_API BOOL GetFileSizeEx(HANDLE file, LARGE_INTEGER* size);
PLATFORM_API DWORD SetFilePointer(HANDLE file, LONG distance, LONG* high, DWORD method);
PLATFORM_API BOOL SetFilePointerEx(HANDLE file, LARGE_INTEGER distance, LARGE_INTEGER* position,
                                   DWORD method);
PLATFORM_API BOOL GetFileTime(HANDLE file, FILETIME* creation, FILETIME* access, FILETIME* write);
PLATFORM_API BOOL SetFileTime(HANDLE file, const FILETIME* creation, const FILETIME* access,
                              const FILETIME* write);
PLATFORM_API LONG CompareFileTime(const FILETIME* first, const FILETIME* second);

PLATFORM_API DWORD GetFileAttributesW(LPCWSTR name);
PLATFORM_API BOOL SetFileAttributesW(LPCWSTR name, DWORD attributes);
PLATFORM_API BOOL DeleteFileW(LPCWSTR name);
PLATFORM_API BOOL CreateDirectoryW(LPCWSTR name, SECURITY_ATTRIBUTES* security);
PLATFORM_API BOOL RemoveDirectoryW(LPCWSTR name);

// Failure is INVALID_HANDLE_VALUE, not null; success already fills in the first match.
PLATFORM_API HANDLE FindFirstFileW(LPCWSTR pattern, WIN32_FIND_DATAW* found);
PLATFORM_API BOOL FindNextFileW(HANDLE search, WIN32_FIND_DATAW* found);
PLATFORM_API BOOL FindClose(HANDLE search);
