/*
 * Answers the basic questions by reading standard printer objects and one of the maker's own over
 * SNMP. Creation borrows an open session, and each getter then sends its own requests through it,
 * so nothing is remembered between calls. A request that fails makes the getter answer false, or
 * leaves its text out of the descriptions. Names and descriptions are converted from the thread's
 * code page.
 */
#include "database/device/snmp_device_query.h"

#include <windows.h>

#include "foundation/text/text_conversion.h"

namespace {

// Objects ending in .0 have a single value. The printer objects end in table indexes, here those
// of the first device and its first marker or media path.
constexpr char sysDescr[] = ".1.3.6.1.2.1.1.1.0";
constexpr char hrDeviceDescr[] = ".1.3.6.1.2.1.25.3.2.1.3.1";
constexpr char sysObjectId[] = ".1.3.6.1.2.1.1.2.0";
constexpr char prtMarkerProcessColorants[] = ".1.3.6.1.2.1.43.10.2.1.6.1.1";
constexpr char prtMediaPathMediaSizeUnit[] = ".1.3.6.1.2.1.43.13.4.1.3.1.1";
constexpr char prtMediaPathMaxMediaFeedDir[] = ".1.3.6.1.2.1.43.13.4.1.5.1.1";
constexpr char prtMediaPathMaxMediaXFeedDir[] = ".1.3.6.1.2.1.43.13.4.1.6.1.1";
// Stops before the interpreter's index, since it is walked to collect the descriptions of all
// interpreters.
constexpr char prtInterpreterDescription[] = ".1.3.6.1.2.1.43.15.1.1.5.1";
// LUMBEX_ENTERPRISE_NUMBER has to be a string literal, so that it joins with the pieces around it.
constexpr char makersObject[] = ".1.3.6.1.4.1." LUMBEX_ENTERPRISE_NUMBER ".3.2.1.1.1.7.0";
// As the communication module writes the type of the maker's devices.
constexpr char makersDeviceType[] =
    ".iso.org.dod.internet.private.enterprises." LUMBEX_ENTERPRISE_NUMBER ".1.1";

constexpr DWORD fourColors = 4;
constexpr DWORD micrometres = 4;
// In micrometres, like the sizes they are compared with: 297 by 420 millimetres.
constexpr DWORD a3ShortEdge = 297000;
constexpr DWORD a3LongEdge = 420000;

}  // namespace

std::unique_ptr<SnmpDeviceQuery> SnmpDeviceQuery::create(DeviceCommunication& communication,
                                                         DeviceStatus& status) {
    const MibSession* const session = communication.openMib(status);
    return session ? std::unique_ptr<SnmpDeviceQuery>(new SnmpDeviceQuery(*session)) : nullptr;
}

bool SnmpDeviceQuery::getDeviceName(std::u16string& name) const {
    std::string text;
    if (!mibSession_.requestString(MibSession::deviceName, text))
        return false;
    name = multiByteToWide(text, CP_THREAD_ACP);
    return true;
}

WideStrings SnmpDeviceQuery::getDescriptions() const {
    WideStrings descriptions;
    // The device's description comes before the system's. One that can't be read is left out, so a
    // position in the result doesn't tell which object it came from.
    for (const char* const object : {hrDeviceDescr, sysDescr}) {
        std::string text;
        if (mibSession_.requestString(object, text))
            descriptions.push_back(multiByteToWide(text, CP_THREAD_ACP));
    }
    return descriptions;
}

bool SnmpDeviceQuery::getColorMode(std::u16string& mode) const {
    DWORD colorants = 0;
    if (!mibSession_.requestNumber(prtMarkerProcessColorants, colorants))
        return false;
    mode = colorants == fourColors ? u"color" : u"monochrome";
    return true;
}

bool SnmpDeviceQuery::getMaxPaperSize(std::u16string& size) const {
    DWORD unit = 0, feed = 0, cross = 0;
    if (!mibSession_.requestNumber(prtMediaPathMediaSizeUnit, unit) ||
        !mibSession_.requestNumber(prtMediaPathMaxMediaFeedDir, feed) ||
        !mibSession_.requestNumber(prtMediaPathMaxMediaXFeedDir, cross))
        return false;
    // Compares short edge with short and long with long, so the feed direction doesn't matter:
    // 420000 by 297000 and 297000 by 420000 both take A3, while 210000 by 297000 doesn't.
    const bool takesA3 =
        std::min(feed, cross) >= a3ShortEdge && std::max(feed, cross) >= a3LongEdge;
    size = takesA3 ? u"a3" : u"a4";
    // The limits hold for micrometres alone. With another unit the answer is false although `size`
    // has been written, so callers must go by the result.
    return unit == micrometres;
}

bool SnmpDeviceQuery::getPostScriptKind(std::u16string& kind) const {
    std::vector<std::string> interpreters;
    if (!mibSession_.walkStrings(prtInterpreterDescription, interpreters))
        return false;
    // True even if no PostScript is found, as long as the interpreters could be read.
    findPostScriptKind(interpreters, kind);
    return true;
}

bool SnmpDeviceQuery::hasPclXlEmulation() const {
    std::vector<std::string> interpreters;
    return mibSession_.walkStrings(prtInterpreterDescription, interpreters) &&
           hasPclXl(interpreters);
}

bool SnmpDeviceQuery::isOwnDevice() const {
    std::string type, makersValue;
    mibSession_.requestString(sysObjectId, type);
    // Both must hold: the maker's own object answers, and the type matches in the spelled-out form
    // of makersDeviceType. The same type written in numbers alone wouldn't match.
    return mibSession_.requestString(makersObject, makersValue) && type == makersDeviceType;
}
