#include "foundation/system/structured_exception.h"

#include <cstdio>

structured_exception::structured_exception(DWORD code, const EXCEPTION_POINTERS* information)
    : address_(information && information->ExceptionRecord
                   ? information->ExceptionRecord->ExceptionAddress
                   : nullptr) {
    char number[16];
    std::snprintf(number, sizeof(number), "0x%x\n", code);
    message_ = std::string("unspecified Structured Exception") + number;
}

void translateStructuredException(DWORD code, EXCEPTION_POINTERS* information) {
    switch (code) {
        case EXCEPTION_ACCESS_VIOLATION:
            throw access_violation(code, information);
        case EXCEPTION_FLT_DIVIDE_BY_ZERO:
        case EXCEPTION_INT_DIVIDE_BY_ZERO:
            throw divide_by_zero(code, information);
        default:
            throw structured_exception(code, information);
    }
}

_se_translator_function installSeTranslator() {
    return _set_se_translator(translateStructuredException);
}
