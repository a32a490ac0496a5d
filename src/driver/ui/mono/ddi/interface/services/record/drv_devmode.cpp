#include "services/record/drv_devmode.h"

#include "foundation/system/binary_buffer.h"

namespace {

// The device's name stands before the public range: it may change without harm.
constexpr std::size_t publicStart = offsetof(DEVMODEW, dmSpecVersion);
constexpr std::size_t privateStart = offsetof(DrvDevmode_S, core);

DWORD checksumOf(const void* devmode, std::size_t start, std::size_t end) {
    return computeBufferChecksum(static_cast<const BYTE*>(devmode) + start, end - start);
}

}  // namespace

bool isDriverDevmodeSize(const DEVMODEW* devmode) {
    return devmode && devmode->dmSize == sizeof(DEVMODEW) &&
           devmode->dmDriverExtra == drvDevmodeExtra;
}

const DrvDevmode_S* asDrvDevmode(const DEVMODEW* devmode) {
    return isDriverDevmodeSize(devmode) ? reinterpret_cast<const DrvDevmode_S*>(devmode) : nullptr;
}

DWORD computePublicDevmodeChecksum(const DEVMODEW* devmode) {
    return devmode && devmode->dmSize == sizeof(DEVMODEW)
               ? checksumOf(devmode, publicStart, sizeof(DEVMODEW))
               : 0;
}

DWORD computePrivateDevmodeChecksum(const DEVMODEW* devmode) {
    return isDriverDevmodeSize(devmode) ? checksumOf(devmode, privateStart, drvDevmodeSize) : 0;
}

bool verifyPublicDevmodeChecksum(const DrvDevmode_S* devmode) {
    return devmode && devmode->publicCheckWord != 0 &&
           devmode->publicCheckWord == checksumOf(devmode, publicStart, sizeof(DEVMODEW));
}

bool verifyPrivateDevmodeChecksum(const DrvDevmode_S* devmode) {
    return devmode && devmode->privateCheckWord != 0 &&
           devmode->privateCheckWord == checksumOf(devmode, privateStart, drvDevmodeSize);
}

void signDevmode(DrvDevmode_S& devmode) {
    devmode.signature = drvDevmodeSignature;
    devmode.publicCheckWord = computePublicDevmodeChecksum(&devmode.dmPublic);
    devmode.privateCheckWord = computePrivateDevmodeChecksum(&devmode.dmPublic);
}
