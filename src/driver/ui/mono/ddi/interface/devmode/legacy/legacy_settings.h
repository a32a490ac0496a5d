#pragma once

#include "devmode/legacy/legacy_devmode.h"

// Writes what a former DEVMODE says into the settings of `output`. A value that has no successor
// leaves the setting as it is. False when the settings can't be read or grow too long.
bool convertLegacyDevmodeValues(const LegacyDevmode& legacy, DrvDevmode_S& output);

// Sets the public fields that follow from the settings of `output`.
void applyLegacyPublicValues(DrvDevmode_S& output);
