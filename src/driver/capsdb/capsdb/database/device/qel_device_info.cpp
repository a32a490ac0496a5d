/*
 * Answers both the driver's and the basic questions from the records of QelApi.dll. Creation opens
 * the device first and builds the object only if that worked, so the getters can rely on a
 * connection. They fetch a fresh record on every call and copy out what they need before it is
 * released. The interpreter list feeds both the PostScript and the PCL XL answer.
 */
#include "database/device/qel_device_info.h"

#include <windows.h>

#include "foundation/text/text_conversion.h"

std::unique_ptr<QelDeviceInfo> QelDeviceInfo::create(const std::u16string& printerName,
                                                     DeviceStatus& status) {
    auto api = QelApiDevice::open(wideToMultiByte(printerName, CP_THREAD_ACP), status);
    return api ? std::unique_ptr<QelDeviceInfo>(new QelDeviceInfo(std::move(api))) : nullptr;
}

bool QelDeviceInfo::getMemory(std::u16string& size) {
    const auto record = information(PMDevSystemName);
    if (!record || !record->system)
        return false;
    // Memory is read from the system record here, not from memory units. The shift turns bytes
    // into megabytes: 536870912 gives 512.
    size = memorySizeKeyword(record->system->memorySize >> 20);
    return true;
}

bool QelDeviceInfo::getTrays(DeviceTrayRecords& trays) {
    const auto record = information(PMDevTrays);
    if (!record || !record->trays)
        return false;
    // The entries are laid out as QelTray, with sizes in millimetres and no bitmap of custom media
    // types, so the base class's version would read the wrong fields. Trays without a name are
    // skipped.
    forEachItem(static_cast<const PMDevList<QelTray>*>(record->trays), [&](const QelTray& tray) {
        if (tray.name)
            addTrayRecords(
                trays, trayKeywordsFromDeviceName(tray.name),
                paperSizeFromMillimetres(tray.flags, tray.feedSize, tray.crossSize),
                deviceMediaTypeKeywordWithoutCustom(tray.mediaTypeBits, bitmap(tray.mediaTypes)),
                tray.flags);
    });
    return true;
}

bool QelDeviceInfo::getDeviceName(std::u16string& name) const {
    const auto record = information(PMDevSystemName);
    if (!record || !record->system || !record->system->name)
        return false;
    name = multiByteToWide(record->system->name, CP_THREAD_ACP);
    return true;
}

bool QelDeviceInfo::getColorMode(std::u16string& mode) const {
    const auto record = information(PMDevColors);
    if (!record || !record->color)
        return false;
    // Four or more colours make a colour device; 1 gives monochrome.
    mode = record->color->colorCount >= 4 ? u"color" : u"monochrome";
    return true;
}

// Nobody can tell, so nothing is ruled out.
bool QelDeviceInfo::getMaxPaperSize(std::u16string& size) const {
    size = u"a3";
    return true;
}

bool QelDeviceInfo::getInterpreters(std::vector<std::string>& names) const {
    const auto record = device_.functions(PMDevInterpreters, PMDevInterpreterKind);
    if (!record || !record->interpreters)
        return false;
    forEachItem(record->interpreters, [&](const PMDevInterpreter& interpreter) {
        // Copied into a string, because the name belongs to the record and goes with it.
        if (interpreter.name)
            names.push_back(interpreter.name);
    });
    return true;
}

bool QelDeviceInfo::getPostScriptKind(std::u16string& kind) const {
    std::vector<std::string> interpreters;
    if (!getInterpreters(interpreters))
        return false;
    findPostScriptKind(interpreters, kind);
    // True says that the interpreters could be read, not that PostScript is among them.
    return true;
}

bool QelDeviceInfo::hasPclXlEmulation() const {
    std::vector<std::string> interpreters;
    // An unreadable list also gives false.
    return getInterpreters(interpreters) && hasPclXl(interpreters);
}
