/*
 * Offers the driver's settings through the system's common property sheet. The names come from the
 * capabilities database, each item that the device has becomes one line, and the finished sheet is
 * handed to the system's sheet function. From then on the system reports events to a static
 * callback, which finds the object through UserData. Changed selections go to the items, and
 * applying goes to the delegate.
 */
#include "entry/option_tree/option_tree_gui.h"

#include <algorithm>

#include "devmode/capabilities/item_values.h"
#include "devmode/record/settings_streams.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/read_only_storage.h"
#include "services/driver_archive.h"

namespace {

constexpr WORD callerVersion = 0x0310;
constexpr WORD optionItemVersion = 0x0400;

// A driver package without a tree description has no such sheet.
bool hasOptionTree(const PrinterEnvironment& environment) {
    const auto storage = openDriverStorage(environment);
    const Json::Value* const tree =
        storage->getReadOnly()->getDocument(u"cpsui/", u"cpsui_tree.json");
    // A tree counts only if at least one of its nodes lists items.
    return tree && std::ranges::any_of(getJsonMemberNames(*tree, u"."), [&](const auto& node) {
               return !getJsonStringArray(*tree, u".%.items", {node}).empty();
           });
}

}  // namespace

std::unique_ptr<OptionTreeGui> OptionTreeGui::create(const PrinterEnvironment& environment,
                                                     MetaDataIF* settings,
                                                     LiteDelegateIF* delegate) {
    if (!environment.module || !environment.printer || !settings)
        return nullptr;
    CapsDBIF* const capsDB = settings->getCapsDB();
    LangDBIF* const langDB = settings->getLangDB();
    if (!capsDB || !langDB)
        return nullptr;
    return std::unique_ptr<OptionTreeGui>(new OptionTreeGui(environment, capsDB, langDB, delegate));
}

// An exception ends here as a plain false, since the caller is in the middle of building the
// system's sheet. The texts and lines handed over are members because the sheet goes on using them
// after this returns.
bool OptionTreeGui::show(BOOL deviceSheet, HANDLE sheet, PFNCOMPROPSHEET sheetFunction) try {
    if (!sheetFunction || !buildItems(deviceSheet))
        return false;
    printerName_ = environment_.printer->getPrinterName();
    driverName_ = environment_.printer->getDriverName();
    sheet_.cbSize = sizeof sheet_;
    sheet_.Flags = CPSUIF_UPDATE_PERMISSION;
    sheet_.hInstCaller = environment_.module;
    sheet_.pCallerName = driverName_.data();
    sheet_.UserData = reinterpret_cast<ULONG_PTR>(this);
    sheet_.pfnCallBack = optionTreeCallback;
    sheet_.pOptItem = lines_.data();
    sheet_.pDlgPage = deviceSheet ? CPSUI_PDLGPAGE_PRINTERPROP : CPSUI_PDLGPAGE_ADVDOCPROP;
    sheet_.cOptItem = static_cast<WORD>(lines_.size());
    sheet_.cDlgPage = static_cast<WORD>(deviceSheet ? 1 : 0);
    sheet_.pOptItemName = printerName_.data();
    sheet_.CallerVersion = callerVersion;
    sheet_.OptItemVersion = optionItemVersion;
    return sheetFunction(sheet, CPSFUNC_ADD_PCOMPROPSHEETUIW, reinterpret_cast<LPARAM>(&sheet_),
                         0) != 0;
} catch (...) {
    return false;
}

bool OptionTreeGui::buildItems(bool deviceSheet) {
    WideStrings names;
    // The device sheet shows the installable options, the document sheet the features.
    if (!appendNameList(deviceSheet ? capsDB_->GetOptionNameList() : capsDB_->GetFeatureNameList(),
                        names))
        return false;
    // Names without a tree description mean no sheet at all, whereas an empty name list passes and
    // gives a sheet without lines.
    if (!names.empty() && !hasOptionTree(environment_))
        return false;
    if (!deviceSheet) {
        const auto streams = Serialize::create(environment_, capsDB_);
        // The document sheet keeps just what is saved with a document. If the streams can't be
        // created, no name can be checked and all are dropped.
        std::erase_if(names, [&](const std::u16string& name) {
            return !streams || !streams->isDocumentSetting(name);
        });
    }
    items_.clear();
    // The items keep pointers to their lines.
    lines_.assign(names.size(), {});
    for (const std::u16string& name : names)
        if (auto item = OptionItem::create(capsDB_, langDB_, name, lines_[items_.size()]))
            items_.push_back(std::move(item));
    // Shrinking a vector doesn't move its elements, so the pointers that the items hold stay
    // valid.
    lines_.resize(items_.size());
    return true;
}

// The system calls this, so no exception may leave it; a failure is answered as if nothing had
// happened.
LONG CALLBACK OptionTreeGui::optionTreeCallback(CPSUICBPARAM* event) try {
    return event && event->UserData
               ? reinterpret_cast<OptionTreeGui*>(event->UserData)->onSheetEvent(*event)
               : CPSUICB_ACTION_NONE;
} catch (...) {
    return CPSUICB_ACTION_NONE;
}

LONG OptionTreeGui::onSheetEvent(const CPSUICBPARAM& event) {
    if (event.Reason == CPSUICB_REASON_SEL_CHANGED && event.pCurItem) {
        // Each item sees the change: the owner of the line writes its value, the others compare
        // their state with the database.
        for (const auto& item : items_)
            item->onSelectionChanged(*event.pCurItem);
        // Makes the system redraw the lines that carry OPTIF_CHANGED.
        return CPSUICB_ACTION_OPTIF_CHANGED;
    }
    if (event.Reason == CPSUICB_REASON_APPLYNOW && delegate_)
        delegate_->invoke(true);
    return CPSUICB_ACTION_NONE;
}
