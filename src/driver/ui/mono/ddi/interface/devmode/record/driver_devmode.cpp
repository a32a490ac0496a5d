/*
 * Carries a DEVMODE through a working copy. setupDevmode fills the copy and notes the caller's
 * buffer, readStream and writeStream exchange its two streams, applyPublicDevmode merges its
 * public fields with defaults and passes them to the items, and storeDevmode takes the items back,
 * validates, signs and copies out. So setupDevmode has to come first. streams_ is a reader opened
 * on demand over the working copy, and code that changes the streams must reset it.
 */
#include "devmode/record/driver_devmode.h"

#include <cstring>

#include "devmode/databases/device_db.h"
#include "foundation/capabilities/feature_values.h"

namespace {

// Media types may be offered as trays, under numbers above all real trays.
constexpr SHORT mediaTypeTrayOffset = 1000;

// Only SHORT members fit this table. dmICMMethod and dmMediaType are DWORDs and are copied
// separately; dmScale has a rule of its own.
constexpr struct {
    DWORD flag;
    SHORT DEVMODEW::*field;
} shortFields[] = {
    {DM_ORIENTATION, &DEVMODEW::dmOrientation},
    {DM_PAPERSIZE, &DEVMODEW::dmPaperSize},
    {DM_PAPERLENGTH, &DEVMODEW::dmPaperLength},
    {DM_PAPERWIDTH, &DEVMODEW::dmPaperWidth},
    {DM_COPIES, &DEVMODEW::dmCopies},
    {DM_DEFAULTSOURCE, &DEVMODEW::dmDefaultSource},
    {DM_COLOR, &DEVMODEW::dmColor},
    {DM_DUPLEX, &DEVMODEW::dmDuplex},
    {DM_COLLATE, &DEVMODEW::dmCollate},
    {DM_PRINTQUALITY, &DEVMODEW::dmPrintQuality},
    {DM_YRESOLUTION, &DEVMODEW::dmYResolution},
};

}  // namespace

std::unique_ptr<DriverDevmode> DriverDevmode::create(const PrinterEnvironment& environment,
                                                     const std::u16string& printerName,
                                                     MetaDataIF* settings, TraceLogger* logger) {
    if (!environment.module || !settings)
        return nullptr;
    return std::unique_ptr<DriverDevmode>(
        new (std::nothrow) DriverDevmode(environment, printerName, settings, logger));
}

void DriverDevmode::setupDevmode(const DEVMODEW* input, DrvDevmode_S* store) {
    log(LogPhase::In, u"DriverDevmode::setupDevmode", u"pDevmode_in", input);
    store_ = store;
    streams_.reset();
    foreign_ = false;
    working_ = {};
    if (!input) {
        if (DeviceDBIF* const deviceDB = settings_->getDeviceDB())
            deviceDB->getFactoryDevmode(&working_);
    } else {
        // Copied before it is checked: the caller may still write to it.
        if (isDriverDevmodeSize(input))
            std::memcpy(&working_, input, sizeof working_);
        if (!isDriverDevmodeSize(input) || !verifyPrivateDevmodeChecksum(&working_))
            adoptForeignDevmode(*input);
    }
    log(LogPhase::OutWithArguments, u"DriverDevmode::setupDevmode", u"this->pDevmode_store",
        &working_.dmPublic);
}

void DriverDevmode::adoptForeignDevmode(const DEVMODEW& input) {
    DeviceDBIF* const deviceDB = settings_->getDeviceDB();
    // The printer's DEVMODE is preferred, and the factory's is asked for only when that fails.
    // Without either, the input's fields aren't adopted and foreign_ stays false.
    if (!deviceDB ||
        !(deviceDB->getPrinterDevmode(&working_) || deviceDB->getFactoryDevmode(&working_)))
        return;
    // The public part of an older DEVMODE is shorter, its fields may mean something else.
    if (input.dmSize < sizeof input)
        return;
    // The copy below brings along the other driver's versions and sizes. They are put back from
    // the defaults, because the private part behind them is still the defaults' own.
    const DEVMODEW defaults = working_.dmPublic;
    std::memcpy(&working_.dmPublic, &input, sizeof input);
    working_.dmPublic.dmSpecVersion = defaults.dmSpecVersion;
    working_.dmPublic.dmDriverVersion = defaults.dmDriverVersion;
    working_.dmPublic.dmSize = defaults.dmSize;
    working_.dmPublic.dmDriverExtra = defaults.dmDriverExtra;
    foreign_ = true;
}

Bytes DriverDevmode::readStream(DevmodeArea area) {
    DeviceDBIF* const deviceDB = settings_->getDeviceDB();
    if (!deviceDB)
        return {};
    // A copy that fails the check is replaced as a whole, public fields included, by the printer's
    // DEVMODE. The reader goes first, as it was opened on the old bytes.
    if (!verifyPrivateDevmodeChecksum(&working_)) {
        streams_.reset();
        if (!deviceDB->getPrinterDevmode(&working_))
            return {};
    }
    return area == DevmodeArea::Core
               ? Bytes(std::begin(working_.core), std::end(working_.core))
               : Bytes(std::begin(working_.plugin), std::end(working_.plugin));
}

