// DEVMODEs that former releases of the driver wrote and that documents still hold.
#pragma once

#include <array>

#include "foundation/system/basic_types.h"
#include "services/record/drv_devmode.h"

inline constexpr std::size_t newestLegacySize = 4128;
using LegacyDevmode = std::array<BYTE, newestLegacySize>;

// Brings a DEVMODE of any former generation into the newest one's layout. False when its private
// part belongs to none or is damaged.
bool migrateLegacyPrivateDevmode(const DEVMODEW* input, LegacyDevmode& newest);

// Takes the settings of a former DEVMODE over into `output`, which holds the printer's defaults.
// After a failure it may be changed in part.
bool convertLegacyDevmode(const DEVMODEW* input, DrvDevmode_S* output);
