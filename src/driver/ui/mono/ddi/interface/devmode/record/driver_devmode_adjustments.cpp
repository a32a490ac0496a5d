// What earlier releases and the fax user interface stored, brought into today's items.
#include "devmode/record/driver_devmode.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/storage/printer_data_store.h"
#include "services/driver_archive.h"

void DriverDevmode::adjustLoadedSettings() try {
    // The steps below use the capability database without testing it again, so it is tested here.
    // If one of them throws, the later ones are skipped and what was set until then stays.
    if (!verifyPrivateDevmodeChecksum(&working_) || !openStreams() || !settings_->getCapsDB())
        return;
    renameLegacyFoldValue();
    migrateDriverType2Settings();
    importFaxSendResultSettings();
} catch (...) {
}

void DriverDevmode::renameLegacyFoldValue() {
    // The streams are asked before the item, so a name that an earlier release stored there is
    // found. Other values leave the item alone.
    const std::u16string fold = storedValue(u"fold");
    if (fold == u"rightorbottomzfold")
        setItem(u"fold", u"rightzfold");
    else if (fold == u"leftorbottomzfold")
        setItem(u"fold", u"leftzfold");
}

void DriverDevmode::migrateDriverType2Settings() {
    CapsDBIF* const capsDB = settings_->getCapsDB();
    DWORD driverType = 0;
    PrinterDataStore(environment_.printer, environment_.lock)
        .getDword(u"DriverType", driverType, u"common_scope");
    if (driverType != 2 || !findItemCurrentValue(capsDB, u"printqualityadjustment"))
        return;
    const auto set = [&](const WCHAR* item, const std::u16string& value) {
        capsDB->SetItemCurrentValue(item, value.c_str(), 0);
    };
    // Read before anything is set: storedValue can fall back to the item's current value, and the
    // lines below set these items.
    const std::u16string colorProfile = storedValue(u"colorprofile");
    const std::u16string dithering = storedValue(u"dithering");
    if (storedValue(u"printqualitypreset") == u"manual") {
        set(u"printqualityadjustment", u"advanced");
        set(u"colorprofile", colorProfile);
        set(u"dithering", dithering);
    }
    // These two don't depend on the preset. A colorprofile of manual under a manual preset is
    // carried over above and then also sets colorprofile_setting to seteachobject.
    if (colorProfile == u"manual")
        set(u"colorprofile_setting", u"seteachobject");
    if (dithering == u"manual")
        set(u"dithering_setting", u"seteachobject");
}

void DriverDevmode::importFaxSendResultSettings() {
    // The mark is stored with the other settings; only models that send faxes have it.
    const auto imported = findItemCurrentValue(settings_->getCapsDB(), u"fax_inherit_sendresult");
    // No value means that the model lacks the item, and "on" that the import was done.
    if (!imported || *imported == u"on")
        return;
    // Leaving here doesn't set the mark, so a later call tries again.
    if (PrinterDataStore(environment_.printer, environment_.lock).getPageLanguage() == u"KDFAX" ||
        getPrinterDirectoryName(environment_.printer, environment_.lock).empty())
        return;

    const std::u16string folder = u"gui\\config\\";
    const std::u16string name = u"localdata";
    const auto storage = openDriverStorage(environment_);
    storage->clearModeFlag();
    if (storage->exists(folder, name, StorageLayer::User)) {
        const auto stored = [&](std::u16string_view member) {
            return getDocumentString(*storage, folder, name, member);
        };
        // When notification isn't on, both of its items stay as they are, but the destination and
        // the texts below are still taken over.
        if (stored(u".email_notify") == u"on") {
            const bool errorsOnly = stored(u".email_notify_erroronly") == u"on";
            setItem(u"sendresult_notify", errorsOnly ? u"notify_erroronly" : u"notify_always");
            setItem(u"email_notify", u"on");
        }
        const std::u16string destination = stored(u".email_destination");
        if (destination == u"specifydestination" || destination == u"deviceaddress")
            setItem(u"email_destination", destination);
        for (const WCHAR* const item :
             {u"email_specifydestination_text", u"email_deviceaddress_text"}) {
            // The stored member has the item's name behind a dot.
            const std::u16string text = stored(std::u16string(u".") + item);
            if (!text.empty())
                setItem(item, text);
        }
    }
    // Set even when the user has no stored file, so the import isn't tried again for these
    // settings.
    setItem(u"fax_inherit_sendresult", u"on");
}