bool DriverDevmode::writeStream(DevmodeArea area, const Bytes& stream) {
    const std::span<BYTE> bytes =
        area == DevmodeArea::Core ? std::span<BYTE>(working_.core) : working_.plugin;
    // At least one closing zero must remain, so a stream exactly as long as the area is refused:
    // of N bytes, N - 1 can be used.
    if (stream.empty() || stream.size() >= bytes.size())
        return false;
    // Zeros up to the end wipe what a longer old stream would leave behind.
    std::ranges::fill(std::ranges::copy(stream, bytes.begin()).out, bytes.end(), BYTE(0));
    if (area == DevmodeArea::Plugin)
        working_.pluginFlag = 1;
    streams_.reset();
    return true;
}

void DriverDevmode::applyPublicDevmode() try {
    // The fields of a default that has no settings yet tell nothing of the model.
    if (!verifyPrivateDevmodeChecksum(&working_) || !(openStreams() || foreign_))
        return;
    findPaperByLengths();
    DEVMODEW& devmode = working_.dmPublic;
    DeviceDBIF* const deviceDB = settings_->getDeviceDB();
    DrvDevmode_S defaults;
    if (deviceDB && deviceDB->getPrinterDevmode(&defaults)) {
        actRefrectPublicDevmodeValueByFields(defaults.dmPublic);
    } else if (deviceDB && deviceDB->getFactoryDevmode(&defaults)) {
        // It is the same for all models: the items tell what this one has.
        std::swap(devmode, defaults.dmPublic);
        // This works on working_, so the factory's fields stand there while it runs and the job's
        // fields wait in defaults. The second swap brings the job's back and leaves the factory's,
        // fitted to the model, as the defaults to merge with.
        actSetItemToPublicDevmode();
        std::swap(devmode, defaults.dmPublic);
        actRefrectPublicDevmodeValueByFields(defaults.dmPublic);
    }

    // 1005 becomes media type 5 with an automatic tray, while 1000 itself stays a tray number.
    // This comes before the items are set, so that they get the split values.
    if (devmode.dmDefaultSource > mediaTypeTrayOffset &&
        getItemCurrentValueString(settings_->getCapsDB(),
                                  u"devicecapabilities_mediatypeasbinsupport") == u"on") {
        devmode.dmMediaType = devmode.dmDefaultSource - mediaTypeTrayOffset;
        devmode.dmDefaultSource = DMBIN_AUTO;
    }
    setPublicDevmodeToItems();
} catch (...) {
}

// Only the fields that the mask names count; the others are the printer's.
void DriverDevmode::actRefrectPublicDevmodeValueByFields(const DEVMODEW& defaults) {
    constexpr const WCHAR* function = u"DriverDevmode::actRefrectPublicDevmodeValueByFields";
    log(LogPhase::In, function, u"pDevmode_in", &working_.dmPublic);
    // A copy is needed, since output is the same object and takes the defaults next, its dmFields
    // among them. The tests below ask the job's own mask.
    const DEVMODEW input = working_.dmPublic;
    DEVMODEW& output = working_.dmPublic;
    output = defaults;
    for (const auto& [flag, field] : shortFields) {
        if (input.dmFields & flag)
            output.*field = input.*field;
    }
    if ((input.dmFields & DM_PAPERSIZE) && input.dmPaperSize == DMPAPER_USER) {
        output.dmPaperLength = input.dmPaperLength;
        output.dmPaperWidth = input.dmPaperWidth;
    }
    const bool zooms = (input.dmFields & DM_SCALE) && storedValue(u"applicationzoom") == u"on";
    // The default's scale is never used: a job with dmScale 70 but no DM_SCALE gets 100.
    output.dmScale = zooms ? input.dmScale : 100;
    if (input.dmFields & DM_ICMMETHOD)
        output.dmICMMethod = input.dmICMMethod;
    if (input.dmFields & DM_MEDIATYPE)
        output.dmMediaType = input.dmMediaType;
    output.dmReserved1 = input.dmReserved1;
    output.dmReserved2 = input.dmReserved2;
    log(LogPhase::OutWithArguments, function, u"this->pDevmode_store", &output);
}

bool DriverDevmode::storeDevmode() try {
    if (!openStreams())
        return false;
    // The public fields are rebuilt from the items first, then validated, and signed last, so that
    // the final content is what gets signed. A failure or an exception up to there leaves the
    // caller's buffer as it was.
    actSetItemToPublicDevmode();
    if (!actValidatePublicDevmode())
        return false;
    signDevmode(working_);
    *store_ = working_;
    return true;
} catch (...) {
    return false;
}

const DevmodeAccess* DriverDevmode::openStreams() {
    // A failed opening isn't remembered, so the next call tries again. The returned pointer is
    // good only until streams_ is reset, as writeStream does.
    if (!streams_)
        streams_ = DevmodeAccess::create(&working_.dmPublic);
    return streams_.get();
}

std::u16string DriverDevmode::storedValue(const WCHAR* item) {
    const DevmodeAccess* const streams = openStreams();
    const std::u16string value = streams ? streams->getValue(item) : std::u16string();
    return value.empty() ? getItemCurrentValueString(settings_->getCapsDB(), item) : value;
}

void DriverDevmode::log(LogPhase phase, const WCHAR* function, const WCHAR* variable,
                        const DEVMODEW* devmode) {
    if (logger_)
        logger_->logVariable(phase, function, variable, devmode);
}
