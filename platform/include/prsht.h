// Pages of a property sheet.
#pragma once

#include <windef.h>

DECLARE_HANDLE(HPROPSHEETPAGE);
