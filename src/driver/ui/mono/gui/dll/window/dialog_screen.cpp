#include "window/dialog_screen.h"

#include <shlobj.h>

#include <cstring>

#include "foundation/capabilities/lang_db_if.h"
#include "foundation/capabilities/meta_data_if.h"
#include "foundation/files/paths.h"
#include "foundation/storage/local_storage.h"
#include "services/driver_context.h"
#include "shortcut/shortcut_model.h"
#include "window/application.h"
#include "window/dialog_base_units.h"
#include "window/driver_configuration_report.h"
#include "window/file_dialog.h"
#include "window/window_object.h"
#include "window/wordings.h"

namespace {

constexpr DWORD modelessStyle =
    WS_POPUP | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CAPTION | DS_MODALFRAME | DS_SETFONT;
constexpr DWORD modalStyle = modelessStyle | WS_SYSMENU | DS_CONTEXTHELP | DS_3DLOOK;
constexpr DWORD extendedStyle =
    WS_EX_CONTROLPARENT | WS_EX_CONTEXTHELP | WS_EX_WINDOWEDGE | WS_EX_DLGMODALFRAME;

HINSTANCE getInstance(HWND window) {
    return reinterpret_cast<HINSTANCE>(GetWindowLongPtrW(window, GWLP_HINSTANCE));
}

// A dialog without controls: the record, no menu, the dialog class, no title, and the font.
std::vector<WORD> makeDialogTemplate(DWORD style) {
    DLGTEMPLATE record{};
    record.style = style;
    record.dwExtendedStyle = extendedStyle;
    // Its own size comes with its components.
    record.cx = record.cy = 100;
    std::vector<WORD> words(sizeof record / sizeof(WORD));
    std::memcpy(words.data(), &record, sizeof record);
    words.insert(words.end(), {0, 0, 0, 8});
    for (const WCHAR character : std::u16string_view(u"Tahoma"))
        words.push_back(character);
    words.push_back(0);
    return words;
}

LPCDLGTEMPLATEW asTemplate(const std::vector<WORD>& words) {
    return reinterpret_cast<LPCDLGTEMPLATEW>(words.data());
}

}  // namespace

Screen::Dialog::Dialog(const std::u16string& name, const GuiEnvironment& environment, HWND owner,
                       bool buildByHand)
    : Screen(name, environment, u"Screen::Dialog", buildByHand), owner_(owner) {}

void Screen::Dialog::doModal() {
    if (getWindow())
        return;
    const std::shared_ptr<Screen> self = shared_from_this();
    accepted_ = false;
    cancelled_ = false;
    if (shortcutModel())
        shortcutModel()->reloadIfDeviceProperties();
    const std::vector<WORD> words = makeDialogTemplate(modalStyle);
    DialogBoxIndirectParamW(getInstance(owner_), asTemplate(words), owner_, dialogProcedure,
                            reinterpret_cast<LPARAM>(this));
    setWindow(nullptr);
}

HWND Screen::Dialog::createModeless() {
    if (getWindow())
        return getWindow();
    accepted_ = false;
    cancelled_ = false;
    const std::vector<WORD> words = makeDialogTemplate(modelessStyle);
    const HWND window = CreateDialogIndirectParamW(getInstance(owner_), asTemplate(words), owner_,
                                                   dialogProcedure, reinterpret_cast<LPARAM>(this));
    if (window) {
        setWindow(window);
        ShowWindow(window, SW_SHOWNORMAL);
        UpdateWindow(window);
        SetFocus(window);
    }
    return window;
}

void Screen::Dialog::destroyWindow() {
    if (getWindow())
        DestroyWindow(getWindow());
    setWindow(nullptr);
}

INT_PTR CALLBACK Screen::Dialog::dialogProcedure(HWND window, UINT message, WPARAM wParam,
                                                 LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        setWindowObject(window, reinterpret_cast<Dialog*>(lParam));
        initDialogBaseUnits(window);
    }
    auto* dialog = getWindowObject<Dialog>(window);
    if (!dialog)
        return 0;
    const std::shared_ptr<Screen> self = dialog->weak_from_this().lock();
    LRESULT result = 0;
    dialog->handleMessage(window, message, wParam, lParam, result);
    if (message == WM_INITDIALOG)
        dialog->centre();
    // The pictures of this dialog change with its values without being told.
    if (message == WM_COMMAND && HIWORD(wParam) == 1 &&
        dialog->getName() == u"dialog_printqualityadjustment_detail")
        RedrawWindow(window, nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW | RDW_FRAME);
    return result;
}

void Screen::Dialog::actCreateScreenContext(HWND window) {
    prepareForWindow();
    Screen::actCreateScreenContext(window);
    if (getApplication())
        getApplication()->setListenerSet(nullptr);
    if (getChildScreen())
        getChildScreen()->setSessionListenerSet(nullptr);

    SetWindowTextW(window, getWordingOr(settings(), getName(), getName()).c_str());
    RECT frame{0, 0, width_, height_};
    AdjustWindowRect(&frame, modalStyle, FALSE);
    const LONG width = frame.right - frame.left;
    const LONG height = frame.bottom - frame.top;
    if (hasCallFlag(topmostDialogCall)) {
        SetWindowPos(window, HWND_TOPMOST, 0, 0, width, height, SWP_NOMOVE | SWP_NOOWNERZORDER);
    } else {
        if (isRightToLeft()) {
            const LONG_PTR style = GetWindowLongPtrW(window, GWL_EXSTYLE);
            SetWindowLongPtrW(window, GWL_EXSTYLE, style | WS_EX_LAYOUTRTL);
        }
        SetWindowPos(window, HWND_TOP, 0, 0, width, height, SWP_NOMOVE);
    }
    if (storage() && !std::exchange(snapshotHeld_, true))
        storage()->pushSnapshot();
}

