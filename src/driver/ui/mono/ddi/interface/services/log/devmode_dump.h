// DEVMODEs as log records show them: without what belongs to the user.
#pragma once

#include <wingdi.h>

#include "foundation/system/basic_types.h"

std::u16string dumpPublicDevmode(const DEVMODEW* devmode);
// Empty for a DEVMODE of another driver.
std::u16string dumpPrivateDevmode(const DEVMODEW* devmode);
// The same for a private part that the print-schema service passes on its own.
std::u16string dumpPrivateDevmodeArea(const BYTE* area, DWORD size);
// A settings stream.
std::u16string renderSettingsArea(const BYTE* bytes, std::size_t length);
