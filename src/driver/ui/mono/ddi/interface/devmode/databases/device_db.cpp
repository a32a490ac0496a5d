#include "devmode/databases/device_db.h"

#include <winspool.h>

#include <cstring>

#include "foundation/printer/win_spool.h"
#include "foundation/storage/read_only_storage.h"
#include "services/driver_archive.h"
#include "services/json_members.h"
#include "services/record/drv_devmode.h"

namespace {

template <std::size_t capacity>
void copyName(WCHAR (&field)[capacity], const std::u16string& name) {
    name.copy(field, capacity - 1);
}

DEVMODEW makePublicDevmode(const Json::Value& document) {
    DEVMODEW devmode{};
    devmode.dmSpecVersion = drvDevmodeVersion;
    devmode.dmSize = sizeof devmode;
    devmode.dmDriverExtra = drvDevmodeExtra;

    const auto read = [&document]<class Field>(const char16_t* name, Field& field) {
        field = static_cast<Field>(getJsonMemberInt(document, name));
    };
    copyName(devmode.dmDeviceName, getJsonMemberStringOrEmpty(document, u"dmDeviceName"));
    read(u"dmDriverVersion", devmode.dmDriverVersion);
    read(u"dmFields", devmode.dmFields);
    read(u"dmOrientation", devmode.dmOrientation);
    read(u"dmPaperSize", devmode.dmPaperSize);
    read(u"dmPaperLength", devmode.dmPaperLength);
    read(u"dmPaperWidth", devmode.dmPaperWidth);
    read(u"dmScale", devmode.dmScale);
    read(u"dmCopies", devmode.dmCopies);
    read(u"dmDefaultSource", devmode.dmDefaultSource);
    read(u"dmPrintQuality", devmode.dmPrintQuality);
    read(u"dmColor", devmode.dmColor);
    read(u"dmDuplex", devmode.dmDuplex);
    read(u"dmYResolution", devmode.dmYResolution);
    read(u"dmTTOption", devmode.dmTTOption);
    read(u"dmCollate", devmode.dmCollate);
    copyName(devmode.dmFormName, getJsonMemberStringOrEmpty(document, u"dmFormName"));
    read(u"dmLogPixels", devmode.dmLogPixels);
    read(u"dmBitsPerPel", devmode.dmBitsPerPel);
    read(u"dmPelsWidth", devmode.dmPelsWidth);
    read(u"dmPelsHeight", devmode.dmPelsHeight);
    // The same field as dmDisplayFlags, which a document with both loses.
    read(document.isMember("dmNup") ? u"dmNup" : u"dmDisplayFlags", devmode.dmNup);
    read(u"dmDisplayFrequency", devmode.dmDisplayFrequency);
    read(u"dmICMMethod", devmode.dmICMMethod);
    read(u"dmICMIntent", devmode.dmICMIntent);
    read(u"dmMediaType", devmode.dmMediaType);
    read(u"dmDitherType", devmode.dmDitherType);
    read(u"dmReserved1", devmode.dmReserved1);
    read(u"dmReserved2", devmode.dmReserved2);
    read(u"dmPanningWidth", devmode.dmPanningWidth);
    read(u"dmPanningHeight", devmode.dmPanningHeight);
    return devmode;
}

class DeviceDatabase : public DeviceDB {
public:
    DeviceDatabase(const PrinterEnvironment& environment, bool isForEverybody)
        : environment_(environment), isForEverybody_(isForEverybody) {}

    DWORD getDevmodeSize() override { return drvDevmodeSize; }
    bool getPrinterDevmode(DrvDevmode_S* devmode) override;
    bool getFactoryDevmode(DrvDevmode_S* devmode) override;

private:
    bool readFactoryDevmode();

    PrinterEnvironment environment_;
    bool isForEverybody_;
    DrvDevmode_S factory_{};  // asked for several times whenever a DEVMODE is written
};

bool DeviceDatabase::getPrinterDevmode(DrvDevmode_S* devmode) try {
    const auto spooler = WinSpool::create(environment_.printer, environment_.lock);
    Bytes block;
    if (!devmode || !spooler || !spooler->getPrinter(isForEverybody_ ? 8 : 2, block) ||
        block.empty())
        return false;
    const DrvDevmode_S* stored = asDrvDevmode(
        isForEverybody_ ? reinterpret_cast<const PRINTER_INFO_8W*>(block.data())->pDevMode
                        : reinterpret_cast<const PRINTER_INFO_2W*>(block.data())->pDevMode);
    if (!verifyPrivateDevmodeChecksum(stored))
        return false;
    std::memcpy(devmode, stored, sizeof *stored);
    return true;
} catch (const std::exception&) {
    return false;
}

bool DeviceDatabase::getFactoryDevmode(DrvDevmode_S* devmode) {
    if (!devmode)
        return false;
    const bool known = factory_.publicCheckWord != 0 || readFactoryDevmode();
    *devmode = factory_;
    return known;
}

bool DeviceDatabase::readFactoryDevmode() try {
    const auto storage = openDriverStorage(environment_);
    const Json::Value* document = storage->getReadOnly()->getDocument(
        u"metadata/config/", u"factory_default_public_devmode.json");
    if (!document)
        return false;
    factory_.dmPublic = makePublicDevmode(*document);
    signDevmode(factory_);
    return factory_.publicCheckWord != 0;
} catch (const std::exception&) {
    return false;
}

}  // namespace

std::unique_ptr<DeviceDB> DeviceDB::create(const PrinterEnvironment& environment,
                                           bool isForEverybody) {
    return std::unique_ptr<DeviceDB>(new (std::nothrow)
                                         DeviceDatabase(environment, isForEverybody));
}
