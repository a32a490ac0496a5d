/*
 * Runs one session of settings, from reading them to saving them. With pages, open() reads the
 * settings, notes options and model and shows the pages; these report to invoke(), which saves and
 * may renew the printer's default DEVMODE, and finish() saves once more unless the user cancelled.
 * Without pages, processWithoutUi() gives the default DEVMODE or converts one, and remembers
 * results for later calls. Both ways share settings_ and validation_, made on first use by
 * makeSettings(); the streams switched on or off before a save decide what it covers.
 */
#include "entry/sheets/property_sheets.h"

#include <winuser.h>

#include <algorithm>
#include <cstring>
#include <utility>

#include "devmode/databases/device_db.h"
#include "entry/capabilities/device_capability_cache.h"
#include "entry/component_factory.h"
#include "entry/sheets/sheet_printer_records.h"
#include "entry/sheets/suppress_job_separate.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/lang_db_if.h"
#include "foundation/printer/driver_info.h"
#include "foundation/text/strings.h"

namespace {

// Applications convert the same few DEVMODEs again and again.
constexpr std::size_t rememberedDevmodes = 10;

constexpr LONG failure = -1;

bool isSame(const DrvDevmode_S& one, const DrvDevmode_S& other) {
    // Compares the whole record, private part and padding included. DEVMODEs that mean the same
    // may thus count as different, which costs the cache only another conversion.
    return std::memcmp(&one, &other, sizeof one) == 0;
}

DrvDevmode_S* asOutput(DEVMODEW* devmode) {
    return reinterpret_cast<DrvDevmode_S*>(devmode);
}

// The printer's settings in a session of their own.
struct PrinterSession {
    explicit PrinterSession(const DriverCall& call)
        : settings(ComponentFactory(call).createMetaData()),
          validation(ComponentFactory(call).createValidation(settings.get(), &handlerLogger())) {}

    // Declared before `validation`, which is built on it: members are made in this order and end
    // in the reverse one.
    std::unique_ptr<MetaDataIF> settings;
    std::unique_ptr<ValidationIF> validation;
};

}  // namespace

// state_ is read through call_, so call_ has to stay declared before it in the class.
PropertySheets::PropertySheets(std::unique_ptr<DriverCall> call, Kind kind)
    : call_(std::move(call)), kind_(kind), state_(PrinterState::read(*call_)) {}

PropertySheets::~PropertySheets() = default;

void PropertySheets::makeSettings() {
    ComponentFactory factory(*call_);
    // Later calls find both objects and do nothing. The settings come first, because the
    // validation is built on them.
    if (!settings_)
        settings_ = factory.createMetaData();
    if (!validation_) {
        validation_ = factory.createValidation(settings_.get(), &handlerLogger());
        validation_->usePluginStream();
    }
}

bool PropertySheets::open(const PROPSHEETUI_INFO& sheet, const DEVMODEW* input,
                          DEVMODEW* output) try {
    // The hooks are copied now, as UserData holds the session's own pointer once open() has
    // succeeded.
    if (sheet.UserData)
        presetHooks_ = *reinterpret_cast<const PresetHooks*>(sheet.UserData);
    if (!readSettings(input, output))
        return false;
    // Options and model are noted before the pages can change them; save() and
    // applyOptionsToPrinterDefault() compare with these values later.
    options_ = readOptions();
    model_ = getModelName();
    isModelNew_ = isOtherModel(call_->environment(), settings_.get());
    if (!showGui(sheet))
        return false;
    isChangeable_ = kind_ == Kind::Document || isPrinterChangeable();
    sheet_ = sheet.hComPropSheet;
    sheetFunction_ = sheet.pfnComPropSheet;
    return true;
} catch (...) {
    return false;
}

bool PropertySheets::readSettings(const DEVMODEW* input, DEVMODEW* output) {
    makeSettings();
    validation_->useRegistoryStream();
    validation_->useJobcodeStream();
    // Declared outside the condition, since `input` may point into it until deserialize() is done.
    DrvDevmode_S printerDefault{};
    if (kind_ == Kind::Document && !input) {
        DeviceDBIF* const deviceDB = settings_->getDeviceDB();
        if (deviceDB && deviceDB->getPrinterDevmode(&printerDefault))
            input = &printerDefault.dmPublic;
    }
    const bool read = validation_->deserialize(input, asOutput(output));
    // Changes items of the settings just read, so it has to follow deserialize().
    initializeSuppressJobSeparate(call_->environment(), settings_.get());
    validation_->beginChanges();
    return read;
}

