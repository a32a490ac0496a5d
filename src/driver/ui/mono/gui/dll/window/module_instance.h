#pragma once

#include <windef.h>

// This module's handle: it tells where the files beside the module lie.
HMODULE getModuleInstance();
// When the module is loaded.
void setModuleInstance(HMODULE instance);
