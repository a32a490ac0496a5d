/*
 * Keeps a page's selection, list, edit fields and buttons in step with the model's shortcut
 * collection. An operation takes a snapshot through edit, changes the collection in memory and
 * then shows the result, through showAll or parts of it. Input comes back through the temporary
 * JSON document: publishSelection writes the fields, and onRefresh compares them with the selected
 * shortcut to find what was typed or ticked. selectedId_ ties both directions together, so it has
 * to be right before anything is shown. store writes the changes; rollBack, the destructor and a
 * new onInitialize drop them.
 */
#include "shortcut/shortcut_manager.h"

#include <windows.h>

#include <algorithm>
#include <array>

#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/json/json_path.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/local_storage.h"
#include "foundation/text/text_conversion.h"
#include "script/di/bound_action.h"
#include "shortcut/shortcut_model.h"
#include "window/application.h"
#include "window/controls/lists/list_view_component.h"
#include "window/file_dialog.h"
#include "window/messages.h"
#include "window/wordings.h"

namespace {

// Where the page's fields stand: the edit boxes and the check box are bound to them.
constexpr std::u16string_view sharedPath = u".shortcut_shared";
// A prefix that takes one of the keys below: with "name" it makes ".shortcut_changed_name".
const std::u16string fieldPath = u".shortcut_changed_";
// These serve as property keys of a shortcut, as member names in an exported file and as endings
// of the field paths, so a change here touches the file format, too.
const WideStrings fieldKeys = {u"comment", u"name"};

// Reacts to the release of the key. A key that is held down repeats WM_KEYDOWN but not WM_KEYUP,
// so the question whether to delete comes once.
bool isDeleteKeyUp(UINT message, WPARAM wParam, LPARAM) {
    return message == WM_KEYUP && wParam == VK_DELETE;
}

// Both groups are looked at, since each has an order of its own. With a shared order of s1, s2 and
// a personal order of p1, s1 is at the start, s2 at the end, and p1 at both, so it can move
// neither up nor down.
bool isAtEdge(const ShortcutCollection& shortcuts, const std::u16string& id, bool atStart) {
    return std::ranges::any_of(
        std::array{shortcuts.sharedGroup().order(), shortcuts.personalGroup().order()},
        [&](const WideStrings& order) {
            // The check for an empty order has to come first, as front and back need an element.
            return !order.empty() && (atStart ? order.front() : order.back()) == id;
        });
}

// An exported shortcut.
bool readShortcutFile(const std::u16string& path, ShortcutSettings& settings,
                      StoredShortcut::Properties& properties) {
    Bytes bytes;
    Json::Value document;
    std::u16string messages;
    if (!readFileLocked(path, bytes) || !parseJsonText(textUpToZero(bytes), document, messages))
        return false;
    for (const std::u16string& key : fieldKeys)
        properties[key] = getJsonString(document, u".%", {key});
    // The member names are taken from the file as they are, so whatever stands under "settings" is
    // handed on to the caller.
    for (const std::u16string& name : getJsonMemberNames(document, u".settings"))
        settings[name] = getJsonString(document, u".settings.%", {name});
    // A shortcut needs a name, while a comment may be empty. On failure the two output arguments
    // may be partly filled already and should be dropped.
    return !properties[u"name"].empty();
}

}  // namespace

// The mode is turned into a mask of groups once. Lookups, the list, moves, deletion and restoring
// pass this mask on, so without shared mode they are limited to personal shortcuts.
ShortcutManager::ShortcutManager(std::u16string name, std::shared_ptr<Application> application,
                                 HWND window, MetaDataIF* settings,
                                 std::shared_ptr<ShortcutModel> model, bool sharedMode)
    : Coordinator(std::move(name), std::move(application), window, settings),
      model_(std::move(model)),
      groups_(sharedMode ? allShortcuts : personalShortcuts) {}

// A page that goes without store or rollBack leaves nothing half-done.
ShortcutManager::~ShortcutManager() {
    rollBack();
}

// The handler is made here and not in the constructor because shared_from_this works only once a
// shared pointer owns the object.
void ShortcutManager::attachList(const std::shared_ptr<ListViewComponent>& list) {
    if (list_ || !list)
        return;
    list_ = list;
    list_->setViewFlags(reportView, iconView);
    deleteHandler_ = makeBoundAction(std::static_pointer_cast<ShortcutManager>(shared_from_this()),
                                     &ShortcutManager::deleteShortcut);
    list_->addMessageHandler(isDeleteKeyUp, deleteHandler_);
}

