#include "services/log/devmode_dump.h"

#include <cstring>

#include "foundation/capabilities/secret_features.h"
#include "foundation/storage/stored_values.h"
#include "services/log/log_text.h"
#include "services/record/drv_devmode.h"
#include "services/record/stream_access.h"

namespace {

std::u16string dumpStreams(const BYTE* core, DWORD pluginFlag, const BYTE* plugin) {
    std::u16string lines =
        u"-Core=" + renderSettingsArea(core, sizeof DrvDevmode_S::core) + u"-Plugin=";
    lines +=
        pluginFlag == 0 ? u"Unable\n" : renderSettingsArea(plugin, sizeof DrvDevmode_S::plugin);
    return logBlock(u"DEVMODE:Private", lines);
}

}  // namespace

std::u16string dumpPublicDevmode(const DEVMODEW* devmode) {
    if (!devmode)
        return {};
    const std::u16string_view name = u"DEVMODE:Public";
    if (devmode->dmSize < sizeof(DEVMODEW))
        return logBlock(name, u"dmSize is small.\n");

    std::u16string lines =
        logLine(u"-dmDeviceName=",
                quotedText(maskedText(boundedText(devmode->dmDeviceName, CCHDEVICENAME - 1))));
    // Signed fields are shown as numbers without sign, too.
    const auto add = [&](std::u16string_view label, DWORD value) {
        lines += numberLine(label, value);
    };
    add(u"-dmSpecVersion=", devmode->dmSpecVersion);
    add(u"-dmDriverVersion=", devmode->dmDriverVersion);
    add(u"-dmSize=", devmode->dmSize);
    add(u"-dmDriverExtra=", devmode->dmDriverExtra);
    add(u"-dmFields=", devmode->dmFields);
    add(u"-dmOrientation=", devmode->dmOrientation);
    add(u"-dmPaperSize=", devmode->dmPaperSize);
    add(u"-dmPaperLength=", devmode->dmPaperLength);
    add(u"-dmPaperWidth=", devmode->dmPaperWidth);
    add(u"-dmScale=", devmode->dmScale);
    add(u"-dmCopies=", devmode->dmCopies);
    add(u"-dmDefaultSource=", devmode->dmDefaultSource);
    add(u"-dmPrintQuality=", devmode->dmPrintQuality);
    add(u"-dmColor=", devmode->dmColor);
    add(u"-dmDuplex=", devmode->dmDuplex);
    add(u"-dmYResolution=", devmode->dmYResolution);
    add(u"-dmTTOption=", devmode->dmTTOption);
    add(u"-dmCollate=", devmode->dmCollate);
    lines +=
        logLine(u"-dmFormName=", quotedText(boundedText(devmode->dmFormName, CCHFORMNAME - 1)));
    add(u"-dmLogPixels=", devmode->dmLogPixels);
    add(u"-dmBitsPerPel=", devmode->dmBitsPerPel);
    add(u"-dmPelsWidth=", devmode->dmPelsWidth);
    add(u"-dmPelsHeight=", devmode->dmPelsHeight);
    add(u"-dmDisplayFrequency=", devmode->dmDisplayFrequency);
    add(u"-dmICMMethod=", devmode->dmICMMethod);
    add(u"-dmICMIntent=", devmode->dmICMIntent);
    add(u"-dmMediaType=", devmode->dmMediaType);
    add(u"-dmDitherType=", devmode->dmDitherType);
    add(u"-dmReserved1=", devmode->dmReserved1);
    add(u"-dmReserved2=", devmode->dmReserved2);
    add(u"-dmPanningWidth=", devmode->dmPanningWidth);
    add(u"-dmPanningHeight=", devmode->dmPanningHeight);
    return logBlock(name, lines);
}

std::u16string dumpPrivateDevmode(const DEVMODEW* devmode) {
    const DrvDevmode_S* const own = asDrvDevmode(devmode);
    return own && own->signature == drvDevmodeSignature
               ? dumpStreams(own->core, own->pluginFlag, own->plugin)
               : std::u16string();
}

std::u16string dumpPrivateDevmodeArea(const BYTE* area, DWORD size) {
    constexpr DWORD areaSize = 4632;
    constexpr DWORD sizeOffset = 28;
    constexpr DWORD signatureOffset = 40;
    constexpr DWORD coreOffset = 56;
    constexpr DWORD pluginFlagOffset = coreOffset + sizeof DrvDevmode_S::core;
    constexpr DWORD pluginOffset = pluginFlagOffset + sizeof(DWORD);
    if (!area || size < pluginOffset + sizeof DrvDevmode_S::plugin)
        return {};
    const auto wordAt = [&](DWORD offset) {
        DWORD word;
        std::memcpy(&word, area + offset, sizeof word);
        return word;
    };
    return wordAt(sizeOffset) == areaSize && wordAt(signatureOffset) == drvDevmodeSignature
               ? dumpStreams(area + coreOffset, wordAt(pluginFlagOffset), area + pluginOffset)
               : std::u16string();
}

std::u16string renderSettingsArea(const BYTE* bytes, std::size_t length) {
    Bytes stream(bytes, bytes + length);
    const auto document = StreamAccess::create(stream);
    WideStrings names;
    if (document)
        document->keys(names);
    std::u16string pairs;
    for (const std::u16string& name : names) {
        const Secrecy secrecy = secrecyOf(name);
        if (secrecy >= Secrecy::Code)
            continue;
        const std::u16string value = document->getValue(name);
        pairs += (pairs.empty() ? u"" : u",") + quotedText(name) + u":" +
                 quotedText(secrecy == Secrecy::None ? value : maskedText(value));
    }
    return pairs.empty() ? u"\n" : u"#JSON{" + pairs + u"}\n";
}
