// What drivers keep with a printer: values in named groups below its registry key.
#include <windows.h>
#include <winspool.h>

#include <cstring>

#include "spooler/printer.h"

using namespace platform;
using spooler::Printer;

namespace {

// The group that GetPrinterDataW and SetPrinterDataW work on. The Ex calls reach the same values
// when given this name.
constexpr LPCWSTR driverDataKey = u"PrinterDriverData";

// Sets needed before it looks at the buffer, so a caller can ask for the size first. With 12 bytes
// stored and a size of 8, needed becomes 12, the answer is ERROR_MORE_DATA and data stays
// untouched.
DWORD giveData(const std::vector<BYTE>& stored, BYTE* data, DWORD size, DWORD* needed) {
    *needed = static_cast<DWORD>(stored.size());
    // An empty value succeeds even without a buffer, and memcpy is not reached with a null
    // pointer.
    if (stored.empty())
        return ERROR_SUCCESS;
    if (!data || size < stored.size())
        return ERROR_MORE_DATA;
    std::memcpy(data, stored.data(), stored.size());
    return ERROR_SUCCESS;
}

}  // namespace

DWORD GetPrinterDataExW(HANDLE printer, LPCWSTR keyName, LPCWSTR valueName, DWORD* type, BYTE* data,
                        DWORD size, DWORD* needed) {
    if (!keyName || !*keyName || !valueName || !needed)
        return ERROR_INVALID_PARAMETER;
    *needed = 0;
    auto object = findObject<Printer>(printer);
    if (!object)
        return ERROR_INVALID_HANDLE;
    return object->read([&](registry::KeyId key) -> DWORD {
        registry::KeyId group = registry::findKey(key, keyName);
        // A missing group and a missing value get the same answer.
        auto value = group ? registry::findValue(group, valueName) : std::nullopt;
        if (!value)
            return ERROR_FILE_NOT_FOUND;
        // Set before giveData checks the size, so the type is known even when the answer is
        // ERROR_MORE_DATA.
        if (type)
            *type = value->type;
        return giveData(value->data, data, size, needed);
    });
}

DWORD GetPrinterDataW(HANDLE printer, LPCWSTR valueName, DWORD* type, BYTE* data, DWORD size,
                      DWORD* needed) {
    return GetPrinterDataExW(printer, driverDataKey, valueName, type, data, size, needed);
}

DWORD SetPrinterDataExW(HANDLE printer, LPCWSTR keyName, LPCWSTR valueName, DWORD type,
                        const BYTE* data, DWORD size) {
    auto object = findObject<Printer>(printer);
    if (!object)
        return ERROR_INVALID_HANDLE;
    // Null data is accepted with a size of 0, which stores an empty value. The group must have a
    // name, because the printer's own settings, such as Port, are values of the key itself.
    if (!keyName || !*keyName || !valueName || (size != 0 && !data))
        return ERROR_INVALID_PARAMETER;
    return object->write([&](registry::KeyId key) -> DWORD {
        registry::setValue(registry::createKey(key, keyName), valueName, type, data, size);
        return ERROR_SUCCESS;
    });
}

DWORD SetPrinterDataW(HANDLE printer, LPCWSTR valueName, DWORD type, const BYTE* data, DWORD size) {
    return SetPrinterDataExW(printer, driverDataKey, valueName, type, data, size);
}

DWORD DeletePrinterDataExW(HANDLE printer, LPCWSTR keyName, LPCWSTR valueName) {
    auto object = findObject<Printer>(printer);
    if (!object)
        return ERROR_INVALID_HANDLE;
    if (!keyName || !*keyName || !valueName)
        return ERROR_INVALID_PARAMETER;
    return object->write([&](registry::KeyId key) -> DWORD {
        // Looked up rather than created, so a failed deletion leaves no empty group behind.
        registry::KeyId group = registry::findKey(key, keyName);
        return group && registry::deleteValue(group, valueName) ? ERROR_SUCCESS
                                                                : ERROR_FILE_NOT_FOUND;
    });
}
