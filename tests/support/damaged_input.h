#pragma once

#include <windef.h>

#include <functional>
#include <vector>

// Hands randomly damaged copies to `use`, which must neither take long nor take much memory. Runs
// for a second; DAMAGED_INPUT_SECONDS lets it run for longer, DAMAGED_INPUT_SEED repeats a run.
void feedDamaged(const std::vector<BYTE>& good,
                 const std::function<void(const std::vector<BYTE>& bad)>& use);
