#include "database/device/device_config_provider.h"

#include <windows.h>

#include <algorithm>

#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"

namespace {

// The numbers by which devices know the questions.
enum Question : DWORD {
    TrayCodes = 1,
    InstalledOptions = 2,
    Interpreters = 3,
    MemoryKilobytes = 11,
    TrayPapers = 20,
    TrayMediaTypes = 21,
    TrayFlags = 23,
    DeviceValues = 70,
    CustomMediaCodes = 80,
    CustomMediaBases = 81,
    CustomMediaNames = 82,
    CustomMediaCharsets = 83,
    FunctionSwitch = 300,
    FunctionNames = 304,
    FunctionFlags = 306,
    CopyControlEnabled = 310,
    CopyControlMode = 311,
    CopyControlType = 312,
    GenericFunctions = 320,
};

enum Interpreter : DWORD { PostScript = 2, PclXl = 17, PostScriptEmulation = 20 };

}  // namespace

std::unique_ptr<DeviceConfigProvider> DeviceConfigProvider::create(
    DeviceCommunication& communication, DeviceStatus& status) {
    BidiPort* const port = communication.openBidiPort(status);
    return port ? std::unique_ptr<DeviceConfigProvider>(new DeviceConfigProvider(*port)) : nullptr;
}

bool DeviceConfigProvider::ensureChannel() {
    if (!channelAvailable_)
        channelAvailable_ = port_.request(channel_, bidiQuestions) == DeviceStatus::Success;
    return *channelAvailable_;
}

bool DeviceConfigProvider::getWords(DWORD question, std::vector<DWORD>& words) {
    return ensureChannel() && port_.getWords(channel_, question, words);
}

bool DeviceConfigProvider::getOptionIds(std::vector<DWORD>& ids) {
    return getWords(InstalledOptions, ids);
}

bool DeviceConfigProvider::getMemory(std::u16string& size) {
    std::vector<DWORD> kilobytes;
    if (!getWords(MemoryKilobytes, kilobytes))
        return false;
    if (!kilobytes.empty())
        size = memorySizeKeyword(kilobytes.front() / 1024);
    return true;
}

bool DeviceConfigProvider::hasPclXlEmulation() {
    std::vector<DWORD> interpreters;
    getWords(Interpreters, interpreters);
    return std::ranges::find(interpreters, PclXl) != interpreters.end();
}

bool DeviceConfigProvider::getPostScriptKind(std::u16string& kind) {
    std::vector<DWORD> interpreters;
    if (!getWords(Interpreters, interpreters))
        return false;
    const auto found = std::ranges::find_if(
        interpreters, [](DWORD code) { return code == PostScript || code == PostScriptEmulation; });
    if (found != interpreters.end())
        kind = *found == PostScript ? u"adobepostscript" : u"emulationpostscript";
    return true;
}

bool DeviceConfigProvider::getTrays(DeviceTrayRecords& trays) {
    std::vector<DWORD> codes, papers, mediaTypes, flags;
    if (!getWords(TrayCodes, codes) || !getWords(TrayPapers, papers) ||
        !getWords(TrayMediaTypes, mediaTypes) || !getWords(TrayFlags, flags))
        return false;
    const std::size_t count =
        std::min({codes.size(), papers.size(), mediaTypes.size(), flags.size()});
    for (std::size_t i = 0; i < count; ++i)
        addTrayRecords(trays, trayKeywordsFromCode(codes[i]), paperSizeFromCode(papers[i]),
                       mediaTypeFromCode(mediaTypes[i]), flags[i]);
    return true;
}

bool DeviceConfigProvider::getCustomMediaTypes(std::vector<DeviceCustomMediaType>& types) {
    std::vector<std::string> names;
    std::vector<DWORD> codes, bases, charsets;
    if (!ensureChannel() || !port_.getStrings(channel_, CustomMediaNames, names) ||
        !getWords(CustomMediaCodes, codes) || !getWords(CustomMediaBases, bases) ||
        !getWords(CustomMediaCharsets, charsets))
        return false;
    const std::size_t count = std::min({names.size(), codes.size(), bases.size(), charsets.size()});
    for (std::size_t i = 0; i < count; ++i)
        types.push_back({mediaTypeFromCode(codes[i]), names[i], mediaTypeFromCode(bases[i]),
                         charsetIndexFromMib(charsets[i])});
    return true;
}

bool DeviceConfigProvider::getCopyControlSettings(CopyControlSettings& settings) {
    std::vector<DWORD> enabled, mode, type;
    if (!getWords(CopyControlEnabled, enabled) || !getWords(CopyControlMode, mode) ||
        !getWords(CopyControlType, type))
        return false;
    if (!enabled.empty())
        settings.enabled = enabled.front() != 0;
    if (!mode.empty())
        settings.controlMode = copyControlModeKeyword(mode.front());
    if (!type.empty())
        settings.controlType = copyControlTypeKeyword(type.front());
    return true;
}

bool DeviceConfigProvider::getGenericFunctionTypes(WideStrings& types) {
    std::vector<DWORD> codes;
    if (!getWords(GenericFunctions, codes))
        return false;
    std::ranges::transform(codes, std::back_inserter(types), genericFunctionTypeKeyword);
    return true;
}

bool DeviceConfigProvider::getDeviceTexts(DeviceTrayRecord& texts) {
    std::vector<DWORD> values;
    if (!getWords(DeviceValues, values) || values.size() < 4)
        return false;
    const auto text = [&](std::size_t i) { return toWideNumber(static_cast<LONG>(values[i])); };
    texts.trayKeyword = text(0);
    texts.paperSize = text(1);
    texts.paperOrientation = text(2);
    texts.mediaType = text(3);
    return true;
}

bool DeviceConfigProvider::isFunctionEnabled() {
    Bytes state;
    return ensureChannel() && port_.getBytes(channel_, FunctionSwitch, state) && !state.empty() &&
           state.front() != 0;
}

bool DeviceConfigProvider::getFlaggedNames(WideStrings& names) {
    std::vector<std::string> all;
    Bytes flags;
    if (!ensureChannel() || !port_.getStrings(channel_, FunctionNames, all) ||
        !port_.getBytes(channel_, FunctionFlags, flags))
        return false;
    for (std::size_t i = 0; i < std::min(all.size(), flags.size()); ++i) {
        if (flags[i] == 1)
            names.push_back(multiByteToWide(all[i], CP_THREAD_ACP));
    }
    return true;
}
