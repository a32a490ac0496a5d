// The mask dmFields: which public DEVMODE fields the driver fills for the configured device.
#pragma once

#include <string_view>

#include "devmode/databases/device_db.h"
#include "devmode/databases/paper_db.h"
#include "foundation/capabilities/caps_db_if.h"

// dmPaperLength and dmPaperWidth are signed 16-bit numbers.
inline constexpr LONG longestPublicPaper = 32767;

// The mask as the device's model narrows it. Every database may be null.
DWORD getDevmodeFields(CapsDBIF* capsDB, DeviceDBIF* deviceDB, PaperDB* paperDB);

// Its steps. The names are those of the items that tell whether duplex, collating
// and zoom are there.
DWORD computeDevmodeFields(CapsDBIF* capsDB, DeviceDBIF* deviceDB, PaperDB* paperDB,
                           const WCHAR* duplexName, const WCHAR* collateName,
                           const WCHAR* zoomName);
// Leaves the mask alone when the text is no number.
DWORD filterDevmodeFields(DWORD mask, std::u16string_view text);
DWORD maskDevmodeFields(DWORD first, DWORD second);
