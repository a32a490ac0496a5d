/*
 * Carries a dialog from its first message to its result. Messages go to the program's procedure
 * first and get a default answer if it declines, while Qt's close, move and activation events are
 * translated into what the program knows. end() stores the result, hides the window and stops the
 * modal loop; runModal(), which waits in that loop, then destroys the window and gives the focus
 * back. Since the program's code may run during any message, handles are kept and looked up again
 * instead of pointers to windows.
 */
#include "ui/dialogs/dialog.h"

#include <QFontMetrics>
#include <utility>

#include "ui/dialogs/keyboard.h"
#include "ui/window/focus.h"
#include "ui/window/frame.h"
#include "ui/window/registry.h"

namespace platform {
namespace {

const WindowClass dialogClass(dialogClassName, [](Window& window, QWidget* parent) {
    return std::unique_ptr<Control>(new Dialog(window, parent));
});

// Their answer is the procedure's own; others answer with the message result.
bool returnsItself(UINT message) {
    // A brush for a WM_CTLCOLOR message, for example, has to reach the sender as it is. The range
    // test relies on those messages having consecutive numbers.
    return message == WM_INITDIALOG ||
           (message >= WM_CTLCOLORMSGBOX && message <= WM_CTLCOLORSTATIC);
}

Qt::WindowFlags flagsFor(const Window& window) {
    if (window.isChild())
        return Qt::Widget;
    // CustomizeWindowHint turns off Qt's own choice of title bar buttons, so that a close button
    // appears only with WS_SYSMENU.
    Qt::WindowFlags flags = Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint;
    if (window.style & WS_SYSMENU)
        flags |= Qt::WindowSystemMenuHint | Qt::WindowCloseButtonHint;
    if (window.extendedStyle & WS_EX_CONTEXTHELP)
        flags |= Qt::WindowContextHelpButtonHint;
    if (window.extendedStyle & WS_EX_TOPMOST)
        flags |= Qt::WindowStaysOnTopHint;
    return flags;
}

}  // namespace

Dialog::Dialog(Window& owner, QWidget* parent) : ControlOf(owner, parent, flagsFor(owner)) {
    setMouseTracking(true);
    showText(record.text);
}

Dialog* Dialog::of(Window& window) {
    return dynamic_cast<Dialog*>(window.control.get());
}

INT_PTR Dialog::runModal() {
    // Owner and focus are noted before the loop, as handles, because either window may be gone
    // when it ends.
    const HWND handle = record.handle;
    const HWND owner = record.parent ? record.parent->handle : nullptr;
    const HWND focusBefore = GetFocus();
    {
        ModalLoop loop(handle);
        loop_ = &loop;
        // The procedure may have ended the dialog during WM_INITDIALOG, and then it is never
        // shown. Showing it sends messages that may end it as well, hence the second check: a loop
        // entered after end() would have nobody to stop it.
        if (!hasEnded_) {
            setWindowModality(Qt::WindowModal);
            ShowWindow(handle, SW_SHOWNORMAL);
            if (!hasEnded_)
                loop.run();
        }
        loop_ = nullptr;
    }
    // Read before the window is destroyed. It is still -1 if the program destroyed the window
    // without ending the dialog.
    const INT_PTR result = result_;
    if (record.handle)
        destroyWindow(record);
    // The owner is activated before the focus returns to the control that had it, and only after
    // the dialog is gone.
    if (Window* window = owner ? Window::find(owner) : nullptr) {
        if (window->isVisible())
            window->control->widget().activateWindow();
        if (Window* focused = focusBefore ? Window::find(focusBefore) : nullptr)
            moveFocus(focused);
    }
    return result;
}

void Dialog::end(INT_PTR result) {
    // The first result counts: after end(1), end(2) changes nothing.
    if (hasEnded_)
        return;
    hasEnded_ = true;
    result_ = result;
    // Hidden, not destroyed, because the call may come from the procedure, which answer() is still
    // running. The flag and result are set beforehand, in case hiding leads back here.
    ShowWindow(record.handle, SW_HIDE);
    if (loop_)
        loop_->end();
}

void Dialog::showText(const std::u16string& text) {
    record.text = text;
    if (!record.isChild())
        setWindowTitle(QString::fromStdU16String(text));
}

void Dialog::useArea(const QRect& area) {
    // The fixed size has to change before the geometry, which Qt would otherwise hold to the old
    // limits.
    if (!record.isChild() && !(record.style & WS_THICKFRAME))
        setFixedSize(area.size());
    setGeometry(area);
}

LRESULT Dialog::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    if (!record.dialogProcedure)
        return answerByDefault(message, wParam, lParam);
    // The procedure may send the dialog further messages before it returns.
    const LONG_PTR outer = std::exchange(record.messageResult, 0);
    ++procedureCalls_;
    const INT_PTR answer = record.dialogProcedure(record.handle, message, wParam, lParam);
    const LONG_PTR result = record.messageResult;
    // If the procedure has stored 5 and then sends another message, the inner call starts from 0,
    // brings the count back to 1 and restores the 5. The outermost call leaves its own result in
    // the record.
    if (--procedureCalls_ > 0)
        record.messageResult = outer;
    if (returnsItself(message))
        return answer;
    // An answer of 0 means that the procedure didn't handle the message. Otherwise the sender gets
    // the result it stored, not the answer itself.
    return answer ? result : answerByDefault(message, wParam, lParam);
}

