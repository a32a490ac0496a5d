#include "window/user_setting_repository.h"

#include <windows.h>

#include <algorithm>
#include <utility>

#include "script/di/built_object.h"
#include "window/dialog_base_units.h"
#include "window/screen.h"
#include "window/window_helpers.h"

UserSettingRepository::UserSettingRepository(MetaDataIF* settings,
                                             std::shared_ptr<LocalStorage> storage,
                                             std::shared_ptr<ShortcutModel> shortcutModel,
                                             std::u16string sheetKind, Callback callback,
                                             std::shared_ptr<UserRegistoryStorage> userRegistry)
    : settings_(settings),
      storage_(std::move(storage)),
      userRegistry_(std::move(userRegistry)),
      shortcutModel_(std::move(shortcutModel)),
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
