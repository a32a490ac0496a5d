#include <dbghelp.h>
#include <libloaderapi.h>

PVOID ImageDirectoryEntryToData(PVOID module, BOOLEAN, USHORT directory, ULONG* size) {
    if (size)
        *size = 0;
    const char* table = directory == IMAGE_DIRECTORY_ENTRY_IMPORT     ? "moduleImports"
                        : directory == IMAGE_DIRECTORY_ENTRY_RESOURCE ? "moduleResources"
                                                                      : nullptr;
    return table ? reinterpret_cast<PVOID>(GetProcAddress(static_cast<HMODULE>(module), table))
                 : nullptr;
}