void Screen::Dialog::destroyContext() {
    // Neither OK nor Cancel came: what the dialog changed stays.
    if (std::exchange(snapshotHeld_, false))
        storage()->popSnapshot();
    Screen::destroyContext();
}

void Screen::Dialog::setSize(LONG width, LONG height) {
    width_ = scaleByBaseUnitsX(width);
    height_ = scaleByBaseUnitsY(height);
}

void Screen::Dialog::setContextHelp(bool shown) {
    const HWND window = getWindow();
    if (shown || !window)
        return;
    const auto clear = [window](int index, LONG_PTR bits) {
        SetWindowLongPtrW(window, index, GetWindowLongPtrW(window, index) & ~bits);
    };
    clear(GWL_STYLE, DS_CONTEXTHELP);
    clear(GWL_EXSTYLE, WS_EX_CONTEXTHELP);
}

void Screen::Dialog::centre() {
    const HWND reference = owner_ && !hasCallFlag(documentEventCall) ? owner_ : GetDesktopWindow();
    RECT area{};
    RECT own{};
    GetWindowRect(reference, &area);
    GetWindowRect(getWindow(), &own);
    const bool topmost = hasCallFlag(topmostDialogCall);
    SetWindowPos(getWindow(), topmost ? HWND_TOPMOST : HWND_TOP,
                 (area.left + area.right - (own.right - own.left)) / 2,
                 (area.top + area.bottom - (own.bottom - own.top)) / 2, 0, 0,
                 SWP_NOSIZE | SWP_SHOWWINDOW | (topmost ? SWP_NOOWNERZORDER : 0));
}

bool Screen::Dialog::hasCallFlag(DWORD flag) const {
    const DriverContext* context = settings() ? settings()->getDriverContext() : nullptr;
    return context && (context->callFlags() & flag) != 0;
}

bool Screen::Dialog::handleScreenMessage(HWND window, UINT message, WPARAM wParam, LPARAM,
                                         LRESULT& result) {
    if (message == WM_CLOSE) {
        if (const std::shared_ptr<Updatable> action = closeAction_)
            action->update();
        cancel();
    } else if (message == WM_COMMAND && LOWORD(wParam) == IDCANCEL) {
        SendMessageW(window, WM_CLOSE, 0, 0);
    } else {
        return false;
    }
    // The system would close the dialog once more.
    result = TRUE;
    return true;
}

// The sheet's pages learn of the dialog's changes from now on.
void Screen::Dialog::rejoinSession() {
    if (const std::shared_ptr<Screen> child = getChildScreen())
        child->setSessionListenerSet(sessionListeners());
    if (const std::shared_ptr<Application> application = getApplication()) {
        application->setListenerSet(sessionListeners());
        application->invalidate();
    }
}

bool Screen::Dialog::ok() {
    const std::shared_ptr<Screen> self = weak_from_this().lock();
    // Enter leaves the focus in the field that was typed into.
    commitValues();
    if (!getApplication() || !check(true))
        return false;
    rejoinSession();
    accepted_ = true;
    replacedValues_ = getPriorValues();
    store(true);
    EndDialog(getWindow(), IDOK);
    if (std::exchange(snapshotHeld_, false))
        storage()->popSnapshot();
    notifyPageChanged(owner_);
    return true;
}

void Screen::Dialog::cancel() {
    if (accepted_ || std::exchange(cancelled_, true))
        return;
    const std::shared_ptr<Screen> self = weak_from_this().lock();
    rejoinSession();
    if (std::exchange(snapshotHeld_, false))
        storage()->restoreSnapshot();
    if (const std::shared_ptr<Application> application = getApplication()) {
        application->keepPriorValues(getPriorValues());
        application->revert();
    }
    EndDialog(getWindow(), 0);
    notifyPageChanged(owner_);
}

void Screen::Dialog::close() {
    SendMessageW(getWindow(), WM_COMMAND, IDCANCEL, 0);
}

void Screen::Dialog::chooseOverlayDataPath() {
    const std::shared_ptr<Application> application = getApplication();
    if (!application || !settings() || !settings()->getLangDB())
        return;
    const NullableText path = application->getValue(u"saveoverlaydata_filepath");
    if (path.isNull())
        return;
    auto [folder, name] = splitPathAtLastSeparator(path.text(), u'\\');
    name.resize(std::min(name.rfind(u'.'), name.size()));
    WCHAR documents[MAX_PATH];
    if (folder.empty() && SHGetSpecialFolderPathW(nullptr, documents, CSIDL_PERSONAL, FALSE))
        folder = documents;
    const std::u16string chosen = showFileDialog(
        FileDialogMode::Save, owner_,
        getWordingOr(settings(), u"saveoverlaydata_file_ppo", u"Overlay Data File (*.ppo)"), name,
        u".ppo", folder);
    if (!chosen.empty())
        application->setValue(u"saveoverlaydata_filepath", chosen, true);
}

void Screen::Dialog::saveDriverInfo() {
    if (!settings() || !settings()->getLangDB())
        return;
    const std::u16string chosen = showFileDialog(
        FileDialogMode::Save, owner_,
        getWordingOr(settings(), u"driverinfo_file", u"Driver Information File(*.txt)"),
        u"driver_info", u".txt", u"");
    if (chosen.empty())
        return;
    DriverConfigurationReport report(printer(), settings(), lock(), driverInfo(), getApplication(),
                                     storage());
    if (!report.write(chosen))
        warn(getWordingOr(settings(), u"warning_driverinfo_notsaved",
                          u"The file could not be saved."));
}
