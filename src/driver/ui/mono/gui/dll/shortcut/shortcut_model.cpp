/*
 * Reads the stored shortcuts with the user's rights and keeps collection, selection and current
 * name in agreement with the application's settings. load determines the rights, opens the
 * storages and builds a new collection with a selection over it. After that, a notifier observes
 * the application and has followSelection publish the current name again when the settings no
 * longer match. Names for display and for checks go through shortcutText, so that typed names and
 * translated ones are compared alike. Results for the input fields are put into the temporary
 * document of the local storage.
 */
#include "shortcut/shortcut_model.h"

#include <winspool.h>

#include <algorithm>
#include <array>

#include "foundation/json/json_path.h"
#include "foundation/printer/driver_info.h"
#include "foundation/storage/local_storage.h"
#include "window/application.h"
#include "window/coordinator.h"
#include "window/messages.h"
#include "window/wordings.h"

namespace {

const std::u16string wordingSection = u"shortcut";
const std::u16string currentShortcutItem = u"shortcut_current";
constexpr std::u16string_view currentNamePath = u".shortcut_current_name";
constexpr std::u16string_view prohibitedNamesPath = u".shortcut_prohibited_names";

}  // namespace

// Has the model follow the settings.
class ShortcutModel::UpdateNotifier : public Coordinator, public CreatedAsObserver<UpdateNotifier> {
public:
    UpdateNotifier(const std::shared_ptr<Application>& application,
                   const std::shared_ptr<ShortcutModel>& model)
        : Coordinator({}, application, nullptr, nullptr), model_(model) {}
    std::u16string getClassName() const override { return u"ShortcutModel::UpdateNotifier"; }

protected:
    void onInitialize() override {}
    void onUpdate() override {}
    void onRefresh() override {
        // The application may still send a refresh while the model is going away, in which case
        // there is nothing to follow.
        if (const std::shared_ptr<ShortcutModel> model = model_.lock())
            model->followSelection();
    }

private:
    std::weak_ptr<ShortcutModel> model_;
};

// The notifier needs a shared pointer to the model, so it can't be made in the constructor. The
// result of load isn't passed on: a driver without shortcuts gets a model, too, but one with
// neither collection nor selection.
std::shared_ptr<ShortcutModel> ShortcutModel::create(
    const std::shared_ptr<Application>& application,
    const std::shared_ptr<LocalStorage>& localStorage, MetaDataIF* settings,
    const std::shared_ptr<DriverInfo>& driverInfo, const std::u16string& sheetKind) {
    if (!application || !localStorage || !driverInfo)
        return nullptr;
    auto model =
        std::make_shared<ShortcutModel>(application, localStorage, settings, driverInfo, sheetKind);
    model->notifier_ = UpdateNotifier::create(application, model);
    model->load();
    return model;
}

ShortcutModel::ShortcutModel(std::shared_ptr<Application> application,
                             std::shared_ptr<LocalStorage> localStorage, MetaDataIF* settings,
                             std::shared_ptr<DriverInfo> driverInfo, std::u16string sheetKind)
    : settings_(settings),
      application_(std::move(application)),
      localStorage_(std::move(localStorage)),
      driverInfo_(std::move(driverInfo)),
      sheetKind_(std::move(sheetKind)) {}

ShortcutModel::~ShortcutModel() = default;

// Exactly "on" counts; any other text means off.
bool ShortcutModel::isOn(const std::u16string& item) const {
    return application_->getValue(item).text() == u"on";
}

