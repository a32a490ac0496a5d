/*
 * Builds what all calls share, failing with BadAllocation when the database or the thread slot is
 * missing, and releases documents, then thread data, before destroying the lock.
 */
#include "entry/module_state.h"

#include "entry/document/document_jobs.h"
#include "foundation/system/checked_allocation.h"

ModuleState::ModuleState(HMODULE module)
    : module_(module),
      capsDB_(CapsDBDll::create(module)),
      threadSlot_(GenericTLS::create()),
      documentJobs_(std::make_unique<DocumentJobs>()) {
    if (!capsDB_)
        throw BadAllocation("CapsDBDll.");
    if (!threadSlot_)
        throw BadAllocation("GenericTLS.");
    lock_.initialize();
}

ModuleState::~ModuleState() {
    documentJobs_.reset();
    threadSlot_.reset();
    lock_.destroy();
}