// A null component is dropped, so whoever finds an entry in members_ can use it without a check.
void ShortcutManager::addMember(const std::u16string& name,
                                const std::shared_ptr<GuiComponent>& component) {
    if (component)
        members_.emplace(name, component);
}

// Has to be called before a change, not after it: the snapshot holds the state that rollBack goes
// back to.
ShortcutCollection* ShortcutManager::edit() const {
    ShortcutCollection* const shortcuts = model_ ? model_->getShortcutCollection().get() : nullptr;
    if (shortcuts)
        shortcuts->snapshot();
    return shortcuts;
}

// Looks the shortcut up anew each time instead of keeping a pointer, since the model replaces its
// collection when it loads again. Null also when the selected shortcut lies outside the groups of
// this page.
std::shared_ptr<StoredShortcut> ShortcutManager::selected() const {
    const std::shared_ptr<ShortcutCollection> shortcuts =
        model_ ? model_->getShortcutCollection() : nullptr;
    return shortcuts ? shortcuts->find(selectedId_, groups_) : nullptr;
}

void ShortcutManager::onInitialize() {
    // Changes left from an earlier showing of the page go first; otherwise the snapshot taken next
    // would include them.
    rollBack();
    const ShortcutCollection* const shortcuts = edit();
    if (!shortcuts)
        return;
    const WideStrings ids = shortcuts->ids(groups_);
    // The page starts with the first shortcut in the order of display, or with an empty id when
    // there is none.
    selectedId_ = ids.empty() ? std::u16string() : ids.front();
    showAll();
    if (list_) {
        // Keeps the names of the default and untitled shortcuts from being entered in the list.
        for (const std::u16string& name : model_->reservedNames())
            list_->addProhibitedValue(name);
    }
}

// For changes that may affect which shortcut is selected or what it says. selectedId_ must be set
// before, because all three steps read it. The model must be there.
void ShortcutManager::showAll() {
    publishSelection();
    fillList();
    updateButtons();
}

// Without a selected shortcut the text fields become empty, since shortcutText gives an empty text
// for null. The shared field then keeps its old value, which does no harm: applyShareChoice does
// nothing without a selection.
void ShortcutManager::publishSelection() {
    const std::shared_ptr<StoredShortcut> shortcut = selected();
    Json::Value& fields = model_->getLocalStorage()->tempDocument();
    for (const std::u16string& key : fieldKeys)
        setJsonString(fields, fieldPath + key, model_->shortcutText(shortcut.get(), key));
    if (shortcut)
        setJsonString(fields, sharedPath,
                      shortcut->type() == ShortcutKind::Shared ? u"on" : u"off");
    refreshAllScreens();
}

// Rebuilds the rows from the collection and remembers their order in shownIds_, from which
// deleteShortcut picks the neighbour to select next.
void ShortcutManager::fillList() {
    const std::shared_ptr<ShortcutCollection> shortcuts = model_->getShortcutCollection();
    if (!list_ || !shortcuts)
        return;
    list_->clearItems();
    shownIds_ = shortcuts->ids(groups_);
    for (const std::u16string& id : shownIds_) {
        const std::shared_ptr<StoredShortcut> shortcut = shortcuts->find(id);
        list_->addItem(id, model_->nameAndComment(shortcut.get()),
                       model_->typeWordingKey(shortcut.get()), false);
    }
    // Clearing took the rows away, so the selection is set again once the new ones are there.
    list_->setValue(selectedId_);
}

// A page need not have every component; a name without one is passed over.
void ShortcutManager::setMemberEnabled(const std::u16string& name, bool enabled) {
    const auto member = members_.find(name);
    if (member == members_.end())
        return;
    if (enabled)
        member->second->enable();
    else
        member->second->disable();
}