bool PropertySheets::showGui(const PROPSHEETUI_INFO& sheet) {
    gui_ = ComponentFactory(*call_).createGui(settings_.get(), this);
    const bool shown =
        gui_->show(kind_ == Kind::Device, sheet.hComPropSheet, sheet.pfnComPropSheet);
    // Done whether or not the pages came up; `shown` alone decides the answer.
    registerPrinterUser(call_->environment());
    return shown;
}

LONG_PTR PropertySheets::finish() {
    // Also runs after an apply that already saved. The answer covers the whole session: one
    // successful apply followed by a cancel still gives CPSUI_OK, because saved_ stays true.
    if (!cancelled_)
        save();
    return saved_ ? CPSUI_OK : CPSUI_CANCEL;
}

bool PropertySheets::isPrinterChangeable() {
    const PrinterEnvironment environment = call_->environment();
    return DriverInfo::create(environment.lock, environment.module, environment.printer)
        ->isRegistryWritable();
}

bool PropertySheets::save() try {
    const PrinterEnvironment environment = call_->environment();
    // Each kind sets its streams anew, because reading the settings had switched all of them on.
    // Printer properties write the registry stream without job codes and plugins; document
    // settings do the reverse.
    if (kind_ == Kind::Device) {
        validation_->useRegistoryStream();
        validation_->skipJobcodeStream();
        validation_->skipPluginStream();
        storeUiPopupFlags(environment, settings_.get());
        const std::u16string model = getModelName();
        // The flag only gathers here and is cleared in invoke(). If the model goes from A to B and
        // writing fails, model_ is already B at the next apply, yet the flag still asks for B's
        // default to be written.
        isModelNew_ = isModelNew_ || model != model_;
        model_ = model;
    } else {
        validation_->skipRegistoryStream();
        validation_->useJobcodeStream();
        validation_->usePluginStream();
        saveSuppressJobSeparate(environment, settings_.get());
    }
    const bool written = validation_->serialize();
    // One successful save counts for the rest of the session, so a later failure doesn't take it
    // back.
    saved_ = saved_ || written;
    return written;
} catch (...) {
    return false;
}

void PropertySheets::invoke(bool applied) try {
    if (!applied) {
        cancelled_ = true;
        return;
    }
    const PrinterEnvironment environment = call_->environment();
    const bool written = save();
    // Follows a failed save, too; only the steps on the printer's default below depend on
    // `written`.
    refreshAfterApply();
    // An apply that failed leaves the new model's default to the next one.
    if (written && std::exchange(isModelNew_, false)) {
        // A new model gets its whole default written, so the options are just noted as the base
        // for the next apply's comparison.
        writeNewModelsDefault();
        options_ = readOptions();
    } else if (written && kind_ == Kind::Device) {
        applyOptionsToPrinterDefault();
    }
    // A user who may only look at the printer's properties can't save them anyway, and gets no
    // message.
    if (!written && isChangeable_)
        tellNotSaved();
    // Both members are null until open() has succeeded. The sheet learns the result at each apply,
    // not just at its end.
    if (sheetFunction_ && sheet_)
        sheetFunction_(sheet_, CPSFUNC_SET_RESULT, 0, saved_ ? CPSUI_OK : CPSUI_CANCEL);
    if (kind_ == Kind::Device) {
        // Asks the spooler to bring the printer's published directory entry up to date, which is
        // done even when nothing was written.
        PRINTER_INFO_7W publication{nullptr, DSPRINT_UPDATE};
        WinSpool::create(environment.printer, environment.lock)->setPrinter(7, &publication, 0);
    }
} catch (...) {
    // The pages know no way to hear of it; the sheet's result tells whether anything was saved.
}

void PropertySheets::tellNotSaved() {
    LangDBIF* const wordings = settings_->getLangDB();
    // Missing wordings, a missing key and an empty text all lead to the English fallback, so the
    // box never comes up blank.
    const auto getText = [wordings](const WCHAR* key, const WCHAR* fallback) {
        const WCHAR* const text = wordings ? wordings->getWording(key, 0) : nullptr;
        return text && *text ? text : fallback;
    };
    const std::u16string message =
        getText(u"warning_settings_notsaved", u"The settings could not be saved.");
    MessageBoxW(nullptr, message.c_str(), getText(u"dialog_warning", u"Warning"),
                MB_OK | MB_ICONWARNING | MB_TOPMOST);
}

