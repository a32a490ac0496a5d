#pragma once

#include <windef.h>

#include "sheet_plan.h"

// False for a picture that is too small to tell anything.
bool drawSheet(HDC context, SIZE picture, const SheetSettings& settings);