// New objects are built in local variables first, so an exception on the way leaves the previous
// collection and selection in use. Exceptions become false, except for a lack of memory, which
// goes on to the caller.
bool ShortcutModel::load() try {
    const NullableText prohibited = application_->getValue(u"shortcut_prohibitusersregistering");
    const std::u16string repository = application_->getValue(u"usersetting_repository").text();
    sharedWritable_ = makePrinterDataWritable();
    PRINTER_DEFAULTSW fullAccess{nullptr, nullptr, PRINTER_ALL_ACCESS};
    std::u16string printerName = driverInfo_->getPrinterName();
    HANDLE printer = nullptr;
    // Opening the printer with full access is merely a test of the user's rights. The handle isn't
    // used and is closed at once.
    const bool isRestricted = !OpenPrinterW(printerName.data(), &printer, &fullAccess);
    if (!isRestricted)
        ClosePrinter(printer);
    // Registering is allowed when the item is missing or "off". Any other value prohibits it.
    const auto auth = std::make_shared<ShortcutAuth>(
        isRestricted, prohibited.isNull() || prohibited.text() == u"off");

    ShortcutStorages storages = openShortcutStorages(auth, localStorage_, driverInfo_, repository);
    // Without an index in the factory storage the driver has no shortcuts. This is checked before
    // the members for collection and selection are touched.
    if (!storages.factory->exists(shortcutIndex))
        return false;
    // Both flags stay on once they were on, even if a later load finds the item changed.
    exportAllSettings_ = exportAllSettings_ || isOn(u"exportallsettingofshortcut");
    unregisteredPresetHidden_ = unregisteredPresetHidden_ || isOn(u"unregisteredpreset_hidden");
    // The storages are moved into the context, so the local variable can't be used after this.
    const auto context = std::make_shared<ShortcutContext>(auth, application_, std::move(storages),
                                                           sheetKind_, exportAllSettings_);
    const auto collection = std::make_shared<ShortcutCollection>(context);
    selection_ =
        std::make_shared<ShortcutSelection>(currentShortcutId(), collection, context->state());
    // Set together with the selection, which works on this same collection. Other methods test
    // selection_ alone before they use collection_, so one must not be set without the other.
    collection_ = collection;
    selectCurrent(selection_->current());
    publishProhibitedNames();
    return true;
} catch (const std::bad_alloc&) {
    throw;
} catch (...) {
    return false;
}

// Notes in the printer's data that it can be written, with rights that the sheet's own handle may
// lack.
bool ShortcutModel::makePrinterDataWritable() {
    if (driverInfo_->isRegistryWritable())
        return true;
    const std::u16string name = driverInfo_->getPrinterName();
    const std::unique_ptr<PrinterHandle> printer =
        name.empty() ? nullptr : PrinterHandle::create(name.c_str(), 1, 0);
    // Without a name or a printer nothing is written and the answer is false. Otherwise the
    // successful write itself shows that the data can be written.
    return printer &&
           PrinterDataStore(printer.get(), nullptr).setDword(u"Registry_Writable", 1, u"ui_scope");
}

// Other sheets keep what they have read, so their collection isn't replaced here.
void ShortcutModel::reloadIfDeviceProperties() {
    if (sheetKind_ == u"deviceproperties")
        load();
}

std::u16string ShortcutModel::currentShortcutId() const {
    const NullableText id = application_->getValue(currentShortcutItem);
    // Settings that name no shortcut count as the untitled one.
    return id.isNull() ? untitledShortcutId : id.text();
}

void ShortcutModel::setCurrentShortcutId(const std::u16string& id) {
    // Every change costs the whole sheet its items.
    if (id != currentShortcutId())
        application_->setValue(currentShortcutItem, id, false);
}

// Publishes the name and nothing else; the id in the settings is changed by setCurrentShortcutId.
void ShortcutModel::selectCurrent(const std::u16string& id) {
    if (!selection_)
        return;
    std::u16string name = shortcutText(selection_->find(id).get(), u"name");
    // The untitled shortcut goes by another name when it is hidden from the list. If that wording
    // is missing, its usual name stays.
    if (id == untitledShortcutId && unregisteredPresetHidden_) {
        const std::u16string hiddenName =
            getElementWording(settings_, wordingSection, u"usersetting_name");
        if (!hiddenName.empty())
            name = hiddenName;
    }
    setJsonString(localStorage_->tempDocument(), currentNamePath, name);
}

// The name is published again only when the check reports a change, so other refreshes cost
// little.
void ShortcutModel::followSelection() {
    if (selection_ && selection_->checkModified())
        selectCurrent(selection_->current());
}

// A text that is stored wins. Otherwise the property with "_id" added names a wording: for "name"
// without a text, "name_id" is read and looked up in the shortcut section. If there is no such
// wording, its key is returned, so that something can be seen.
std::u16string ShortcutModel::shortcutText(const Shortcut* shortcut,
                                           const std::u16string& key) const {
    if (!shortcut)
        return {};
    const std::u16string text = shortcut->property(key);
    const std::u16string wordingKey = text.empty() ? shortcut->property(key + u"_id") : u"";
    if (wordingKey.empty())
        return text;
    const std::u16string wording = getElementWording(settings_, wordingSection, wordingKey);
    return wording.empty() ? wordingKey : wording;
}

