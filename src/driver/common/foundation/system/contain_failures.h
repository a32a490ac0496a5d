#pragma once

#include <new>

#include "foundation/system/checked_allocation.h"

// Runs a step that must not fail its caller: what it throws ends the step alone. Only exhausted
// memory is passed on.
template <class Step>
void containFailures(Step step) {
    try {
        step();
    } catch (const std::bad_alloc&) {
        throw;
    } catch (const BadAllocation&) {
        throw;
    } catch (...) {
    }
}