void ShortcutManager::updateButtons() {
    const std::shared_ptr<ShortcutCollection> shortcuts = model_->getShortcutCollection();
    if (!shortcuts)
        return;
    const std::shared_ptr<StoredShortcut> shortcut = selected();
    const bool isPersonal = shortcut && shortcut->type() == ShortcutKind::Personal;
    const bool isShared = shortcut && shortcut->type() == ShortcutKind::Shared;
    // What counts is that the item exists, whatever its value. It matters on the printer's sheet
    // and there lets shortcuts of any type on this page be deleted.
    const bool arrangesForAll =
        model_->getSheetKind() == u"deviceproperties" &&
        !application()->getValue(u"shortcut_prohibitdisplayorderchanging").isNull();
    // A personal shortcut can be edited at once. A shared one needs both writable printer data and
    // the right to modify in its own storage.
    const bool isEditable = isPersonal || (isShared && model_->isSharedWritable() &&
                                           shortcut->storage()->rights().modify);
    setMemberEnabled(u"delete", isPersonal || (shortcut && arrangesForAll));
    setMemberEnabled(u"name", isEditable);
    setMemberEnabled(u"comment", isEditable);
    setMemberEnabled(u"share", isPersonal || isShared);
    // Hiding isn't undone anywhere here, and needn't be: groups_ is set in the constructor and
    // stays.
    if (const auto share = members_.find(u"share");
        share != members_.end() && !(groups_ & sharedShortcuts))
        share->second->hide();
    setMemberEnabled(u"up", shortcut && !isAtEdge(*shortcuts, selectedId_, true));
    setMemberEnabled(u"down", shortcut && !isAtEdge(*shortcuts, selectedId_, false));
    // Depends on the collection and not on the selection, so importing can be possible on an empty
    // page.
    setMemberEnabled(u"import", shortcuts->canAddPersonal());
    setMemberEnabled(u"export", shortcut != nullptr);
}

// Another row was selected.
void ShortcutManager::onUpdate() {
    if (!list_ || !model_)
        return;
    // The rows stay as they are. Only the fields and buttons depend on which of them is selected.
    selectedId_ = list_->getValue();
    publishSelection();
    updateButtons();
}

// What was typed, or ticked, goes to the selected shortcut.
void ShortcutManager::onRefresh() {
    const std::shared_ptr<StoredShortcut> shortcut = selected();
    if (!shortcut)
        return;
    // The texts go first. Moving the shortcut ends in showAll, which writes the stored texts over
    // the fields, and what was typed would be lost.
    applyEditedTexts(*shortcut);
    applyShareChoice();
}

// Finds what was typed by comparing with the text as people read it, which is also what
// publishSelection wrote. A refresh right after publishing thus changes nothing, and a name that
// comes from a wording isn't stored as a typed one just because it was shown.
void ShortcutManager::applyEditedTexts(StoredShortcut& shortcut) {
    const Json::Value& fields = model_->getLocalStorage()->tempDocument();
    for (const std::u16string& key : fieldKeys) {
        const std::u16string typed = getJsonString(fields, fieldPath + key);
        if (typed == model_->shortcutText(&shortcut, key))
            continue;
        // The snapshot must be taken before the property changes, or rollBack couldn't bring the
        // old text back.
        edit();
        shortcut.setProperty(key, typed);
        if (list_)
            list_->updateItemTexts(selectedId_, model_->nameAndComment(&shortcut));
    }
}

// Moves the shortcut when the tick and its type disagree: "on" with a personal one, or anything
// else with a shared one. "on" with a shared one is no change, and other types are left alone.
void ShortcutManager::applyShareChoice() {
    const std::shared_ptr<StoredShortcut> shortcut = selected();
    const bool isShared = shortcut && shortcut->type() == ShortcutKind::Shared;
    const bool isPersonal = shortcut && shortcut->type() == ShortcutKind::Personal;
    const bool wantsShared =
        getJsonString(model_->getLocalStorage()->tempDocument(), sharedPath) == u"on";
    if (!(wantsShared ? isPersonal : isShared))
        return;
    // The result of edit can be used unchecked, as a selected shortcut was found in that same
    // collection. The move yields the id in the other group; when it is empty, the selection stays
    // and showAll sets the tick back to the actual type.
    const std::u16string newId = edit()->moveToOtherGroup(selectedId_);
    if (!newId.empty())
        selectedId_ = newId;
    showAll();
}

// For changes of order. The selected shortcut and its texts stay the same, so the fields needn't
// be published again, but the rows and the buttons for moving depend on the new order.
void ShortcutManager::changeGroups(const std::function<bool(ShortcutGroup&)>& operation) {
    ShortcutCollection* const shortcuts = edit();
    if (!shortcuts || !shortcuts->change(groups_, operation))
        return;
    fillList();
    updateButtons();
}

void ShortcutManager::up() {
    changeGroups([this](ShortcutGroup& group) { return group.moveUp(selectedId_); });
}

void ShortcutManager::down() {
    changeGroups([this](ShortcutGroup& group) { return group.moveDown(selectedId_); });
}

bool ShortcutManager::confirm(const std::u16string& wordingKey) const {
    // A wording that is missing shows as its key, so the question is still asked.
    const std::u16string question = getWording(settings(), wordingKey);
    return askUser(window(), settings(), question.empty() ? wordingKey : question);
}

