// The bytes that scripts can address. Script addresses have 32 bits, so these lie below 4 GiB; an
// address that a script got from elsewhere, or of bytes that are gone, leads nowhere.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "foundation/system/basic_types.h"

using ScriptBlock = std::shared_ptr<BYTE[]>;

// Zeroed. Throws BadAllocation.
ScriptBlock allocateScriptBlock(std::uint32_t size);
std::uint32_t scriptAddress(const ScriptBlock& block);
// From the address to the end of its block; empty when it lies in none.
std::span<BYTE> scriptBytesAt(std::uint32_t address);
// The text up to its zero byte.
std::string scriptTextAt(std::uint32_t address);
