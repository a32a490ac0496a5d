// What the public fields of a finished DEVMODE may hold.
#include <algorithm>

#include "devmode/capabilities/item_values.h"
#include "devmode/record/devmode_field_mask.h"
#include "devmode/record/driver_devmode.h"
#include "foundation/text/strings.h"

namespace {

bool isOptionNumber(const CDB_PickOneElement_S* options, LONG value, int dataValueIndex) {
    for (; options; options = options->next) {
        const CDB_DataValue_S* data = options->dataValues;
        for (int i = 0; data && i < dataValueIndex; ++i)
            data = data->next;
        if (data && data->value && parseInt(data->value) == value)
            return true;
    }
    return false;
}

}  // namespace

bool DriverDevmode::isItemValue(const WCHAR* itemName, LONG value, int dataValueIndex) {
    const CapsItem item = getCapsItem(settings_->getCapsDB(), itemName);
    if (!item || !item->kindData)
        return false;
    if (isItemKind(item->kind, u"pickone"))
        return isOptionNumber(static_cast<const CDB_PickOneElement_S*>(item->kindData), value,
                              dataValueIndex);
    if (!isItemKind(item->kind, u"range"))
        return false;
    const auto* const range = static_cast<const CDB_RangeInfo_S*>(item->kindData);
    return range->minimum <= value && value <= range->maximum;
}

bool DriverDevmode::actValidatePublicDevmode() {
    constexpr const WCHAR* function = u"DriverDevmode::actValidatePublicDevmode";
    CapsDBIF* const capsDB = settings_->getCapsDB();
    DeviceDBIF* const deviceDB = settings_->getDeviceDB();
    PaperDB* const paperDB = settings_->getPaperDB();
    if (!capsDB || !deviceDB || !paperDB)
        return false;
    DEVMODEW& devmode = working_.dmPublic;
    log(LogPhase::In, function, u"pDevmode", &devmode);

    DrvDevmode_S defaults;
    if (!deviceDB->getPrinterDevmode(&defaults) && !deviceDB->getFactoryDevmode(&defaults))
        return false;
    const DEVMODEW& reference = defaults.dmPublic;
    const auto keepIf = [&](bool valid, auto DEVMODEW::*field) {
        if (!valid)
            devmode.*field = reference.*field;
    };
    const auto isWithin = [](auto value, auto lowest, auto highest) {
        return lowest <= value && value <= highest;
    };

    if (devmode.dmDeviceName[0] == 0) {
        std::ranges::fill(devmode.dmDeviceName, u'\0');
        printerName_.copy(devmode.dmDeviceName, std::size(devmode.dmDeviceName) - 1);
    }
    for (const auto field : {&DEVMODEW::dmSpecVersion, &DEVMODEW::dmDriverVersion,
                             &DEVMODEW::dmSize, &DEVMODEW::dmDriverExtra, &DEVMODEW::dmLogPixels})
        devmode.*field = reference.*field;
    for (const auto field :
         {&DEVMODEW::dmBitsPerPel, &DEVMODEW::dmPelsWidth, &DEVMODEW::dmPelsHeight,
          &DEVMODEW::dmDitherType, &DEVMODEW::dmPanningWidth, &DEVMODEW::dmPanningHeight})
        devmode.*field = reference.*field;
    devmode.dmTTOption = reference.dmTTOption;

    devmode.dmFields = getDevmodeFields(capsDB, deviceDB, paperDB);

    keepIf(isWithin(devmode.dmOrientation, DMORIENT_PORTRAIT, DMORIENT_LANDSCAPE),
           &DEVMODEW::dmOrientation);
    if (!validatePaperSize(reference))
        return false;
    if (devmode.dmScale < 1)
        devmode.dmScale = 100;
    keepIf(isItemValue(u"copies", devmode.dmCopies, 0), &DEVMODEW::dmCopies);

    const bool transparencies = getItemCurrentValueString(capsDB, u"slipsheet") == u"on";
    keepIf(isItemValue(transparencies ? u"transparency_inputtray" : u"standardpages_inputtray",
                       devmode.dmDefaultSource, 0),
           &DEVMODEW::dmDefaultSource);
    keepIf(isItemValue(transparencies ? u"transparency_mediatype" : u"standardpages_mediatype",
                       static_cast<LONG>(devmode.dmMediaType), 0),
           &DEVMODEW::dmMediaType);
    keepIf(isItemValue(u"resolution", devmode.dmPrintQuality, 0), &DEVMODEW::dmPrintQuality);
    keepIf(isItemValue(u"resolution", devmode.dmYResolution, 1), &DEVMODEW::dmYResolution);

    keepIf(isWithin(devmode.dmColor, DMCOLOR_MONOCHROME, DMCOLOR_COLOR), &DEVMODEW::dmColor);
    keepIf(isWithin(devmode.dmDuplex, DMDUP_SIMPLEX, DMDUP_HORIZONTAL), &DEVMODEW::dmDuplex);
    const auto isCollate = [&](SHORT value) {
        return isWithin(value, DMCOLLATE_FALSE, DMCOLLATE_TRUE);
    };
    keepIf(isCollate(devmode.dmCollate), &DEVMODEW::dmCollate);
    if (!isCollate(devmode.dmCollate))
        devmode.dmCollate = DMCOLLATE_FALSE;
    devmode.dmNup = devmode.dmFields & DM_NUP ? 1 : 0;
    devmode.dmDisplayFrequency = 0;
    keepIf(isWithin(devmode.dmICMMethod, DMICMMETHOD_NONE, DMICMMETHOD_DEVICE),
           &DEVMODEW::dmICMMethod);
    keepIf(isWithin(devmode.dmICMIntent, DMICM_SATURATE, DMICM_ABS_COLORIMETRIC),
           &DEVMODEW::dmICMIntent);
    log(LogPhase::OutWithArguments, function, u"pDevmode", &devmode);
    return true;
}

