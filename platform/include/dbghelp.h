// What a loaded module holds beside its code.
#pragma once

#include <platform/import_slots.h>
#include <platform/resources.h>

inline constexpr USHORT IMAGE_DIRECTORY_ENTRY_IMPORT = 1;
inline constexpr USHORT IMAGE_DIRECTORY_ENTRY_RESOURCE = 2;

// The module's table of redirectable imports (ImportSlot) or of resources (ModuleResource), which
// an empty entry ends. Null when it has none.
PLATFORM_API PVOID ImageDirectoryEntryToData(PVOID module, BOOLEAN mappedAsImage, USHORT directory,
                                             ULONG* size);
