/*
 * Keeps duplex and colour settings for one application that splits its output into several jobs,
 * as JSON text in the user's registry storage beside an on/off switch. Opening a sheet brings the
 * switch into the settings and, if it is on in that application, the kept items too; saving stores
 * them again. For a conversion without pages, the caller asks isSuppressJobSeparateApplication()
 * first and then applies the kept items.
 */
#include "entry/sheets/suppress_job_separate.h"

#include "foundation/capabilities/feature_values.h"
#include "foundation/json/json_path.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/text/strings.h"
#include "services/system_queries.h"

namespace {

constexpr const WCHAR* item = u"suppressjobseparate";
const std::u16string storageKey = item;
const std::u16string switchName = u"suppressjobseparate_value";
const std::u16string settingsName = u"suppressjobseparate_settings";
constexpr std::u16string_view splittingApplication = u"excel.exe";
constexpr const WCHAR* keptItems[] = {u"duplex", u"colorbw"};

bool isSplittingApplication() {
    // The constant is in lower case, so the client's name must be brought to it before comparing.
    return toLowerString(getClientApplicationName()) == splittingApplication;
}

// The capabilities of a model that has the item; else null.
CapsDBIF* findCapsDB(MetaDataIF* settings) {
    // Missing settings, a missing CapsDB and a model without the item all end in null, so callers
    // need a single test.
    CapsDBIF* const capsDB = settings ? settings->getCapsDB() : nullptr;
    return getItemCurrentValueString(capsDB, u"enable_suppressjobseparate") == u"on" ? capsDB
                                                                                     : nullptr;
}

void keepSettings(UserRegistoryStorage& storage, CapsDBIF* capsDB) {
    Json::Value document;
    for (const WCHAR* const name : keptItems) {
        // An item the model lacks is left out. The name takes the place of `%`, which gives the
        // path .settings.duplex for the first one.
        if (const auto value = findItemCurrentValue(capsDB, name))
            setJsonString(document, u".settings.%", *value, {name});
    }
    const std::string text = writeJsonText(document, false);
    storage.setValue(storageKey, settingsName, Bytes(text.begin(), text.end()));
}

}  // namespace

std::unique_ptr<UserRegistoryStorage> createUserRegistoryStorage(
    const PrinterEnvironment& environment) {
    return UserRegistoryStorage::create(
        environment.printer->getDriverName(), environment.printer->getPrinterName(),
        getPrinterDirectoryName(environment.printer, environment.lock));
}

bool isSuppressJobSeparateApplication(UserRegistoryStorage* storage) {
    DWORD on = 0;
    // A switch that can't be read counts as off. The application's name is asked for last, and
    // only when the switch is on.
    return storage && storage->getDwordValue(storageKey, switchName, on) && on == 1 &&
           isSplittingApplication();
}

void applySuppressJobSeparateSettings(UserRegistoryStorage* storage, MetaDataIF* settings) {
    CapsDBIF* const capsDB = settings ? settings->getCapsDB() : nullptr;
    Bytes text;
    if (!storage || !capsDB || !storage->getValue(storageKey, settingsName, text, storageKey, u""))
        return;
    Json::Value document;
    std::u16string messages;
    std::map<std::u16string, std::u16string> values;
    // The names come from the stored text, not from keptItems. Text that can't be parsed leaves
    // `values` empty, so no item is named in the list set below.
    if (parseJsonText(textUpToZero(text), document, messages)) {
        for (const std::u16string& name : getJsonMemberNames(document, u".settings"))
            values[name] = getJsonString(document, u".settings.%", {name});
    }
    capsDB->SetMultiItemCurrentValue(makeQuotedPairList(values).c_str());
}

void initializeSuppressJobSeparate(const PrinterEnvironment& environment, MetaDataIF* settings) {
    CapsDBIF* const capsDB = findCapsDB(settings);
    if (!capsDB)
        return;
    const auto storage = createUserRegistoryStorage(environment);
    DWORD on = 0;
    // Without a stored switch the item keeps the value it has. Only 1 means on; a stored 2 would
    // give off.
    if (storage && storage->getDwordValue(storageKey, switchName, on))
        capsDB->SetItemCurrentValue(item, on == 1 ? u"on" : u"off", 1);
    // Asks the settings rather than `on`, so a value that was on without a stored switch counts as
    // well.
    if (getItemCurrentValueString(capsDB, item) == u"on" && isSplittingApplication())
        applySuppressJobSeparateSettings(storage.get(), settings);
}

void saveSuppressJobSeparate(const PrinterEnvironment& environment, MetaDataIF* settings) {
    CapsDBIF* const capsDB = findCapsDB(settings);
    const auto value = findItemCurrentValue(capsDB, item);
    const auto storage = value ? createUserRegistoryStorage(environment) : nullptr;
    if (!storage)
        return;
    const bool on = *value == u"on";
    // Another application stores just the switch and leaves the kept items as they were.
    if (on && isSplittingApplication())
        keepSettings(*storage, capsDB);
    // The bool is stored as 1 or 0, which fits the test for 1 when it is read back.
    storage->setDwordValue(storageKey, switchName, on);
}
