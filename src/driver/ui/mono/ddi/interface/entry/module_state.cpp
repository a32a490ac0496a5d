#include "entry/module_state.h"

#include "foundation/system/checked_allocation.h"

ModuleState::ModuleState(HMODULE module)
    : module_(module), capsDB_(CapsDBDll::create(module)), threadSlot_(GenericTLS::create()) {
    if (!capsDB_)
        throw BadAllocation("CapsDBDll.");
    if (!threadSlot_)
        throw BadAllocation("GenericTLS.");
    lock_.initialize();
}

ModuleState::~ModuleState() {
    threadSlot_.reset();
    lock_.destroy();
}
