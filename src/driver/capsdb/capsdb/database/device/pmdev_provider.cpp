/*
 * Turns the records that a device's module hands out into the driver's own keywords, numbers and
 * texts. A getter asks the device for a category, tests the part of the record that it needs and
 * fills the caller's argument. The record goes back to the module when the getter returns, so
 * whatever is kept has to be copied out before then. Lists are appended to what the caller already
 * has. False means that the device didn't tell.
 */
#include "database/device/pmdev_provider.h"

#include <windows.h>

#include "foundation/text/text_conversion.h"

namespace {

std::u16string toWideText(const char* text) {
    return text ? multiByteToWide(text, CP_THREAD_ACP) : u"";
}

// Doesn't clear `numbers` first. A list with a count of 0 is still an answer and gives true; only
// a null list gives false.
bool readNumbers(const PMDevList<DWORD>* list, std::vector<DWORD>& numbers) {
    forEachItem(list, [&](DWORD number) { numbers.push_back(number); });
    return list != nullptr;
}

}  // namespace

std::unique_ptr<PMDevProvider> PMDevProvider::create(DeviceCommunication& communication,
                                                     DeviceStatus& status, DWORD driverType) {
    // The provider keeps a reference to this device and doesn't own it, so the device must live
    // longer than the provider.
    const PMDevDevice* const device = communication.openPMDev(status);
    return device ? std::unique_ptr<PMDevProvider>(new PMDevProvider(*device, driverType))
                  : nullptr;
}

bool PMDevProvider::getOptionIds(std::vector<DWORD>& ids) {
    const auto record = information(PMDevOptions);
    return record && readNumbers(record->options, ids);
}

bool PMDevProvider::getLocalOptionIds(std::vector<DWORD>& ids) {
    const auto record = information(PMDevLocalOptions);
    return record && readNumbers(record->localOptions, ids);
}

bool PMDevProvider::getFlaggedNames(WideStrings& names) {
    const auto record = information(PMDevFlaggedNameList);
    const PMDevFlaggedNames* const list = record ? record->flaggedNames : nullptr;
    if (!list)
        return false;
    // PMDevFlaggedNames has two words ahead of its count, so it isn't a PMDevList and forEachItem
    // can't walk it; the null checks are repeated here. An entry with flag 1 but no name still
    // adds an empty text.
    for (DWORD i = 0; list->items && i < list->count; ++i) {
        if (list->items[i] && list->items[i]->flag == 1)
            names.push_back(toWideText(list->items[i]->name));
    }
    return true;
}

// False also when the device doesn't tell, so it doesn't prove that the function is off. Any state
// other than 1, such as 0, counts as on.
bool PMDevProvider::isFunctionEnabled() {
    constexpr DWORD switchedOff = 1;
    const auto record = device_.functions(PMDevFunctionSwitch, PMDevSwitchKind);
    return record && record->functionSwitch && record->functionSwitch->state != switchedOff;
}

bool PMDevProvider::getMemory(std::u16string& size) {
    // Asks for the memory units and for the system record with its plain byte count. The call
    // replaces `categories` with what the device has, and that decides below which of the two is
    // read.
    DWORD categories = PMDevSystemMemory | PMDevSystemName;
    auto record = device_.information(categories);
    if (!record) {
        // Set anew, because the first call may have changed it.
        categories = PMDevSystemName;
        record = device_.information(categories);
    }
    if (!record)
        return false;
    ULONGLONG bytes = 0;
    if (categories & PMDevSystemMemory) {
        if (!record->memory)
            return false;
        // Widened before multiplying, as the product can exceed 32 bits: 2097152 units of 4096
        // bytes are 8589934592 bytes, which the shift below turns into 8192 megabytes.
        bytes = static_cast<ULONGLONG>(record->memory->unitCount) * record->memory->unitSize;
    } else {
        if (!record->system)
            return false;
        bytes = record->system->memorySize;
    }
    size = memorySizeKeyword(static_cast<DWORD>(bytes >> 20));
    return true;
}