LRESULT Dialog::answerByDefault(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CLOSE:
            if (record.isChild())
                return 0;
            // Closing counts as pressing Cancel, so the procedure decides whether the dialog ends.
            record.send(WM_COMMAND, IDCANCEL);
            return 0;
        case DM_GETDEFID:
            return static_cast<LRESULT>(MAKELONG(static_cast<WORD>(defaultId_), DC_HASDEFID));
        case DM_SETDEFID:
            defaultId_ = wParam;
            markDefaultButton(focusedWindow());
            return TRUE;
        case WM_NEXTDLGCTL: {
            Window& dialog = record.topLevel();
            // With lParam set, wParam is the handle of the control to go to. Otherwise it is the
            // direction, and anything but 0 goes backwards.
            Window* next = lParam ? Window::find(reinterpret_cast<HWND>(wParam))
                                  : nextTabStop(dialog, focusedWindow(), wParam);
            if (next)
                moveFocus(next, Qt::TabFocusReason);
            return 0;
        }
        case WM_SETFOCUS:
            focusFirst();
            return 0;
        default:
            return Control::answer(message, wParam, lParam);
    }
}

Window* Dialog::defaultButton() {
    Window* button = markedDefault_ ? Window::find(markedDefault_) : nullptr;
    return button ? button : record.childWithId(defaultId_);
}

void Dialog::rememberFocus(Window& focused) {
    lastFocus_ = focused.handle;
    markDefaultButton(&focused);
}

// A focused push button takes the mark, and any other focus gives it back to the button with
// defaultId_. With OK as the default, moving to Cancel marks Cancel, and moving on to a text field
// marks OK again.
void Dialog::markDefaultButton(Window* focused) {
    const auto isPushButton = [](Window* window) {
        return window && window->send(WM_GETDLGCODE) & (DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON);
    };
    Window* button = isPushButton(focused) ? focused : record.childWithId(defaultId_);
    const HWND handle = button ? button->handle : nullptr;
    if (handle == markedDefault_)
        return;
    Window* before = markedDefault_ ? Window::find(markedDefault_) : nullptr;
    // Stored before any message is sent, so that a nested call for the same button returns early.
    markedDefault_ = handle;
    if (before)
        before->send(BM_SETSTYLE, BS_PUSHBUTTON, TRUE);
    if (button && isPushButton(button))
        button->send(BM_SETSTYLE, BS_DEFPUSHBUTTON, TRUE);
}

// The window itself never keeps the keyboard when a control can have it.
void Dialog::focusFirst() {
    // The last control is used only if it still exists, lies in this dialog, is visible and takes
    // input. Otherwise the first tab stop gets the keyboard.
    Window* last = lastFocus_ && IsWindow(lastFocus_) ? Window::find(lastFocus_) : nullptr;
    if (!last || !last->isWithin(record) || !last->takesInput() || !IsWindowVisible(lastFocus_))
        last = nextTabStop(record, nullptr, false);
    if (last)
        moveFocus(last);
}

void Dialog::reportPlace() {
    // Qt's geometry leaves out the frame, which the record's place includes. An unchanged place
    // isn't passed on, so a move that the record itself caused ends here.
    const QRect now = geometry() + frameMargins(record.style, record.extendedStyle);
    if (now != record.place)
        record.setPlace(now);
}

bool Dialog::event(QEvent* event) {
    if (!record.handle || record.isChild())
        return ControlOf::event(event);
    switch (event->type()) {
        case QEvent::Close:
            // Qt must not close the widget by itself; WM_CLOSE leaves that to the program. A
            // dialog that takes no input ignores the attempt.
            event->ignore();
            if (record.takesInput())
                record.send(WM_CLOSE);
            return true;
        case QEvent::Move:
        case QEvent::Resize:
            reportPlace();
            break;
        case QEvent::WindowActivate:
            if (!focusedWindow() || !focusedWindow()->isWithin(record))
                focusFirst();
            break;
        default:
            break;
    }
    return ControlOf::event(event);
}

// The mean width of the letters, as the system measures it, and the height of a line.
QSize dialogUnits(const QFont& font) {
    const QFontMetrics metrics(font);
    const int width = metrics.horizontalAdvance(
        QStringLiteral("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"));
    // Dividing by 26 and then halving with 1 added rounds the mean of 52 letters: 338 pixels give
    // 13, then 7, for a mean of 6.5.
    return {(width / 26 + 1) / 2, metrics.height()};
}

}  // namespace platform
