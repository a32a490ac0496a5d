// The form in which the driver stores and ships larger data: the 32-bit length of the data, then
// the data as a zlib stream.
#pragma once

#include "foundation/system/basic_types.h"

// False for empty data, which has no stored form.
bool compressBuffer(const Bytes& data, Bytes& blob);
// False for a blob that is damaged or that claims more data than it can hold.
bool uncompressBuffer(const Bytes& blob, Bytes& data);
