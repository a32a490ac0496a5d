#include "database/device/device_update.h"

#include <algorithm>
#include <map>

#include "database/device/device_query.h"
#include "database/interface/caps_database.h"
#include "model/item_table.h"
#include "model/pick_one_item.h"

namespace {

constexpr std::u16string_view genericModel = u"Generic Model";

// What belongs to the user and not to the model.
constexpr std::u16string_view carriedItems[] = {
    u"bidi_ipaddress_mode",
    u"bidi_ipaddress",
    u"bidi_snmpcommunityname",
    u"updatewithbidi_install",
    u"updatewithbidi_devprop",
    u"updatewithbidi_enableuser",
    u"shortcut_prohibitusersregistering",
    u"custompapersize_setting",
    u"increaseautokeepsettings",
    u"withencryption",
    u"driverencryptionkey",
    u"userauthentication",
    u"disablepspassthrough",
    u"shortcut_prohibitdisplayorderchanging",
    u"shortcut_overwrite",
    u"emfspool",
    u"displaylanguage",
    u"enable_papercount",
    u"enable_snmpv3",
    u"snmpv3_authentication_account",
    u"snmpv3_authentication_algorithm",
    u"snmpv3_authentication_password",
    u"snmpv3_encryption_algorithm",
    u"snmpv3_encryption_password",
    u"pdldataencrypt",
    u"pdldataencrypt_printmode",
    u"enable_sharedoverlaydata",
    u"sharedoverlay_folderpath",
    u"ui_popup_authentications",
    u"ui_popup_authentications_onetime",
    u"ui_popup_singlesignon",
    u"ui_popup_usercode",
    u"ui_popup_billingcode",
    u"ui_popup_jobtype",
    u"ui_popup_jobtype_onetime",
    u"ui_popup_userid_display",
    u"ui_popup_password_display",
    u"ui_popup_username_display",
    u"ui_popup_documentserver_folderpassword_display",
    u"ui_popup_userid_store",
    u"ui_popup_password_store",
    u"ui_popup_username_store",
    u"ui_popup_documentserver_folderpassword_store",
};

// Texts that are kept although the rules of the moment don't ask for them.
constexpr std::u16string_view deferredItems[] = {
    u"snmpv3_authentication_account", u"snmpv3_authentication_password",
    u"snmpv3_encryption_password", u"sharedoverlay_folderpath"};

std::unique_ptr<DeviceQuery> openDevice(CapsDatabase& database, AttachResult& result) {
    return DeviceQuery::open(database.printerInfo().printerText2(), database.items(),
                             database.dataAccess().driverType(), result);
}

// Those that a device can be.
WideStrings knownModels(const ItemTable& items) {
    WideStrings names;
    if (const auto* const selection = findItem<PickOneItem>(items, u"modelselection")) {
        for (const auto& model : selection->elements()) {
            if (model->name() != u"auto" && model->name() != genericModel)
                names.push_back(model->name());
        }
    }
    return names;
}

void setCarriedValue(const ItemTable& items, const std::u16string& name,
                     const std::u16string& value) {
    CapsItem* const item = items.find(name);
    const bool deferred = std::ranges::find(deferredItems, name) != std::end(deferredItems);
    if (item && item->currentValue() != value)
        item->setCurrentValue(value, deferred ? SetDeferred : SetNow);
}

// The new model takes the old one's place, and the user's settings over.
void switchModel(CapsDatabase& database, const std::u16string& modelName,
                 std::unique_ptr<ItemTable> items, const std::u16string& selection) {
    std::map<std::u16string, std::u16string> carried{{u"modelselection", selection}};
    for (const std::u16string_view name : carriedItems) {
        if (const CapsItem* const item = database.items().find(name))
            carried.emplace(name, item->currentValue());
    }
    database.replaceModel(modelName, std::move(items));
    // A setting may be refused until another one, which follows it here, has taken effect.
    for (int pass = 0; pass < 2; ++pass) {
        database.evaluateConstraints(database.items());
        for (const auto& [name, value] : carried)
            setCarriedValue(database.items(), name, value);
    }
    database.evaluateConstraints(database.items());
}

}  // namespace

DWORD updateFromDevice(CapsDatabase& database, bool queryDevice) {
    constexpr DWORD otherModel = 1;
    constexpr DWORD modelKept = 0, modelLoaded = 1, genericModelWanted = 2;

    std::unique_ptr<DeviceQuery> device;
    DWORD check = 0;
    if (queryDevice) {
        AttachResult attached{};
        device = openDevice(database, attached);
        check = device ? device->checkModel(database.modelName(), knownModels(database.items()))
                       : static_cast<DWORD>(attached);
        const CapsItem* const testOnly = database.items().find(u"connection_test");
        if (testOnly && testOnly->currentValue() == u"on")
            return check;
        if (check > otherModel)
            device.reset();
    }

    const CapsItem* const selectionItem = database.items().find(u"modelselection");
    const std::u16string selection = selectionItem ? selectionItem->currentValue() : u"auto";
    const std::u16string deviceModel = device ? device->deviceModelName() : u"";
    std::u16string wanted = selection == u"auto" ? deviceModel : selection;
    // A device that is none of the driver's models is no reason to give one up.
    if (device && wanted.empty())
        wanted = database.modelName();

    std::unique_ptr<ItemTable> loaded;
    if (!wanted.empty() && wanted != database.modelName()) {
        loaded = database.loadModel(wanted);
        if (!loaded) {
            wanted = genericModel;
            if (database.modelName() != wanted)
                loaded = database.loadModel(wanted);
        }
    }
    if (queryDevice && !device && !loaded)
        return check;

    const bool isGeneric = wanted == genericModel;
    const bool applies = device && (deviceModel == wanted || isGeneric) &&
                         (loaded || database.modelName() == wanted);
    const bool switches = loaded != nullptr;
    if (switches)
        database.prepareItems(wanted, *loaded, false);
    // Before the user's settings, which count more than the device's.
    if (applies)
        device->applyToItems(switches ? *loaded : database.items(), database.dataAccess(),
                             isGeneric);
    if (switches)
        switchModel(database, wanted, std::move(loaded), selection);
    if (applies)
        database.notifyExtensions(0);
    if (switches)
        CapsDatabase::saveItemValues(database.items());
    else if (applies)
        database.keepDeviceValues();
    return isGeneric ? genericModelWanted : switches ? modelLoaded : modelKept;
}
