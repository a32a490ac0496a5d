#pragma once

#include "foundation/system/basic_types.h"

class PsdReader;

// Merges the description piece of a plug-in or an extension into a description: its fragments
// complete the elements that they are meant for, or join their parent when there are none yet.
// False when the piece is none.
bool mergeExtensionPsd(const Bytes& piece, PsdReader& target);
