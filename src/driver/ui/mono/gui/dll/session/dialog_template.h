#pragma once

#include <windef.h>

#include <string>

// Gives the pages' template in the resource library another size, where it isn't 0, and has it laid
// out from right to left. It stays so as long as the library is loaded.
void patchDialogTemplate(HMODULE resourceModule, const std::u16string& name, LONG width,
                         LONG height, bool rightToLeft);