// False when the streams give no lengths for a size of the user's own.
bool DriverDevmode::validatePaperSize(const DEVMODEW& reference) {
    DEVMODEW& devmode = working_.dmPublic;
    const auto fits = [](long long length) { return 0 <= length && length <= longestPublicPaper; };
    // Lengths beyond the public fields are told by the streams alone.
    const auto withdrawLengths = [&] {
        devmode.dmPaperLength = devmode.dmPaperWidth = 0;
        devmode.dmFields &= ~(DM_PAPERLENGTH | DM_PAPERWIDTH);
        return true;
    };

    if (!isItemValue(u"documentsize", devmode.dmPaperSize, 0))
        devmode.dmPaperSize = reference.dmPaperSize;
    if (devmode.dmPaperSize == DMPAPER_USER) {
        const auto width = parseWholeNumber(storedValue(u"custompapersize_width_mm"));
        const auto length = parseWholeNumber(storedValue(u"custompapersize_length_mm"));
        if (!width || !length)
            return false;
        if (!fits(*width) || !fits(*length))
            return withdrawLengths();
        // What the model took, which may be less than the application asked for.
        devmode.dmPaperLength = static_cast<SHORT>(*length);
        devmode.dmPaperWidth = static_cast<SHORT>(*width);
        return true;
    }

    CapsDBIF* const capsDB = settings_->getCapsDB();
    const std::u16string paper = getPickOneOptionNameByValue(
        getCapsItemStaticInfo(capsDB, u"documentsize").get(), devmode.dmPaperSize);
    PaperExtent size;
    if (paper.empty() || !getPaperSize(storedValue(paperTableItem()), paper, size))
        return true;
    const bool fromRoll = isSynchrocutFeature(paper);
    if (fromRoll && !getSynchrocutMaxCutSize(size, capsDB, PaperUnit::Millimetre))
        return true;
    if ((fromRoll || isCustomPaperSizeName(paper)) &&
        (size.width > longestPublicPaper || size.length > longestPublicPaper))
        return withdrawLengths();
    devmode.dmPaperLength = static_cast<SHORT>(size.length);
    devmode.dmPaperWidth = static_cast<SHORT>(size.width);
    return true;
}
