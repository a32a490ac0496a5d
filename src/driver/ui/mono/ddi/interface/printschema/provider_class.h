#pragma once

#include <combaseapi.h>

// The class of lumbexui that the print-ticket service asks for.
inline constexpr GUID CLSID_MonoPrintTicketProvider{
    0x5C2F6A1D, 0x8E47, 0x4B90, {0xA3, 0xD6, 0x71, 0xF0, 0xC9, 0x4E, 0x2B, 0x58}};
