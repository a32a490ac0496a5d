#pragma once

#include "foundation/system/basic_types.h"

std::string base64Encode(const Bytes& bytes);
std::string base64EncodeString(const std::string& bytes);
// False, and the output as it was, for a character outside the alphabet before the first "=".
bool base64Decode(const std::string& text, Bytes& bytes);
std::string base64DecodeString(const std::string& text);
