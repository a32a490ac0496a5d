#include "database/device/device_query.h"

#include <windows.h>

#include <algorithm>

#include "database/device/device_address.h"
#include "database/device/device_communication.h"
#include "database/interface/module_handle.h"
#include "foundation/text/text_conversion.h"
#include "model/item_table.h"
#include "model/special_passes.h"

namespace {

constexpr std::u16string_view trayItems = u"geneinneritem_inputtray_";

std::u16string valueOf(const ItemTable& items, std::u16string_view name) {
    const CapsItem* const item = items.find(name);
    return item ? item->currentValue() : u"";
}

void setValue(const ItemTable& items, std::u16string_view name, const std::u16string& value) {
    if (CapsItem* item = items.find(name))
        item->setCurrentValue(value, SetNow);
}

// The position of the item's value among the texts, from 1; 0 for any other value.
DWORD algorithm(const ItemTable& items, std::u16string_view name, std::u16string_view first,
                std::u16string_view second) {
    const std::u16string value = valueOf(items, name);
    return value == first ? 1 : value == second ? 2 : 0;
}

void readSnmpV3Account(const ItemTable& items, DeviceAccess& access) {
    const auto narrow = [&](std::u16string_view name) {
        return wideToMultiByte(valueOf(items, name), getUiCodePage());
    };
    access.securityMode = securityByUser;
    access.authenticationAlgorithm =
        algorithm(items, u"snmpv3_authentication_algorithm", u"md5", u"sha1");
    access.userName = narrow(u"snmpv3_authentication_account");
    access.authenticationPassword = narrow(u"snmpv3_authentication_password");
    access.privacyAlgorithm = algorithm(items, u"snmpv3_encryption_algorithm", u"des", u"aes128");
    access.privacyPassword = narrow(u"snmpv3_encryption_password");
}

DeviceAccess readDeviceAccess(const std::u16string& printerName, const ItemTable& items) {
    DeviceAccess access;
    access.printerName = printerName;
    std::u16string community;
    if (valueOf(items, u"bidi_ipaddress_mode") == u"manual") {
        access.address = wideToMultiByte(valueOf(items, u"bidi_ipaddress"), CP_THREAD_ACP);
        community = valueOf(items, u"bidi_snmpcommunityname");
    }
    if (community.empty())
        community = findSnmpCommunity(printerName);
    access.community = wideToMultiByte(community, CP_THREAD_ACP);
    if (valueOf(items, u"enable_snmpv3") == u"on")
        readSnmpV3Account(items, access);
    return access;
}

void applyOptions(ItemTable& items, DeviceInformation& device, bool isGenericModel) {
    std::u16string kind;
    std::vector<DWORD> codes;
    if (!(isGenericModel ? device.getManagementOptionIds(kind, codes)
                         : device.getDeviceOptionIds(kind, codes)))
        return;
    for (const auto& item : items) {
        if (item->typeName() == u"option" && item->name() != u"postscript_type" &&
            item->optionSource() == u"device")
            item->applyDeviceOptions(kind, codes);
    }
}

void applyMemory(ItemTable& items, DeviceInformation& device) {
    std::u16string size;
    if (device.getMemory(size))
        setValue(items, u"memory", size);
}

void applyCustomMediaTypes(ItemTable& items, DeviceInformation& device,
                           const DataAccessAdapter& data) {
    std::vector<DeviceCustomMediaType> types;
    if (device.getCustomMediaTypes(types))
        applyCustomMediaTypeInfo(items, storeCustomMediaTypes(types, data));
}

void applyColorAndPaper(ItemTable& items, DeviceInformation& device) {
    std::u16string color, maxPaper;
    if (!items.find(u"geneinneritem_modelcolortype") ||
        !device.getColorAndMaxPaper(color, maxPaper))
        return;
    setValue(items, u"geneinneritem_modelcolortype", color);
    setValue(items, u"geneinneritem_maxpapersize", maxPaper);
}

// The generic model has a switch for every tray that there may be.
void applyTrays(ItemTable& items, DeviceInformation& device) {
    DeviceTrayRecords trays;
    // A printer that has other names for its trays tells nothing by them.
    if (!device.getTrays(trays) || trays.empty())
        return;
    for (const auto& item : items) {
        if (item->name().find(trayItems) == std::u16string::npos)
            continue;
        const std::u16string tray = item->name().substr(item->name().rfind(u'_') + 1);
        const bool installed =
            std::ranges::find(trays, tray, &DeviceTrayRecord::trayKeyword) != trays.end();
        item->setCurrentValue(installed ? u"on" : u"off", SetNow);
    }
}

void applyPostScriptKind(ItemTable& items, DeviceInformation& device) {
    std::u16string kind;
    if (items.find(u"postscript_type") && device.getPostScriptKind(kind) && !kind.empty())
        setValue(items, u"postscript_type", kind);
}

}  // namespace

std::unique_ptr<DeviceQuery> DeviceQuery::open(const std::u16string& printerName,
                                               const ItemTable& items, DWORD driverType,
                                               AttachResult& result) try {
    result = AttachResult::NoDevice;
    auto communication =
        DeviceCommunication::create(databaseModule(), readDeviceAccess(printerName, items));
    if (!communication)
        return nullptr;
    std::unique_ptr<DeviceQuery> query(new DeviceQuery(std::move(communication)));
    result = query->information_.attach(query->communication_.get(), printerName, driverType);
    return result == AttachResult::Attached ? std::move(query) : nullptr;
} catch (const std::exception&) {
    return nullptr;
}

DeviceQuery::DeviceQuery(std::unique_ptr<DeviceCommunication> communication)
    : communication_(std::move(communication)) {}

DeviceQuery::~DeviceQuery() = default;

void DeviceQuery::applyToItems(ItemTable& items, const DataAccessAdapter& data,
                               bool isGenericModel) try {
    applyOptions(items, information_, isGenericModel);
    if (isGenericModel) {
        applyColorAndPaper(items, information_);
        applyTrays(items, information_);
    } else {
        applyMemory(items, information_);
        applyCustomMediaTypes(items, information_, data);
    }
    runPaperSettingsPass(items, &information_);
    applyPostScriptKind(items, information_);
    items.evaluateAllItems();
} catch (const std::exception&) {
    // What was written until then stays; the device may have told nonsense.
}
