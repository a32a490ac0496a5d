#include "system/last_error.h"

#include <errhandlingapi.h>

#include <utility>

namespace {

thread_local constinit DWORD lastError = 0;
thread_local constinit _se_translator_function translator = nullptr;

}  // namespace

DWORD GetLastError() {
    return lastError;
}

void SetLastError(DWORD code) {
    lastError = code;
}

_se_translator_function _set_se_translator(_se_translator_function newTranslator) {
    return std::exchange(translator, newTranslator);
}

BOOL platform::failWith(DWORD code) {
    SetLastError(code);
    return FALSE;
}
