#include "entry/installation/device_upgrade.h"

#include <winreg.h>

#include "foundation/capabilities/feature_values.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/registry.h"

namespace {

// The administrator and the installer go before the model; fax drivers ask unless told otherwise.
bool isWantedForNewPrinter(PrinterDataStore& data, const std::u16string& itemValue,
                           const InstallerIni& installer) {
    constexpr DWORD notSet = ~DWORD{0};
    DWORD policy = notSet;
    readRegistryDword(HKEY_LOCAL_MACHINE, u"SOFTWARE\\MORVA\\MORVA_DRV", u"InstallBidi", &policy);
    const std::u16string installBidi = installer.getInstallBidi();
    if (policy == 1 || installBidi == u"on" || itemValue == u"on")
        return true;
    return policy != 0 && installBidi != u"off" && itemValue != u"off" &&
           data.getPageLanguage() == u"KDFAX";
}

bool isWantedForUpgrade(PrinterDataStore& data, const std::u16string& itemValue) {
    enum : DWORD { AsTheModel = 0, Never = 1, Always = 2 };
    DWORD policy = AsTheModel;
    data.getDword(u"Upgrade_Bidi", policy, u"ui_scope");
    return policy == Always || (policy != Never && itemValue == u"on");
}

}  // namespace

bool updateFromDevice(const PrinterEnvironment& environment, CapsDBIF& capsDB,
                      ValidationIF* validation, const InstallerIni& installer, bool isFirst) {
    PrinterDataStore data(environment.printer, environment.lock);
    const std::u16string itemValue = getItemCurrentValueString(&capsDB, u"updatewithbidi_install");
    if (isFirst ? !isWantedForNewPrinter(data, itemValue, installer)
                : !isWantedForUpgrade(data, itemValue))
        return false;
    if (!isFirst && validation) {
        // The database starts from the settings in force.
        validation->useRegistoryStream();
        validation->deserialize(nullptr, nullptr);
    }
    const INT answer = capsDB.DoUpdateNow(true);
    if (answer == deviceDidNotAnswer || answer == notUpdated)
        return false;
    // For whoever wanted the upgrade: its other marks are gone once somebody takes it over.
    return isFirst || data.setDword(u"Upgrade_Bidi_Answered", 1, u"ui_scope");
}
