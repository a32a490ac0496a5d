/*
 * Keeps the rows of a list view in step with the model's shortcuts and applies the one the user
 * picks. A pick arrives in onUpdate, which selects it in the model, warns of settings that
 * couldn't be set and refreshes the screens; changes made elsewhere are noticed in onRefresh. Both
 * use syncList, which compares the selection's identifiers with shownIds_, the record of the rows
 * in the list. currentId_ must be up to date before syncList runs, as it is handed on to the model
 * from there.
 */
#include "shortcut/shortcut_coordinator.h"

#include <commctrl.h>
#include <windows.h>

#include <algorithm>

#include "coordinator/values/string_config_coordinator.h"
#include "foundation/storage/local_storage.h"
#include "script/di/bound_action.h"
#include "shortcut/shortcut_icon_image.h"
#include "shortcut/shortcut_model.h"
#include "window/command_invoker.h"
#include "window/controls/lists/list_view_component.h"
#include "window/messages.h"
#include "window/screen.h"
#include "window/wordings.h"

ShortcutCoordinator::ShortcutCoordinator(std::u16string name,
                                         std::shared_ptr<Application> application, HWND window,
                                         MetaDataIF* settings, std::shared_ptr<ShortcutModel> model,
                                         std::shared_ptr<ShortcutIconImage> iconImage)
    : Coordinator(std::move(name), std::move(application), window, settings),
      model_(std::move(model)),
      iconImage_(std::move(iconImage)) {}

ShortcutCoordinator::~ShortcutCoordinator() = default;

void ShortcutCoordinator::setList(const std::shared_ptr<ListViewComponent>& list) {
    list_ = list;
}

void ShortcutCoordinator::setRegisterInvoker(const std::shared_ptr<CommandInvoker>& invoker) {
    registerInvoker_ = invoker;
}

void ShortcutCoordinator::setCurrentTitle(const std::shared_ptr<StringConfigCoordinator>& title) {
    currentTitle_ = title;
}

void ShortcutCoordinator::addMember(const std::u16string& name,
                                    const std::shared_ptr<GuiComponent>& component) {
    if (component)
        members_.emplace(name, component);
}

// Asked for anew at each use and not kept, because the model may replace the object behind it.
ShortcutSelection* ShortcutCoordinator::selection() const {
    return model_ && list_ ? model_->getShortcutSelection().get() : nullptr;
}

void ShortcutCoordinator::onInitialize() {
    if (!selection())
        return;
    // Must come first: applyViewMode already fills the list and passes this identifier on.
    currentId_ = selection()->current();
    applyViewMode();
    syncList();
    // The member holds the only lasting reference to the handler; as a local variable it would be
    // gone before the first double click.
    doubleClickHandler_ =
        makeBoundAction(std::static_pointer_cast<ShortcutCoordinator>(shared_from_this()),
                        [](ShortcutCoordinator& self) { self.onDoubleClick(); });
    list_->addNotifyHandler(static_cast<UINT>(NM_DBLCLK), doubleClickHandler_);
}

// The settings as they are can be kept by a double click on them.
void ShortcutCoordinator::onDoubleClick() {
    if (registerInvoker_ && selection() && list_->getValue() == untitledShortcutId &&
        model_->getShortcutCollection()->canAddPersonal())
        registerInvoker_->update();
}

void ShortcutCoordinator::applyViewMode() {
    LocalStorage& storage = *model_->getLocalStorage();
    const auto& [scope, document] = storage.getMainKeys();
    const bool isReport = getDocumentString(storage, scope, document, u".shortcut_view") == u"list";
    // While isReport_ is empty it equals neither true nor false, so the first call always sets up
    // the view and fills the list.
    if (isReport_ == isReport)
        return;
    isReport_ = isReport;
    list_->setViewFlags(isReport ? reportView : iconView, isReport ? iconView : reportView);
    list_->setText(getWording(settings(), getName() + (isReport ? u"_list" : u"_icon")));
    // In the report view "label_list" is enabled and the rest hidden; in the icon view it is the
    // other way round.
    for (const auto& [name, component] : members_) {
        if ((name == u"label_list") == isReport)
            component->enable();
        else
            component->hide();
    }
    // The picture of a row depends on the view, so all rows are built again. shownIds_ has to be
    // emptied along with the list, or syncList would take the rows for present and add none.
    list_->clearItems();
    shownIds_.clear();
    syncList();
}