bool PMDevProvider::getTrays(DeviceTrayRecords& trays) {
    const auto record = information(PMDevTrays);
    if (!record || !record->trays)
        return false;
    // `trays` carries no type, so the cast relies on the module laying out its entries as
    // PMDevTray. QelApi.dll doesn't, which is why QelDeviceInfo overrides this method.
    forEachItem(
        static_cast<const PMDevList<PMDevTray>*>(record->trays), [&](const PMDevTray& tray) {
            if (tray.name)
                addTrayRecords(
                    trays, trayKeywordsFromDeviceName(tray.name),
                    paperSizeFromMediaDimensions(tray.flags, tray.dimensionUnit, tray.feedDimension,
                                                 tray.crossDimension, driverType_),
                    deviceMediaTypeKeyword(tray.mediaTypeBits, bitmap(tray.mediaTypes),
                                           bitmap(tray.customMediaTypes)),
                    tray.flags);
        });
    return true;
}

bool PMDevProvider::getCustomMediaTypes(std::vector<DeviceCustomMediaType>& types) {
    const MediaTypeAnswer list = device_.mediaTypes();
    if (!list)
        return false;
    // A type names the one it is derived from by its place in the list.
    const auto keywordAt = [&](DWORD position) {
        // Positions count from 1, so 3 reads items[2]. Position 0, one past the count and an empty
        // slot all give an empty keyword.
        const PMDevMediaType* const type = position > 0 && position <= list->count && list->items
                                               ? list->items[position - 1]
                                               : nullptr;
        return type ? deviceMediaTypeKeyword(type->bits, bitmap(type->mediaTypes),
                                             bitmap(type->customMediaTypes))
                    : u"";
    };
    for (DWORD position = 1; position <= list->count; ++position) {
        const std::u16string keyword = keywordAt(position);
        if (keyword.find(u"+custom") == keyword.npos)
            continue;
        // The keyword contains "+custom" here, and keywordAt gives such a keyword only for an
        // entry that exists, so the pointer isn't null.
        const PMDevMediaType& type = *list->items[position - 1];
        types.push_back({keyword, type.name ? type.name : "", keywordAt(type.basePosition),
                         charsetIndexFromMib(type.characterSet)});
    }
    return true;
}

bool PMDevProvider::getCopyControlSettings(CopyControlSettings& settings) {
    const auto record = device_.functions(PMDevCopyControlSettings, PMDevFunctionKind);
    if (!record || !record->copyControl)
        return false;
    const PMDevCopyControl& control = *record->copyControl;
    settings = {control.enabled != 0, copyControlModeKeyword(control.mode),
                copyControlTypeKeyword(control.type)};
    return true;
}

bool PMDevProvider::getGenericFunctionTypes(WideStrings& types) {
    const auto record = device_.functions(PMDevGenericFunctions, PMDevFunctionKind);
    if (!record || !record->genericFunctions)
        return false;
    forEachItem(record->genericFunctions,
                [&](DWORD code) { types.push_back(genericFunctionTypeKeyword(code)); });
    return true;
}

bool PMDevProvider::getDeviceTexts(DeviceTrayRecord& texts) {
    // The order matters: text 0 is the tray, 1 the paper size, 2 the orientation and 3 the media
    // type. Fewer than four texts are refused, further ones ignored.
    std::u16string* const fields[] = {&texts.trayKeyword, &texts.paperSize, &texts.paperOrientation,
                                      &texts.mediaType};
    const auto record = device_.functions(PMDevDeviceTexts, PMDevFunctionKind);
    if (!record || !record->texts || !record->texts->items ||
        record->texts->count < std::size(fields))
        return false;
    for (std::size_t i = 0; i < std::size(fields); ++i) {
        const PMDevText* const item = record->texts->items[i];
        // A missing text leaves the caller's field as it was.
        if (item && item->text)
            *fields[i] = toWideText(item->text);
    }
    return true;
}