void PropertySheets::refreshAfterApply() {
    // The cached capabilities go before the host is told, so that a host asking for them from its
    // hook doesn't get the old ones.
    clearDeviceCapabilities(call_->environment(), call_->printer().getGivenName());
    if (presetHooks_ && presetHooks_->afterApply)
        presetHooks_->afterApply(presetHooks_->context);
}

std::u16string PropertySheets::getModelName() const {
    CapsDBIF* const capsDB = settings_->getCapsDB();
    return textOrEmpty(capsDB ? capsDB->GetModelName() : nullptr);
}

PropertySheets::Options PropertySheets::readOptions() const {
    Options options;
    CapsDBIF* const capsDB = settings_->getCapsDB();
    // Without a CapsDB the map stays empty, and two empty maps compare as unchanged.
    for (auto name = capsDB ? capsDB->GetOptionNameList() : nullptr; name; name = name->next)
        options[name->name] = getItemCurrentValueString(capsDB, name->name);
    return options;
}

DriverCall PropertySheets::callForEverybody() const {
    // Uses the session's open printer handle and keeps its call flags, adding only the one for
    // everybody.
    return {usePrinterHandle(call_->printer().getHandle()),
            call_->context().callFlags() | everybodyCall};
}

// The sheet's settings, but for those with which the model only begins for the present user.
void PropertySheets::writeNewModelsDefault() {
    // Works on three sessions: a fresh one shows what this user begins with, the sheet's own shows
    // what was chosen, and the difference is laid over the defaults of everybody.
    const auto readValues = [&](MetaDataIF& settings) {
        const auto streams = Serialize::create(call_->environment(), settings.getCapsDB());
        return streams ? readStream(streams->buildDevmodeStream(true)) : ItemValues();
    };
    const PrinterSession own(*call_);
    own.validation->useRegistoryStream();
    own.validation->useJobcodeStream();
    own.validation->deserialize(nullptr, nullptr);
    const ItemValues begun = readValues(*own.settings);
    // With duplex=off and colorbw=color at the beginning, and duplex=on and colorbw=color on the
    // sheet, only duplex=on is left after the filter below.
    ItemValues chosen = readValues(*settings_);
    // Texts of documents aren't on the sheet: an empty one is only where another model began.
    std::erase_if(chosen, [&](const auto& value) {
        return value.second.empty() || holdsValue(begun, value);
    });

    const DriverCall call = callForEverybody();
    const PrinterSession everybodys(call);
    DrvDevmode_S printerDefault{};
    everybodys.validation->writeForEverybody();
    everybodys.validation->useRegistoryStream();
    everybodys.validation->deserialize(nullptr, &printerDefault);
    // The registry stream was needed for reading everybody's values, but is left out when
    // serialize() writes.
    everybodys.validation->skipRegistoryStream();
    Deserialize(everybodys.settings->getCapsDB()).applyStream(makeStream(chosen));
    if (everybodys.validation->serialize())
        writePrinterDefault(printerDefault);
}

// A new option may choose settings of documents. The sheet has no document, so this is made up for
// in the printer's default.
void PropertySheets::applyOptionsToPrinterDefault() {
    // options_ takes the new state at once, while `before` keeps the old one to find out which
    // options changed.
    const Options before = std::exchange(options_, readOptions());
    if (options_ == before)
        return;
    const DriverCall call = callForEverybody();
    const auto [settings, validation] = PrinterSession(call);
    DrvDevmode_S stored{};
    DeviceDBIF* const deviceDB = settings->getDeviceDB();
    // Starts from the printer's stored default, or from the reset values when there is none to
    // read. With neither, the default is left alone.
    if (!(deviceDB && deviceDB->getPrinterDevmode(&stored)) && !validation->resetToDefault(&stored))
        return;
    DrvDevmode_S printerDefault{};
    validation->usePluginStream();
    validation->writeForEverybody();
    if (!validation->convert(&stored.dmPublic, &printerDefault))
        return;
    // Taken after the conversion, so that the comparison below sees only what the options changed,
    // and an option without effect on documents writes nothing.
    const DrvDevmode_S unchanged = printerDefault;
    // Sets just new or changed options. If a finisher goes from off to on while a tray stays on,
    // only the finisher is set. Options that have vanished aren't in the list and are passed over.
    for (const auto& [name, value] : options_) {
        const auto known = before.find(name);
        if (known == before.end() || known->second != value)
            settings->getCapsDB()->SetItemCurrentValue(name.c_str(), value.c_str(), 0);
    }
    if (validation->serialize() && !isSame(printerDefault, unchanged))
        writePrinterDefault(printerDefault);
}

