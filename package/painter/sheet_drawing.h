#pragma once

#include <windows.h>

#include <map>
#include <string>

using SheetSettings = std::map<std::u16string, std::u16string>;

// False for a picture that is too small to tell anything.
bool drawSheet(HDC context, SIZE picture, const SheetSettings& settings);
