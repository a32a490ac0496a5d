#pragma once

#include <winspool.h>

#include <functional>
#include <string>

#include "registry/store.h"
#include "system/kernel_object.h"

namespace platform::spooler {

// What an application holds open of a printer.
class Printer : public KernelObject {
public:
    Printer(std::u16string server, registry::KeyId key, DWORD access)
        : server_(std::move(server)), key_(key), access_(access) {}

    const std::u16string& server() const { return server_; }

    // Runs the action on the printer's registry key, as one transaction. Answers an error code:
    // the printer may be deleted by now, and writing needs an administrator's handle.
    DWORD read(const std::function<DWORD(registry::KeyId)>& action) const;
    DWORD write(const std::function<DWORD(registry::KeyId)>& action) const;
    // For what is kept of the printer in the user's own hive.
    DWORD writeForUser(const std::function<DWORD(registry::KeyId)>& action) const;

private:
    DWORD run(registry::Access access, const std::function<DWORD(registry::KeyId)>& action) const;

    std::u16string server_;
    registry::KeyId key_;
    DWORD access_;
};

}  // namespace platform::spooler
