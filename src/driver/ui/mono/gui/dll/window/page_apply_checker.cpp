#include "window/page_apply_checker.h"

#include <windows.h>

#include <algorithm>

#include "foundation/storage/local_storage.h"
#include "shortcut/shortcut_model.h"
#include "window/application.h"
#include "window/controls/items/wording_lookup.h"
#include "window/gui_component.h"
#include "window/wordings.h"

namespace {

using Clock = std::chrono::steady_clock;

// Leaving a page and applying the sheet check the same values right after one another.
constexpr std::chrono::milliseconds warningPause{500};

}  // namespace

std::shared_ptr<PageApplyChecker> PageApplyChecker::create(
    HWND owner, MetaDataIF* settings, const std::shared_ptr<Application>& application,
    const std::shared_ptr<ShortcutModel>& model) {
    return std::make_shared<PageApplyChecker>(owner, settings, application, model);
}

PageApplyChecker::PageApplyChecker(HWND owner, MetaDataIF* settings,
                                   std::shared_ptr<Application> application,
                                   std::shared_ptr<ShortcutModel> model)
    : settings_(settings),
      application_(std::move(application)),
      shortcutModel_(std::move(model)),
      owner_(owner) {}

void PageApplyChecker::addComponent(const std::shared_ptr<GuiComponent>& component) {
    if (component && !hasEntry(component->getName()))
        entries_.push_back({component->getName(), component});
}

void PageApplyChecker::addTable(const std::shared_ptr<GuiComponent>& component) {
    if (component)
        tables_.push_back(component);
}

void PageApplyChecker::addItemName(const std::u16string& name) {
    if (!hasEntry(name))
        entries_.push_back({name, nullptr});
}

bool PageApplyChecker::hasEntry(const std::u16string& name) const {
    return std::any_of(entries_.begin(), entries_.end(),
                       [&name](const Entry& entry) { return entry.name == name; });
}

bool PageApplyChecker::check(bool show) {
    const WideStrings problems = findProblems();
    return problems.empty() || (show && showProblems(problems));
}

// The wordings' keys, in the order of the entries. The first wrong control gets the focus.
WideStrings PageApplyChecker::findProblems() const {
    WideStrings problems;
    bool focusMoved = false;
    for (const Entry& entry : entries_) {
        if (!entry.component) {
            if (!isItemAcceptable(entry.name))
                problems.push_back(u"warning_invalid_" + entry.name);
            continue;
        }
        const EntryVerdict verdict = entry.component->validate();
        if (verdict == EntryVerdict::Acceptable)
            continue;
        if (!focusMoved)
            entry.component->setFocus();
        focusMoved = true;
        problems.push_back(
            (verdict == EntryVerdict::Different ? u"warning_different_" : u"warning_invalid_") +
            entry.name);
    }
    for (const std::shared_ptr<GuiComponent>& table : tables_) {
        if (!table->validateRows())
            problems.push_back(u"warning_invalid_" + table->getName());
    }
    return problems;
}

bool PageApplyChecker::isItemAcceptable(const std::u16string& name) const {
    const CDB_Item_S* item = application_ ? application_->getItem(name) : nullptr;
    if (!item || item->constrained || !item->kindData || !isItemKind(item->kind, u"string"))
        return true;
    const auto* limits = static_cast<const CDB_StringInfo_S*>(item->kindData);
    if (!limits->required)
        return true;
    const std::size_t length =
        item->currentValue ? std::u16string_view(item->currentValue).size() : 0;
    return length >= static_cast<DWORD>(limits->minimumLength) &&
           length <= static_cast<DWORD>(limits->maximumLength);
}

bool PageApplyChecker::isReplacingShortcut(const WideStrings& problems) const {
    if (!shortcutModel_ || !application_ ||
        problems != WideStrings{u"warning_invalid_shortcutname"} ||
        application_->getValue(u"shortcut_overwrite").text() != u"on")
        return false;
    const std::u16string name =
        getJsonString(shortcutModel_->getLocalStorage()->tempDocument(), u".shortcut_new_name");
    return !name.empty() && !shortcutModel_->isNameInUse(name, ShortcutKind::Personal, false);
}

bool PageApplyChecker::showProblems(const WideStrings& problems) {
    if (lastWarning_ && Clock::now() - *lastWarning_ <= warningPause)
        return false;
    const bool isReplacing = isReplacingShortcut(problems);
    const WordingLookup wordings(settings_);
    std::u16string message;
    if (isReplacing) {
        message = wordings.wording(u"warning_shortcut_overwrite");
    } else {
        for (const std::u16string& problem : problems)
            message += wordings.wording(problem) + u'\n';
    }
    const int answer = MessageBoxW(owner_, message.c_str(),
                                   getWordingOr(settings_, u"dialog_warning", u"Warning").c_str(),
                                   MB_ICONWARNING | (isReplacing ? MB_YESNO : MB_OK));
    lastWarning_ = Clock::now();
    return isReplacing && answer == IDYES;
}
