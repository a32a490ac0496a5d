#include "coordinator/values/string_coordinator.h"

#include <combaseapi.h>
#include <shlobj.h>
#include <windows.h>

#include <array>

#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/lang_db_if.h"
#include "foundation/capabilities/meta_data_if.h"
#include "foundation/text/strings.h"
#include "window/application.h"
#include "window/screen.h"
#include "window/wordings.h"

namespace {

struct TextRules {
    DWORD minLength;
    DWORD maxLength;
    std::u16string charType;
    bool required;
};

// Copied: a control that is changed may outdate the description.
std::optional<TextRules> readTextRules(const CDB_Item_S& item) {
    const auto* info = static_cast<const CDB_StringInfo_S*>(item.kindData);
    if (!info)
        return std::nullopt;
    return TextRules{static_cast<DWORD>(info->minimumLength),
                     static_cast<DWORD>(info->maximumLength), textOrEmpty(info->characterType),
                     info->required != 0};
}

// Empty for what is no folder on a disk.
std::u16string getFolderPath(const ITEMIDLIST* folder) {
    std::array<WCHAR, MAX_PATH> path{};
    return folder && SHGetPathFromIDListW(folder, path.data()) ? path.data() : std::u16string();
}

int CALLBACK showChosenFolder(HWND browser, UINT message, LPARAM folder, LPARAM) {
    if (message == BFFM_SELCHANGED && browser && folder) {
        const std::u16string path = getFolderPath(reinterpret_cast<const ITEMIDLIST*>(folder));
        SendMessageW(browser, BFFM_SETSTATUSTEXTW, 0, reinterpret_cast<LPARAM>(path.c_str()));
    }
    return 0;
}

}  // namespace

void TextItemCoordinator::attachValueAccessor(const std::shared_ptr<ComponentHolder>& accessor) {
    if (!valueAccessor_)
        valueAccessor_ = accessor;
}

void TextItemCoordinator::initializeItem() {
    const CDB_Item_S* item = getItem();
    if (!item || !valueAccessor_ || !isItemKind(item->kind, u"string"))
        return;
    const std::u16string value = textOrEmpty(item->currentValue);
    if (const std::optional<TextRules> rules = readTextRules(*item)) {
        valueAccessor_->setLengthLimits(rules->minLength, rules->maxLength);
        valueAccessor_->setCharType(rules->charType);
        valueAccessor_->setRequired(rules->required);
    }
    valueAccessor_->setValue(value);
}

void TextItemCoordinator::showItem(const CDB_Item_S& item) {
    if (!valueAccessor_ || !isItemKind(item.kind, u"string"))
        return;
    if (unfinished_ && unfinished_->over != currentValue())
        unfinished_.reset();
    // A rule that disables the item without a value of its own leaves nothing to show.
    if (item.constrained && !item.fixed)
        valueAccessor_->setValue({});
    else
        valueAccessor_->setValue(unfinished_ ? unfinished_->text : currentValue());
}

ValueCoordinator::Applied TextItemCoordinator::applyControlValue() {
    if (!valueAccessor_)
        return Applied::Accepted;
    const std::u16string text = valueAccessor_->getValue();
    // An item refuses what is too short for it: the user must be able to go on typing. The page's
    // check tells when it stays so.
    if (text.size() < valueAccessor_->getMinLength() &&
        (!text.empty() || valueAccessor_->isRequired())) {
        unfinished_ = {text, currentValue()};
        return Applied::Unchanged;
    }
    unfinished_.reset();
    return applyValue(text, false, share_);
}

void TextItemCoordinator::restoreControlValue() {
    if (valueAccessor_)
        valueAccessor_->setValue(currentValue());
}

void StringCoordinator::showItem(const CDB_Item_S& item) {
    const std::optional<TextRules> rules = readTextRules(item);
    const bool isConstrained = item.constrained;
    TextItemCoordinator::showItem(item);
    const std::shared_ptr<ComponentHolder>& box = valueAccessor();
    if (!box || !rules)
        return;
    if (box->isRequired() == rules->required && box->getMaxLength() == rules->maxLength &&
        box->getMinLength() == rules->minLength)
        return;
    box->setRequired(rules->required);
    box->setLengthLimits(rules->minLength, rules->maxLength);
    // What was too short may be long enough now.
    if (isUnfinished() && !isConstrained)
        update();
}

void StringCoordinatorFolderRefer::refer() {
    if (!wordingSettings_ || !wordingSettings_->getLangDB())
        return;
    const std::u16string title = getWording(wordingSettings_, titleKey_);
    std::array<WCHAR, MAX_PATH> displayName{};
    BROWSEINFOW request{};
    request.hwndOwner = window();
    request.pszDisplayName = displayName.data();
    request.lpszTitle = title.c_str();
    request.ulFlags = BIF_RETURNONLYFSDIRS | BIF_STATUSTEXT;
    request.lpfn = showChosenFolder;
    const std::unique_ptr<ITEMIDLIST, decltype(&CoTaskMemFree)> folder(SHBrowseForFolderW(&request),
                                                                       CoTaskMemFree);
    const std::u16string path = getFolderPath(folder.get());
    if (!path.empty() && application() && application()->setValue(getName(), path, true))
        notifyPageChanged(window());
}
