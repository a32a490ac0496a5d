#include "window/user_setting_repository.h"

#include <windows.h>

#include <algorithm>
#include <utility>

#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/meta_data_if.h"
#include "foundation/storage/local_storage.h"
#include "foundation/storage/user_registory_storage.h"
#include "foundation/system/scope_guard.h"
#include "foundation/text/text_conversion.h"
#include "script/di/built_object.h"
#include "window/dialog_base_units.h"
#include "window/optional_features.h"
#include "window/screen.h"

namespace {

const std::u16string registryKey = u"gui";

}  // namespace

UserSettingRepository::UserSettingRepository(MetaDataIF* settings,
                                             std::shared_ptr<LocalStorage> storage,
                                             std::u16string sheetKind, Callback callback,
                                             std::shared_ptr<UserRegistoryStorage> userRegistry)
    : settings_(settings),
      storage_(std::move(storage)),
      userRegistry_(std::move(userRegistry)),
      sheetKind_(std::move(sheetKind)),
      callback_(std::move(callback)) {}

UserSettingRepository::~UserSettingRepository() = default;

void UserSettingRepository::registerPage(const std::shared_ptr<Screen>& page) {
    if (std::find(pages_.begin(), pages_.end(), page) == pages_.end())
        pages_.push_back(page);
    ++pageCount_;
}

void UserSettingRepository::pageDestroyed() {
    --pageCount_;
}

void UserSettingRepository::attachSheet(HWND page) {
    initDialogBaseUnits(page);
    sheetWindow_ = GetParent(page);
    installMouseWheelHook();
}

void UserSettingRepository::detachSheet() {
    sheetWindow_ = nullptr;
    removeMouseWheelHook();
    runPendingAction();
}

void UserSettingRepository::reset() {
    if (callback_)
        callback_(false);
}

ApplyResult UserSettingRepository::select() {
    if (++appliedCount_ != pageCount_)
        return ApplyResult::Pending;
    appliedCount_ = 0;
    const ScopeGuard runPending([this] { runPendingAction(); });
    if (!settings_ || suppressed_)
        return ApplyResult::Applied;
    if (const std::shared_ptr<Screen> page = findRefusingPage()) {
        // This time the user learns what is wrong.
        page->check(true);
        return ApplyResult::Refused;
    }
    if (callback_) {
        callback_(true);
        applied_ = true;
    }
    return storeMainDocument() ? ApplyResult::Applied : ApplyResult::NotStored;
}

bool UserSettingRepository::storeMainDocument() {
    if (!storage_)
        return true;
    const auto& [scope, name] = storage_->getMainKeys();
    const std::string text = wideToUtf8(storage_->serializeDocument(scope, name, false));
    const Bytes bytes(text.begin(), text.end());
    const std::u16string valueName = name.substr(0, name.rfind(u'.'));
    if (getItemCurrentValueString(settings_->getCapsDB(), u"usersetting_repository") ==
        u"currentuser") {
        return !UserRegistoryStorage::isWritable() ||
               (userRegistry_ && userRegistry_->setValue(registryKey, valueName, bytes));
    }
    if (!storage_->writeData(bytes, scope, name))
        return false;
    // An older copy would be read first.
    if (userRegistry_)
        userRegistry_->deleteValue(registryKey, valueName);
    return true;
}

bool UserSettingRepository::checkEachEntry() {
    return !findRefusingPage();
}

std::shared_ptr<Screen> UserSettingRepository::findRefusingPage() {
    for (const std::shared_ptr<Screen>& page : pages_) {
        if (!page->check(false))
            return page;
    }
    return nullptr;
}

void UserSettingRepository::runPendingAction() {
    // The action may set the next one.
    if (const std::shared_ptr<Updatable> action = std::exchange(pendingAction_, nullptr))
        action->update();
}
