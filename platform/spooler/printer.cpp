#include "spooler/printer.h"

#include <windows.h>

namespace platform::spooler {

DWORD Printer::read(const std::function<DWORD(registry::KeyId)>& action) const {
    return run(registry::Access::Read, action);
}

DWORD Printer::write(const std::function<DWORD(registry::KeyId)>& action) const {
    if (!(access_ & PRINTER_ACCESS_ADMINISTER))
        return ERROR_ACCESS_DENIED;
    return run(registry::Access::Write, action);
}

DWORD Printer::writeForUser(const std::function<DWORD(registry::KeyId)>& action) const {
    return run(registry::Access::Write, action);
}

DWORD Printer::run(registry::Access access,
                   const std::function<DWORD(registry::KeyId)>& action) const {
    return registry::inTransaction(access, [&]() -> DWORD {
        return registry::keyExists(key_) ? action(key_) : ERROR_PRINTER_DELETED;
    });
}

}  // namespace platform::spooler
