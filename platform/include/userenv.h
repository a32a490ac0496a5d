// User profiles.
#pragma once

#include <windef.h>

PLATFORM_API BOOL GetAllUsersProfileDirectoryW(LPWSTR folder, DWORD* size);