std::u16string ShortcutModel::typeLabel(const Shortcut* shortcut) const {
    // Indexed with the numeric value of ShortcutKind, so the order has to match that enumeration.
    // A kind added there needs a key at the same place here.
    constexpr std::array keys = {u"shortcut_type_factory", u"shortcut_type_shared",
                                 u"shortcut_type_personal", u"shortcut_type_default",
                                 u"shortcut_type_untitled"};
    if (!shortcut)
        return {};
    const std::u16string key = keys[static_cast<std::size_t>(shortcut->type())];
    const std::u16string label = getWording(settings_, key);
    return label.empty() ? key : label;
}

std::u16string ShortcutModel::typeWordingKey(const Shortcut* shortcut) const {
    if (shortcut && shortcut->type() == ShortcutKind::Shared)
        return u"shortcuttype_shared";
    return shortcut && shortcut->type() == ShortcutKind::Personal ? u"shortcuttype_personal" : u"";
}

// The order is that of the list's columns; adding a row and updating its texts both rely on it.
WideStrings ShortcutModel::nameAndComment(const Shortcut* shortcut) const {
    return {shortcutText(shortcut, u"name"), shortcutText(shortcut, u"comment"),
            typeLabel(shortcut)};
}

// The names of the default shortcut and of the untitled one, the latter as it is shown at present.
// An untitled name that is empty is left out, as it would reserve the empty name.
WideStrings ShortcutModel::reservedNames() const {
    if (!selection_)
        return {};
    WideStrings names = {shortcutText(selection_->find(defaultShortcutId).get(), u"name")};
    const std::u16string untitledName =
        unregisteredPresetHidden_
            ? getElementWording(settings_, wordingSection, u"usersetting_name")
            : shortcutText(selection_->find(untitledShortcutId).get(), u"name");
    if (!untitledName.empty())
        names.push_back(untitledName);
    return names;
}

bool ShortcutModel::isNameInUse(const std::u16string& name, ShortcutKind kind, bool strict) const {
    if (!selection_)
        return false;
    // Comes before the exception for overwriting, so a reserved name is refused in either mode.
    const WideStrings reserved = reservedNames();
    if (std::ranges::find(reserved, name) != reserved.end())
        return true;
    // With overwriting on, a personal shortcut may take the name of another one, which it then
    // replaces. Importing and other strict callers don't get this exception.
    if (!strict && kind == ShortcutKind::Personal && isOn(u"shortcut_overwrite"))
        return false;
    return std::ranges::any_of(collection_->ids(), [&](const std::u16string& id) {
        const std::shared_ptr<Shortcut> shortcut = collection_->find(id);
        // Names clash within one kind. A shared "Draft" doesn't keep a personal shortcut from
        // being called "Draft", but another personal one does.
        return shortcut && shortcut->type() == kind &&
               shortcutText(shortcut.get(), u"name") == name;
    });
}

// Adds the names of personal shortcuts to the reserved ones. Has to run again after each change of
// the stored shortcuts, as the list is a copy; load and markUpdated see to that.
void ShortcutModel::publishProhibitedNames() {
    if (!selection_)
        return;
    WideStrings names = reservedNames();
    for (const std::u16string& id : collection_->ids()) {
        const std::shared_ptr<Shortcut> shortcut = collection_->find(id);
        if (shortcut && shortcut->type() == ShortcutKind::Personal)
            names.push_back(shortcutText(shortcut.get(), u"name"));
    }
    setJsonStringArray(localStorage_->tempDocument(), prohibitedNamesPath, names);
}

void ShortcutModel::markUpdated() {
    // Stays set until takeUpdatedFlag reads it, which also clears it, so one caller learns of the
    // change.
    updated_ = true;
    publishProhibitedNames();
}

void ShortcutModel::warnNotStored(HWND owner) const {
    const std::u16string key = u"warning_shortcut_notstored";
    const std::u16string text = getWording(settings_, key);
    // The key stands in for a missing text, so the user is warned in any case.
    showWarning(owner, settings_, text.empty() ? key : text);
}
