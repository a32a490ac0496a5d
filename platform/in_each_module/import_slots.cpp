// The module's calls of functions that can be redirected for it alone go through these slots.
#include <platform/import_slots.h>

// Under the system's own name this stands in front of the platform's function, for this module.
extern "C" [[gnu::visibility("hidden")]] int MessageBoxW(HWND owner, LPCWSTR text, LPCWSTR caption,
                                                         UINT type) {
    return reinterpret_cast<decltype(&MessageBoxW)>(moduleImports[0].function)(owner, text, caption,
                                                                               type);
}

ImportSlot moduleImports[] = {
    {"USER32.dll", "MessageBoxW", reinterpret_cast<FARPROC>(&systemMessageBoxW)},
    {},
};
