#include "foundation/printer/win_spool.h"

#include <errhandlingapi.h>
#include <winerror.h>
#include <winspool.h>

#include "foundation/storage/stored_values.h"
#include "foundation/system/checked_allocation.h"

namespace {

template <class Call>
bool succeeds(Call call) try {
    return call();
} catch (const std::exception&) {
    return false;
}

}  // namespace

std::unique_ptr<WinSpool> WinSpool::create(PrinterHandle* printer, CriticalSection* lock) {
    return ownChecked("WinSpool.", new (std::nothrow) WinSpool(printer, lock));
}

bool WinSpool::getData(const WCHAR* name, DWORD* type, BYTE* data, DWORD size, DWORD* needed) {
    return succeeds([&] {
        return type && printer_ &&
               GetPrinterDataW(printer_->getHandle(), name, type, data, size, needed) ==
                   ERROR_SUCCESS;
    });
}

bool WinSpool::getDataEx(const WCHAR* key, const WCHAR* name, DWORD* type, BYTE* data, DWORD size,
                         DWORD* needed) {
    return succeeds([&] {
        return type && printer_ &&
               GetPrinterDataExW(printer_->getHandle(), key, name, type, data, size, needed) ==
                   ERROR_SUCCESS;
    });
}

bool WinSpool::setData(const WCHAR* name, DWORD type, const BYTE* data, DWORD size) {
    return succeeds([&] {
        if (!data || size == 0 || !printer_)
            return false;
        const CriticalSectionGuard guard(lock_);
        return SetPrinterDataW(printer_->getHandle(), name, type, data, size) == ERROR_SUCCESS;
    });
}

bool WinSpool::setDataEx(const WCHAR* key, const WCHAR* name, DWORD type, const BYTE* data,
                         DWORD size) {
    return succeeds([&] {
        if (!data || size == 0 || !printer_)
            return false;
        const CriticalSectionGuard guard(lock_);
        return SetPrinterDataExW(printer_->getHandle(), key, name, type, data, size) ==
               ERROR_SUCCESS;
    });
}

bool WinSpool::getDataToVector(const WCHAR* name, DWORD* type, Bytes& bytes) {
    return succeeds([&] {
        return readWholeValue(bytes, [&](BYTE* data, DWORD size, DWORD* needed) {
            return getData(name, type, data, size, needed);
        });
    });
}

bool WinSpool::getDataExToVector(const WCHAR* key, const WCHAR* name, DWORD* type, Bytes& bytes) {
    return succeeds([&] {
        return readWholeValue(bytes, [&](BYTE* data, DWORD size, DWORD* needed) {
            return getDataEx(key, name, type, data, size, needed);
        });
    });
}

bool WinSpool::getPrinterDriver(const WCHAR* environment, DWORD level, Bytes& bytes) {
    return succeeds([&] {
        return level != 0 && printer_ &&
               readWholeValue(bytes, [&](BYTE* data, DWORD size, DWORD* needed) {
                   return GetPrinterDriverW(printer_->getHandle(), environment, level, data, size,
                                            needed);
               });
    });
}

bool WinSpool::getPrinter(DWORD level, Bytes& bytes) {
    return succeeds([&] {
        return level != 0 && printer_ &&
               readWholeValue(bytes, [&](BYTE* data, DWORD size, DWORD* needed) {
                   return GetPrinterW(printer_->getHandle(), level, data, size, needed);
               });
    });
}

bool WinSpool::setPrinter(DWORD level, void* information, DWORD command) {
    return succeeds([&] {
        if (level == 0 || !information || !printer_)
            return false;
        const CriticalSectionGuard guard(lock_);
        return SetPrinterW(printer_->getHandle(), level, static_cast<BYTE*>(information),
                           command) != FALSE;
    });
}

bool enumPrinters(DWORD flags, const WCHAR* serverName, DWORD level, Bytes& bytes, DWORD* count) {
    if (!count)
        return false;
    *count = 0;
    bool listed = false;
    const bool found = readWholeValue(bytes, [&](BYTE* data, DWORD size, DWORD* needed) {
        return listed = EnumPrintersW(flags, serverName, level, data, size, needed, count);
    });
    if (listed)
        SetLastError(ERROR_SUCCESS);
    return found;
}
