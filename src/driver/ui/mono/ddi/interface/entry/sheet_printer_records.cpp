/*
 * Keeps small records about a printer for its property sheet. Popup flags, the model name and the
 * bidi mark live in the printer's data under one common scope, while the printer's user goes into
 * a JSON list on disk. The settings functions do nothing when there is no capabilities database to
 * read from.
 */
#include "entry/sheet_printer_records.h"

#include <winspool.h>

#include <algorithm>

#include "foundation/capabilities/feature_values.h"
#include "foundation/files/path_lock.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/storage_names.h"
#include "foundation/system/environment.h"
#include "services/driver_archive.h"

namespace {

const std::u16string dataScope = u"common_scope";

// Ties each popup item to its bit in the stored value; the bits must stay distinct, as they are
// combined into one number.
constexpr struct {
    DWORD flag;
    const WCHAR* item;
} popups[] = {
    {0x01, u"ui_popup_jobtype"},      {0x02, u"ui_popup_usercode"},
    {0x04, u"ui_popup_billingcode"},  {0x08, u"ui_popup_authentications"},
    {0x10, u"ui_popup_singlesignon"},
};

// Without the module's lock: the sheet's calls are its thread's own.
PrinterDataStore printerData(const PrinterEnvironment& environment) {
    return PrinterDataStore(environment.printer, nullptr);
}

bool isRemotePrinter(const PrinterEnvironment& environment) {
    Bytes block;
    // A printer counts as remote when its level 2 information names a server. If the query fails,
    // it counts as local.
    return WinSpool::create(environment.printer, environment.lock)->getPrinter(2, block) &&
           reinterpret_cast<const PRINTER_INFO_2W*>(block.data())->pServerName;
}

}  // namespace

void storeUiPopupFlags(const PrinterEnvironment& environment, MetaDataIF* settings) {
    CapsDBIF* const capsDB = settings ? settings->getCapsDB() : nullptr;
    DWORD flags = 0;
    bool found = false;
    for (const auto& [flag, item] : popups) {
        const auto value = findItemCurrentValue(capsDB, item);
        found |= value.has_value();
        if (value == u"on")
            flags |= flag;
    }
    // With job type and billing code on, 0x01 and 0x04 are stored as 0x05. If items exist but are
    // all off, 0 is written; if none exists, the stored value is left alone.
    if (found)
        printerData(environment).setDword(u"EnableUiPopup", flags, dataScope);
}

bool storeModelNameIfChanged(const PrinterEnvironment& environment, MetaDataIF* settings) {
    CapsDBIF* const capsDB = settings ? settings->getCapsDB() : nullptr;
    const WCHAR* const model = capsDB ? capsDB->GetModelName() : nullptr;
    if (!model)
        return false;
    PrinterDataStore data = printerData(environment);
    std::u16string stored;
    // If nothing is stored yet, the string stays empty and differs from a real model name, so the
    // first call stores the name and reports a change.
    data.getString(u"PrinterModelName", stored, dataScope);
    if (stored == model)
        return false;
    data.setStringValue(u"PrinterModelName", model, dataScope);
    return true;
}

bool isUpgradeBidiWorked(const PrinterEnvironment& environment) {
    // Stays 0 when the value can't be read, which gives false.
    DWORD worked = 0;
    printerData(environment).getDword(u"Upgrade_Bidi_Worked", worked, dataScope);
    return worked == 1;
}

void registerPrinterUser(const PrinterEnvironment& environment) try {
    if (isRemotePrinter(environment))
        return;
    const std::u16string name = u"printer_user_list";
    const auto storage = openDriverStorage(environment);
    storage->setModeFlag();
    // The same lock path as in PrinterUserList, so the two exclude each other. It is taken before
    // the list is read and held past the save; otherwise an entry added in between would be lost.
    const PathLock lock(storage->getDataFolder() + appendJsonExtension(name));
    Json::Value* const list = storage->getDocument(u"", name);
    WideStrings printers = getJsonStringArray(*list, u".printericonname");
    const std::u16string printer = environment.printer->getPrinterName();
    // A printer that is already listed keeps the user it was listed with.
    if (std::ranges::find(printers, printer) != printers.end())
        return;
    // Both arrays have one entry for each printer.
    WideStrings users = getJsonStringArray(*list, u".username");
    // Brings users to the length of printers before both grow by one, so that the new pair shares
    // an index.
    users.resize(printers.size());
    printers.push_back(printer);
    users.push_back(getUserName(false));
    setJsonStringArray(*list, u".printericonname", printers);
    setJsonStringArray(*list, u".username", users);
    storage->saveDocument(u"", name, false);
} catch (const std::exception&) {
    // The sheet works without the record.
}
