#pragma once

#include "foundation/basic_types.h"

class PsdReader;

// Merges the description piece of a plug-in or an extension into a description. False when the
// piece can't be read.
bool mergeExtensionPsd(const Bytes& piece, PsdReader& target);
