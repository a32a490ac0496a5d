#pragma once

#include <windef.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

class LocalStorage;
class MetaDataIF;
class Screen;
class Updatable;
class UserRegistoryStorage;

// What became of a page's apply notification.
enum class ApplyResult {
    // Other pages are still to come.
    Pending,
    Applied,
    // A page's check refused: nothing was applied, and the user was told why.
    Refused,
    // The settings hold, but the user's own document can't be written.
    NotStored,
};

// Ties a sheet's pages together: once each opened page was applied, the settings go to the caller
// and the user's own values into their document.
class UserSettingRepository {
public:
    // Told whether the sheet was applied or cancelled.
    using Callback = std::function<void(bool applied)>;

    // `sheetKind` is "deviceproperties" or "documentproperties". The callback may be empty.
    UserSettingRepository(MetaDataIF* settings, std::shared_ptr<LocalStorage> storage,
                          std::u16string sheetKind, Callback callback,
                          std::shared_ptr<UserRegistoryStorage> userRegistry);
    ~UserSettingRepository();

    void registerPage(const std::shared_ptr<Screen>& page);
    void pageDestroyed();
    const std::u16string& getSheetKind() const { return sheetKind_; }

    // The sheet's window is known from its first page's start to the first page's end.
    bool hasSheetWindow() const { return sheetWindow_ != nullptr; }
    void attachSheet(HWND page);
    void detachSheet();

    // The sheet may be about to apply its pages.
    void restartApply() { appliedCount_ = 0; }
    // It won't: a page refused. What waited for it goes on.
    void abandonApply() { runPendingAction(); }
    // A page was applied. The last one completes the sheet's apply.
    ApplyResult select();
    // The sheet was cancelled.
    void reset();
    // Whether all pages accept what was typed on them.
    bool checkEachEntry();
    bool isApplied() const { return applied_; }

    // Runs once, after the next apply or at the sheet's end.
    void setPendingAction(const std::shared_ptr<Updatable>& action) { pendingAction_ = action; }
    // While set, a completed apply does nothing.
    void setSuppressed(bool suppressed) { suppressed_ = suppressed; }

private:
    std::shared_ptr<Screen> findRefusingPage();
    // The main document, in the repository that the user's settings name.
    bool storeMainDocument();
    void runPendingAction();

    MetaDataIF* settings_;
    std::shared_ptr<LocalStorage> storage_;
    std::shared_ptr<UserRegistoryStorage> userRegistry_;
    int pageCount_ = 0;
    int appliedCount_ = 0;
    bool suppressed_ = false;
    HWND sheetWindow_ = nullptr;
    std::vector<std::shared_ptr<Screen>> pages_;
    std::u16string sheetKind_;
    Callback callback_;
    bool applied_ = false;
    std::shared_ptr<Updatable> pendingAction_;
};
