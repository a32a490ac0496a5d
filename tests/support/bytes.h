/*
 * Copies a text's characters into bytes one for one, adding no terminator.
 */
#pragma once

#include <string_view>

#include "foundation/system/basic_types.h"

inline Bytes toBytes(std::string_view text) {
    return {text.begin(), text.end()};
}