void PropertySheets::writePrinterDefault(DrvDevmode_S printerDefault) {
    if (presetHooks_) {
        // A host with hooks keeps the spooler out even if it gave no applyDevmode. The record came
        // by value, so changes to it don't reach the caller's.
        if (presetHooks_->applyDevmode)
            presetHooks_->applyDevmode(presetHooks_->context, &printerDefault.dmPublic);
        return;
    }
    // Has to come before signDevmode(), so that the record is signed as it is handed over.
    printerDefault.dmPublic.dmFields |= DM_DUPLEX;
    signDevmode(printerDefault);
    const PrinterEnvironment environment = call_->environment();
    // Level 8 sets the printer's default for all users, not just the present one.
    PRINTER_INFO_8W information{&printerDefault.dmPublic};
    WinSpool::create(environment.printer, environment.lock)->setPrinter(8, &information, 0);
}

bool PropertySheets::attachPrinter(HANDLE printer) {
    if (!printer || state_.printerName.empty())
        return false;
    // The handle goes in first, so that the state is read through it. After a false answer it may
    // stay attached, and the caller replaces the session.
    call_->printer().attachHandle(printer);
    return call_->printer().getHandle() == printer && state_ == PrinterState::read(*call_);
}

LONG PropertySheets::processWithoutUi(const DOCUMENTPROPERTYHEADER& header) try {
    bool done = true;
    // Other bits of fMode don't matter here. DM_IN_BUFFER alone succeeds without any work, as
    // there is no buffer to write to.
    switch (header.fMode & (DM_IN_BUFFER | DM_OUT_BUFFER)) {
        case 0:
            return drvDevmodeSize;
        case DM_IN_BUFFER:
            break;
        case DM_OUT_BUFFER:
            done = getDefaultDevmode(header.pdmOut);
            break;
        default:
            done = mergeForJobSeparation(header.pdmIn, header.pdmOut);
    }
    return done ? IDOK : failure;
} catch (...) {
    return failure;
}

bool PropertySheets::getDefaultDevmode(DEVMODEW* output) {
    if (!output)
        return false;
    // Kept for the whole session, which is possible because attachPrinter() refuses a printer
    // whose state has changed.
    if (!default_) {
        makeSettings();
        DeviceDBIF* const deviceDB = settings_->getDeviceDB();
        if (!deviceDB)
            return false;
        DrvDevmode_S devmode{};
        if (!deviceDB->getPrinterDevmode(&devmode) && !validation_->resetToDefault(&devmode))
            return false;
        if (!mergeDevmode(&devmode.dmPublic, &devmode.dmPublic))
            return false;
        // Stored only after every step worked, so a failed attempt is made again at the next call.
        default_ = devmode;
    }
    *asOutput(output) = *default_;
    return true;
}

bool PropertySheets::mergeDevmode(const DEVMODEW* input, DEVMODEW* output) {
    if (!input || !output)
        return false;
    // A copy, as the input may lie in the output's buffer.
    std::optional<DrvDevmode_S> own;
    // Only a DEVMODE that asDrvDevmode() accepts is looked up and remembered; others are converted
    // each time.
    if (const DrvDevmode_S* const devmode = asDrvDevmode(input)) {
        own = *devmode;
        const auto known = std::ranges::find_if(
            converted_, [&](const ConvertedDevmode& one) { return isSame(one.input, *own); });
        if (known != converted_.end()) {
            *asOutput(output) = known->output;
            return true;
        }
    }
    makeSettings();
    if (!validation_->convert(input, asOutput(output)))
        return false;
    // Uses the copy, since `output` may have overwritten the input by now. Nothing is pushed out:
    // the first ten stay, and later ones are converted at each call.
    if (own && converted_.size() < rememberedDevmodes)
        converted_.push_back({*own, *asOutput(output)});
    return true;
}

bool PropertySheets::mergeForJobSeparation(const DEVMODEW* input, DEVMODEW* output) {
    const auto storage = createUserRegistoryStorage(call_->environment());
    if (!isSuppressJobSeparateApplication(storage.get()))
        return mergeDevmode(input, output);
    if (!input || !output)
        return false;
    // Bypasses converted_, as the result depends on the user's kept settings and not on the input
    // alone.
    makeSettings();
    validation_->useRegistoryStream();
    // A failed reading doesn't stop the steps below; it only makes the final answer false.
    const bool read = validation_->deserialize(input, asOutput(output));
    applySuppressJobSeparateSettings(storage.get(), settings_.get());
    validation_->skipRegistoryStream();
    return validation_->serialize() && read;
}
