#pragma once

#include <memory>

#include "devmode/capabilities/caps_db_dll.h"
#include "entry/generic_tls.h"
#include "foundation/system/critical_section.h"

class DocumentJobs;

// What all calls share while the module is attached to the process.
class ModuleState {
public:
    // Throws when the module can't work: without the capabilities database there is no driver.
    explicit ModuleState(HMODULE module);
    ~ModuleState();
    ModuleState(const ModuleState&) = delete;
    ModuleState& operator=(const ModuleState&) = delete;

    HMODULE module() const { return module_; }
    CriticalSection& lock() { return lock_; }
    const CapsDBDll& capsDB() const { return *capsDB_; }
    GenericTLS& threadSlot() { return *threadSlot_; }
    DocumentJobs& documentJobs() { return *documentJobs_; }

private:
    HMODULE module_;
    CriticalSection lock_;
    std::unique_ptr<CapsDBDll> capsDB_;
    // Go first: what threads and documents keep uses all the rest.
    std::unique_ptr<GenericTLS> threadSlot_;
    std::unique_ptr<DocumentJobs> documentJobs_;
};

// There from the module's attach to its detach.
ModuleState& moduleState();