void ShortcutManager::deleteShortcut() {
    if (!selected() || !confirm(u"ask_shortcut_delete"))
        return;
    // The order before the removal. The position points into this copy, which stays unchanged
    // until the neighbour has been chosen.
    const WideStrings ids = shownIds_;
    const auto position = std::ranges::find(ids, selectedId_);
    ShortcutCollection* const shortcuts = edit();
    if (position == ids.end() || !shortcuts->change(groups_, [this](ShortcutGroup& group) {
            return group.remove(selectedId_);
        }))
        return;
    if (ids.size() < 2)
        selectedId_.clear();
    else
        selectedId_ = position + 1 == ids.end() ? *(position - 1) : *(position + 1);
    showAll();
}

// Affects the groups of this page, so shared shortcuts are included in shared mode. The selection
// goes to the first one, because the old one may be gone.
void ShortcutManager::restore() {
    if (!confirm(u"ask_shortcut_factory_restore"))
        return;
    ShortcutCollection* const shortcuts = edit();
    if (!shortcuts || !shortcuts->change(groups_, &ShortcutGroup::restoreFactory))
        return;
    if (const WideStrings ids = shortcuts->ids(groups_); !ids.empty())
        selectedId_ = ids.front();
    showAll();
}

void ShortcutManager::store() {
    const std::shared_ptr<ShortcutCollection> shortcuts =
        model_ ? model_->getShortcutCollection() : nullptr;
    if (!shortcuts)
        return;
    if (!shortcuts->store()) {
        model_->warnNotStored(window());
        // What is shown from now on is what is stored.
        shortcuts->rollBack();
        // Loading replaces the model's collection when it succeeds. The local pointer still holds
        // the old one, while showAll asks the model for the new one.
        model_->load();
        showAll();
    }
    // Done after a failure, too, as the reload may have changed the shortcuts that others show.
    model_->markUpdated();
    application()->broadcast();
}

void ShortcutManager::rollBack() {
    if (model_ && model_->getShortcutCollection())
        model_->getShortcutCollection()->rollBack();
}

void ShortcutManager::exportShortcut() {
    const std::shared_ptr<StoredShortcut> shortcut = selected();
    if (!shortcut)
        return;
    const std::u16string name = model_->shortcutText(shortcut.get(), u"name");
    const std::u16string path = showFileDialog(FileDialogMode::Save, window(), fileFilter(),
                                               escapeFileName(name), u".json", {});
    if (path.empty())
        return;
    // A copy, so that merging for the file leaves the shortcut itself as it is.
    ShortcutSettings settings = shortcut->settings();
    if (model_->exportsAllSettings())
        settings.merge(model_->getShortcutSelection()->find(defaultShortcutId)->settings());
    Json::Value document;
    document["name"] = wideToUtf8(name);
    document["comment"] = wideToUtf8(model_->shortcutText(shortcut.get(), u"comment"));
    document["settings"] = Json::Value(Json::objectValue);
    // Names and values are written as strings in UTF-8, in the layout that readShortcutFile
    // expects: name and comment at the top, the rest under "settings".
    for (const auto& [setting, value] : settings)
        document["settings"][wideToUtf8(setting)] = wideToUtf8(value);
    const std::string text = writeJsonText(document, false);
    if (!writeFileLocked(path, Bytes(text.begin(), text.end())))
        model_->warnNotStored(window());
}

void ShortcutManager::importShortcut() {
    const std::u16string path =
        showFileDialog(FileDialogMode::Open, window(), fileFilter(), {}, u".json", {});
    if (path.empty())
        return;
    const auto warn = [this](const std::u16string& key) {
        showWarning(window(), this->settings(), getWording(this->settings(), key));
    };
    ShortcutSettings settings;
    StoredShortcut::Properties properties;
    if (!readShortcutFile(path, settings, properties))
        return warn(u"warning_shortcut_import_syntax");
    // Strict, so a personal shortcut of the same name is refused even where the settings allow
    // overwriting. Reserved names are refused as well.
    if (model_->isNameInUse(properties[u"name"], ShortcutKind::Personal, true))
        return warn(u"warning_shortcut_import");
    ShortcutCollection* const shortcuts = edit();
    const std::u16string id =
        shortcuts ? shortcuts->importShortcut(settings, properties) : std::u16string();
    if (id.empty())
        return;
    // The new shortcut becomes the selected one, so that its texts can be edited right away.
    selectedId_ = id;
    showAll();
}

std::u16string ShortcutManager::fileFilter() const {
    const std::u16string key = u"shortcut_file_filter";
    const std::u16string filter = getWording(settings(), key);
    return filter.empty() ? key : filter;
}
