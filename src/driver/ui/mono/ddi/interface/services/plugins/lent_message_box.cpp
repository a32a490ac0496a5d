#include "services/plugins/lent_message_box.h"

#include <dbghelp.h>
#include <libloaderapi.h>
#include <memoryapi.h>

#include <string_view>

#include "foundation/storage/ini_configuration.h"

namespace {

ImportSlot* findMessageBox(HMODULE module) {
    ULONG size = 0;
    auto* slot = module ? static_cast<ImportSlot*>(ImageDirectoryEntryToData(
                              module, TRUE, IMAGE_DIRECTORY_ENTRY_IMPORT, &size))
                        : nullptr;
    while (slot && slot->name && slot->name != std::string_view("MessageBoxW"))
        ++slot;
    return slot && slot->name ? slot : nullptr;
}

void leadMessageBox(HMODULE module, FARPROC function) {
    ImportSlot* const slot = findMessageBox(module);
    DWORD before = 0;
    if (!slot || !function ||
        !VirtualProtect(&slot->function, sizeof slot->function, PAGE_READWRITE, &before))
        return;
    slot->function = function;
    VirtualProtect(&slot->function, sizeof slot->function, before, &before);
}

}  // namespace

LentMessageBox::LentMessageBox(HMODULE plugIn, HMODULE module) : plugIn_(plugIn) {
    const std::u16string path = readConfigFilePath(module, u"GUI_DllName", u"ui_scope");
    if (const ImportSlot* const slot = findMessageBox(GetModuleHandleW(path.c_str())))
        leadMessageBox(plugIn_, slot->function);
}

LentMessageBox::~LentMessageBox() {
    const HMODULE system = LoadLibraryW(u"user32.dll");
    leadMessageBox(plugIn_, GetProcAddress(system, "MessageBoxW"));
    FreeLibrary(system);
}
