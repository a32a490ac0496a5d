// The driver's own DEVMODE: the public fields, then the private part with two settings streams.
#pragma once

#include <wingdi.h>

#include <cstddef>

inline constexpr DWORD drvDevmodeSignature = 0x52443031;  // "10DR"

struct DrvDevmode_S {
    DEVMODEW dmPublic;
    DWORD signature;
    DWORD publicCheckWord;
    DWORD privateCheckWord;
    DWORD reserved;
    BYTE core[3000];
    DWORD pluginFlag;  // 1 once a plug-in stream was written
    BYTE plugin[1600];
};
inline constexpr DWORD drvDevmodeSize = sizeof(DrvDevmode_S);
// dmSpecVersion of every DEVMODE that the driver makes.
inline constexpr WORD drvDevmodeVersion = 0x401;
inline constexpr WORD drvDevmodeExtra = drvDevmodeSize - sizeof(DEVMODEW);
static_assert(drvDevmodeSize == 4840 && offsetof(DrvDevmode_S, core) == 236 &&
              offsetof(DrvDevmode_S, plugin) == 3240);

bool isDriverDevmodeSize(const DEVMODEW* devmode);
// The DEVMODE as this driver's own; null when its sizes tell otherwise.
const DrvDevmode_S* asDrvDevmode(const DEVMODEW* devmode);

// 0 for a DEVMODE of another size.
DWORD computePublicDevmodeChecksum(const DEVMODEW* devmode);
DWORD computePrivateDevmodeChecksum(const DEVMODEW* devmode);

bool verifyPublicDevmodeChecksum(const DrvDevmode_S* devmode);
bool verifyPrivateDevmodeChecksum(const DrvDevmode_S* devmode);

// Writes the signature and both check words, the last step of making a DEVMODE.
void signDevmode(DrvDevmode_S& devmode);
