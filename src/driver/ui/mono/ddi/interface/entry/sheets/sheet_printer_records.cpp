/*
 * Keeps records about the printer, in the printer's own data and in a list of printers with their
 * users. Saving printer properties stores the popups that are on as one number. Opening a sheet
 * compares the stored model name with the present one and lists the printer if it isn't there yet.
 */
#include "entry/sheets/sheet_printer_records.h"

#include "entry/printer_user_list.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/system/environment.h"
#include "services/spooler_queries.h"

namespace {

const std::u16string dataScope = u"common_scope";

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

}  // namespace

void storeUiPopupFlags(const PrinterEnvironment& environment, MetaDataIF* settings) {
    CapsDBIF* const capsDB = settings ? settings->getCapsDB() : nullptr;
    DWORD flags = 0;
    bool found = false;
    for (const auto& [flag, item] : popups) {
        const auto value = findItemCurrentValue(capsDB, item);
        // Tells all popups off, which stores 0, from a model without these items, which stores
        // nothing. With job type and billing code on, the flags are 0x01 | 0x04 = 0x05.
        found |= value.has_value();
        if (value == u"on")
            flags |= flag;
    }
    if (found)
        printerData(environment).setDword(u"EnableUiPopup", flags, dataScope);
}

bool isOtherModel(const PrinterEnvironment& environment, MetaDataIF* settings) {
    CapsDBIF* const capsDB = settings ? settings->getCapsDB() : nullptr;
    const WCHAR* const model = capsDB ? capsDB->GetModelName() : nullptr;
    std::u16string stored;
    printerData(environment).getString(u"PrinterModelName", stored, dataScope);
    // Settings without a model name never count as another model, while an empty stored name
    // differs from any named one.
    return model && stored != model;
}

void registerPrinterUser(const PrinterEnvironment& environment) try {
    const std::u16string printer = environment.printer->getPrinterName();
    // The quick look comes first, so the list is opened only for a local printer that seems to be
    // missing from it.
    if (isRemotePrinter(environment) || PrinterUserList::isListed(environment, printer))
        return;
    PrinterUserList list(environment);
    // Another sheet may have been faster.
    if (list.contains(printer))
        return;
    list.add(printer, getUserName(false));
    list.save();
} catch (const std::exception&) {
    // The sheet works without the record.
}
