#include "devmode/databases/device_db.h"

#include "driver_package_fixture.h"

namespace {

class DeviceDbTest : public DriverPackageTest {
protected:
    void writeDefaults(const std::string& document) {
        writePackage({{"metadata/config/factory_default_public_devmode.json", document}});
    }

    std::unique_ptr<DeviceDB> database_ = DeviceDB::create(environment_);
};

TEST_F(DeviceDbTest, TheFactoryDevmodeComesFromThePackage) {
    writeDefaults(R"({"dmDeviceName": ")" + std::string(40, 'n') +
                  R"(", "dmFormName": "A4", "dmPaperSize": 9, "dmYResolution": 70000,
                      "dmDisplayFlags": 1, "dmNup": 2, "dmMediaType": "none", "dmSize": 1})");
    DrvDevmode_S devmode;
    memset(&devmode, 0xAA, sizeof devmode);
    ASSERT_TRUE(database_->getFactoryDevmode(&devmode));
    EXPECT_TRUE(verifyPublicDevmodeChecksum(&devmode));
    EXPECT_TRUE(verifyPrivateDevmodeChecksum(&devmode));
    EXPECT_EQ(devmode.dmPublic.dmDeviceName, std::u16string(31, u'n'));
    EXPECT_EQ(devmode.dmPublic.dmFormName, std::u16string(u"A4"));
    EXPECT_EQ(devmode.dmPublic.dmSpecVersion, 0x401);
    EXPECT_EQ(devmode.dmPublic.dmSize, 220);
    EXPECT_EQ(devmode.dmPublic.dmDriverExtra, 4620);
    EXPECT_EQ(devmode.dmPublic.dmPaperSize, 9);
    EXPECT_EQ(devmode.dmPublic.dmYResolution, 70000 - 65536);
    EXPECT_EQ(devmode.dmPublic.dmNup, 2u);
    EXPECT_EQ(devmode.dmPublic.dmFields, 0u);
    EXPECT_EQ(devmode.dmPublic.dmMediaType, 0u);
    EXPECT_EQ(std::count(std::begin(devmode.core), std::end(devmode.core), 0), 3000);

    writePackage({});
    database_ = DeviceDB::create(environment_);
    EXPECT_FALSE(database_->getFactoryDevmode(&devmode));
    EXPECT_EQ(devmode.signature, 0u);
    EXPECT_FALSE(database_->getFactoryDevmode(nullptr));
}

TEST_F(DeviceDbTest, ThePrintersDevmodeCountsWhenItIsWhole) {
    writeDefaults(R"({"dmPaperSize": 9})");
    DrvDevmode_S stored;
    ASSERT_TRUE(database_->getFactoryDevmode(&stored));
    DrvDevmode_S devmode{};
    EXPECT_FALSE(database_->getPrinterDevmode(&devmode));

    // An application may change public fields without knowing of check words.
    stored.dmPublic.dmPaperSize = 11;
    setPrinterDevmode(u"Printer", stored.dmPublic);
    ASSERT_TRUE(database_->getPrinterDevmode(&devmode));
    EXPECT_EQ(memcmp(&devmode, &stored, sizeof stored), 0);

    DrvDevmode_S damaged = stored;
    damaged.core[2999] = 1;
    DrvDevmode_S foreign = stored;
    foreign.dmPublic.dmDriverExtra = 100;
    for (DrvDevmode_S* other : {&damaged, &foreign}) {
        setPrinterDevmode(u"Printer", other->dmPublic);
        devmode.dmPublic.dmPaperSize = 1;
        EXPECT_FALSE(database_->getPrinterDevmode(&devmode));
        EXPECT_EQ(devmode.dmPublic.dmPaperSize, 1);
    }
}

}  // namespace
