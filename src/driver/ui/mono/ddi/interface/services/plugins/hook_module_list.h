#pragma once

#include "services/plugins/hook_module.h"

// The plug-ins of a printer, in the order of "hookmodules.json".
class HookModuleList {
public:
    // Null for a printer without such a document. The arguments must outlive the object.
    static std::unique_ptr<HookModuleList> create(const PrinterEnvironment& environment,
                                                  const DriverContext* context);

    std::vector<HookModule*> ofKind(std::u16string_view kind) const;
    // Whatever it serves; null for an unknown name.
    HookModule* find(std::u16string_view name) const;

private:
    HookModuleList() = default;

    std::vector<std::unique_ptr<HookModule>> modules_;
};
