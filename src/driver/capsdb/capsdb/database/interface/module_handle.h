#pragma once

#include <windef.h>

// This module, known from its process attach on.
HMODULE databaseModule();