// Rows are taken away and added at the end alone, from the first difference on.
void ShortcutCoordinator::syncList() {
    ShortcutSelection* const shortcuts = selection();
    model_->setCurrentShortcutId(currentId_);
    model_->selectCurrent(currentId_);
    const WideStrings ids = shortcuts->ids();
    // With new identifiers a, b, c and rows a, x, c the lists part at the second place: two rows
    // are removed from the end, then b and c are added. If one list is merely longer, the shorter
    // one's end is where they part.
    const auto [firstNew, firstOld] = std::ranges::mismatch(ids, shownIds_);
    if (firstNew == ids.end() && firstOld == shownIds_.end())
        return;
    for (auto id = firstOld; id != shownIds_.end(); ++id)
        list_->removeLastItem();
    for (auto id = firstNew; id != ids.end(); ++id) {
        const bool hasPicture = iconImage_ && iconImage_->load(*id);
        const std::shared_ptr<Shortcut> shortcut = shortcuts->find(*id);
        // As an icon it shows its own picture, which has the mark of its kind.
        const std::u16string picture =
            hasPicture && !isReport_.value_or(false) ? u"" : model_->typeWordingKey(shortcut.get());
        const bool isHidden = *id == untitledShortcutId && model_->isUnregisteredPresetHidden();
        list_->addItem(*id, model_->nameAndComment(shortcut.get()), picture, isHidden);
    }
    shownIds_ = ids;
    list_->setValue(currentId_);
}

// syncList compares identifiers alone and misses a changed name or comment, so the texts are
// renewed here without rebuilding rows. Each identifier in shownIds_ must still be in the
// selection, which is why syncList goes first.
void ShortcutCoordinator::refreshRows() {
    for (const std::u16string& id : shownIds_)
        list_->updateItemTexts(id, model_->nameAndComment(selection()->find(id).get()));
    model_->selectCurrent(currentId_);
}

void ShortcutCoordinator::onUpdate() {
    if (!selection())
        return;
    const std::u16string id = list_->getValue();
    if (id.empty() || id == currentId_)
        return;
    const WideStrings failed = selection()->select(id);
    // Stored before the warning, so that an update for the same row that arrives meanwhile ends at
    // the comparison above.
    currentId_ = id;
    if (!failed.empty())
        warnOfFailed(failed);
    if (!selection())
        return;
    syncList();
    refreshAllScreens();
    notifyPageChanged(window());
}

void ShortcutCoordinator::warnOfFailed(const WideStrings& failed) const {
    std::u16string text = getWording(settings(), u"warning_shortcut_cannotset") + u"\n";
    for (const std::u16string& setting : failed) {
        const std::u16string line = u"- " + getItemDisplayName(settings(), setting) + u"\n";
        // Widths in millimetres and in inches are one setting for people.
        if (text.find(line) == text.npos)
            text += line;
    }
    showWarning(window(), settings(), text);
}

void ShortcutCoordinator::onRefresh() {
    if (!selection())
        return;
    applyViewMode();
    // Taken before the check below, so that check already sees the shortcut selected again and the
    // rows brought up to date.
    if (model_->takeUpdatedFlag()) {
        currentId_ = selection()->current();
        selection()->select(currentId_);
        syncList();
        refreshRows();
        refreshAllScreens();
    }
    // Settings edited by hand can make another shortcut the current one even though the
    // identifiers are the same, so either sign is enough.
    if (selection()->checkModified() || selection()->ids() != shownIds_) {
        currentId_ = selection()->current();
        syncList();
        if (currentTitle_)
            currentTitle_->refresh();
    }
}
