#include "capabilities.h"

#include <securitybaseapi.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "driver.h"
#include "foundation/text/text_conversion.h"
#include "language.h"

namespace {

DWORD storeValue(void* context, const WCHAR* name, const void* data, DWORD size) {
    const auto* bytes = static_cast<const BYTE*>(data);
    (*static_cast<StoredValues*>(context))[name].assign(bytes, bytes + size);
    return 1;
}

DWORD readValue(void* context, const WCHAR* name, void* buffer, DWORD size, DWORD* needed) {
    const auto& values = *static_cast<const StoredValues*>(context);
    const auto found = values.find(name);
    *needed = found == values.end() ? 0 : static_cast<DWORD>(found->second.size());
    if (*needed == 0 || size < *needed)
        return 0;
    std::memcpy(buffer, found->second.data(), *needed);
    return 1;
}

WCHAR* copyText(const std::u16string& text) {
    auto* copy = new WCHAR[text.size() + 1]();
    text.copy(copy, text.size());
    return copy;
}

WCHAR* driverNameText(void*) {
    return copyText(driverName);
}

WCHAR* printerNameText(void* printerName) {
    return copyText(*static_cast<const std::u16string*>(printerName));
}

void freeText(WCHAR* text) {
    delete[] text;
}

BOOL yes(void*) {
    return TRUE;
}

const WCHAR* askComponent(void*, const WCHAR* item, const WCHAR* option, const WCHAR*) {
    return wording(item, option);
}

CDB_PrinterInfoAccess_S makePrinterInfo(const std::u16string& printerName) {
    CDB_PrinterInfoAccess_S printer{};
    printer.context = const_cast<std::u16string*>(&printerName);
    printer.printerText1 = driverNameText;
    printer.printerText2 = printerNameText;
    printer.isEmfSpoolAllowed = yes;
    printer.isQueued = yes;
    printer.freeText = freeText;
    printer.askComponent = askComponent;
    return printer;
}

std::u16string userName() {
    WCHAR name[257] = {};
    DWORD size = static_cast<DWORD>(std::size(name));
    return GetUserNameW(name, &size) ? name : u"";
}

// The models that the driver package has, for who mistook one.
std::string knownModels(const std::u16string& modulePath) {
    StoredValues storedValues;
    const Capabilities model(modulePath, usualModel, storedValues);
    const auto selection = model.item(u"modelselection");
    std::string names;
    for (auto* option =
             static_cast<const CDB_PickOneElement_S*>(selection ? selection->kindData : nullptr);
         option; option = option->next) {
        if (option->name != std::u16string_view(u"auto"))
            names += (names.empty() ? "" : ", ") + wideToUtf8(option->name);
    }
    return names;
}

}  // namespace

const std::u16string usualModel = u"MORVA M 4520MF";

Capabilities::Capabilities(const std::u16string& modulePath, const std::u16string& modelName,
                           StoredValues& storedValues, std::u16string printerName)
    : module_(modulePath), printerName_(std::move(printerName)) {
    const CDB_DataAccess_S data{&storedValues, storeValue, readValue};
    const CDB_PrinterInfoAccess_S printer = makePrinterInfo(printerName_);
    database_ = module_.get<decltype(CDB_CreateObject)>("CDB_CreateObject")(
        modelName.c_str(), &data, &printer, userName().c_str(), FALSE, 0, nullptr);
    if (!database_)
        throw std::runtime_error(
            "there is no model " + wideToUtf8(modelName) +
            (modelName == usualModel ? "" : ": it can be " + knownModels(modulePath)));
}

Capabilities::~Capabilities() {
    module_.get<decltype(CDB_ReleaseObject)>("CDB_ReleaseObject")(database_);
}

std::vector<std::u16string> Capabilities::names(const char* function) const {
    const std::unique_ptr<CDB_Name_S, ListRelease> list(
        module_.get<Names>(function)(database_),
        {module_.get<decltype(CDB_ReleaseList)>("CDB_ReleaseList")});
    std::vector<std::u16string> names;
    for (const CDB_Name_S* node = list.get(); node; node = node->next)
        names.emplace_back(node->name);
    return names;
}

std::u16string Capabilities::takeText(WCHAR* text) const {
    const std::u16string copy = text ? text : u"";
    module_.get<decltype(CDB_ReleaseStream)>("CDB_ReleaseStream")(text);
    return copy;
}

std::u16string Capabilities::modelName() const {
    return takeText(module_.get<decltype(CDB_GetModelName)>("CDB_GetModelName")(database_));
}

std::vector<std::u16string> Capabilities::featureNames() const {
    return names("CDB_GetFeatureNameList");
}

std::vector<std::u16string> Capabilities::optionNames() const {
    return names("CDB_GetOptionNameList");
}

std::vector<std::u16string> Capabilities::attributeNames() const {
    return names("CDB_GetAttributeNameList");
}

Capabilities::Item Capabilities::item(const std::u16string& name) const {
    return {module_.get<decltype(CDB_GetItem)>("CDB_GetItem")(database_, name.c_str()),
            {module_.get<decltype(CDB_ReleaseList)>("CDB_ReleaseList")}};
}

std::map<std::u16string, std::u16string> Capabilities::currentValues() const {
    auto* const currentValue =
        module_.get<decltype(CDB_GetItemCurrentValue)>("CDB_GetItemCurrentValue");
    std::map<std::u16string, std::u16string> values;
    for (const auto& list : {featureNames(), optionNames(), attributeNames()})
        for (const std::u16string& name : list)
            values.emplace(name, takeText(currentValue(database_, name.c_str())));
    return values;
}

bool Capabilities::setCurrentValue(const std::u16string& name, const std::u16string& value) {
    auto* const set = module_.get<decltype(CDB_SetItemCurrentValue)>("CDB_SetItemCurrentValue");
    return set(database_, name.c_str(), value.c_str(), 0) == 1;
}

bool Capabilities::updateFromDevice() {
    constexpr DWORD deviceDidNotAnswer = 5, notUpdated = 6;
    const DWORD result = module_.get<decltype(CDB_DoUpdateNow)>("CDB_DoUpdateNow")(database_, TRUE);
    return result != deviceDidNotAnswer && result != notUpdated;
}
