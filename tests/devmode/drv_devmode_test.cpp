#include "services/record/drv_devmode.h"

#include <gtest/gtest.h>

namespace {

DrvDevmode_S makeDevmode() {
    DrvDevmode_S devmode{};
    devmode.dmPublic.dmSize = sizeof(DEVMODEW);
    devmode.dmPublic.dmDriverExtra = drvDevmodeExtra;
    devmode.core[7] = 1;
    signDevmode(devmode);
    return devmode;
}

TEST(DrvDevmode, CheckWordsTellWhichPartWasChanged) {
    const DrvDevmode_S devmode = makeDevmode();
    EXPECT_TRUE(verifyPublicDevmodeChecksum(&devmode));
    EXPECT_TRUE(verifyPrivateDevmodeChecksum(&devmode));
    EXPECT_EQ(devmode.signature, drvDevmodeSignature);

    for (std::size_t offset = 0; offset < sizeof devmode; ++offset) {
        DrvDevmode_S changed = devmode;
        reinterpret_cast<BYTE*>(&changed)[offset] ^= 0x10;
        const bool inPublic = (offset >= 64 && offset < 220) || (offset >= 224 && offset < 228);
        const bool inPrivate = offset >= 236 || (offset >= 228 && offset < 232);
        EXPECT_EQ(verifyPublicDevmodeChecksum(&changed), !inPublic) << offset;
        EXPECT_EQ(verifyPrivateDevmodeChecksum(&changed), !inPrivate) << offset;
    }
}

TEST(DrvDevmode, OtherDevmodesHaveNoCheckWords) {
    DrvDevmode_S devmode = makeDevmode();
    devmode.dmPublic.dmDriverExtra = 3908;
    EXPECT_FALSE(asDrvDevmode(&devmode.dmPublic));
    EXPECT_EQ(computePrivateDevmodeChecksum(&devmode.dmPublic), 0u);
    EXPECT_NE(computePublicDevmodeChecksum(&devmode.dmPublic), 0u);
    // The same total, shared out differently.
    devmode.dmPublic.dmSize = 156;
    devmode.dmPublic.dmDriverExtra = drvDevmodeSize - 156;
    EXPECT_FALSE(asDrvDevmode(&devmode.dmPublic));
    EXPECT_EQ(computePublicDevmodeChecksum(&devmode.dmPublic), 0u);

    EXPECT_FALSE(asDrvDevmode(nullptr));
    EXPECT_EQ(computePublicDevmodeChecksum(nullptr), 0u);
    EXPECT_FALSE(verifyPublicDevmodeChecksum(nullptr));
    EXPECT_FALSE(verifyPrivateDevmodeChecksum(nullptr));
}

}  // namespace
