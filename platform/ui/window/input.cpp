/*
 * Turns the toolkit's input events into window messages and back. takeEvent sorts an event;
 * takeKey and takeMouse build the message, and sendEvent keeps the event pending while the message
 * runs through the window's procedure. If it gets to Control::answer, passInput hands the widget
 * the pending event; a message sent by code has none, and passInput builds an event from its
 * parameters. A message that a procedure keeps leaves the widget without the event.
 */
#include "ui/window/input.h"

#include <QApplication>
#include <QHelpEvent>
#include <QWheelEvent>
#include <algorithm>
#include <optional>

#include "ui/dialogs/keyboard.h"
#include "ui/window/control.h"
#include "ui/window/focus.h"
#include "ui/window/hooks.h"

namespace platform {
namespace {

struct KeyPair {
    int virtualKey;
    Qt::Key key;
};
// Searched from the top in both directions, so the order matters where a code occurs twice: VK_TAB
// gives Key_Tab, not Key_Backtab, and VK_RETURN gives Key_Return, not Key_Enter.
constexpr KeyPair keys[] = {
    {VK_BACK, Qt::Key_Backspace},  {VK_TAB, Qt::Key_Tab},       {VK_TAB, Qt::Key_Backtab},
    {VK_RETURN, Qt::Key_Return},   {VK_RETURN, Qt::Key_Enter},  {VK_SHIFT, Qt::Key_Shift},
    {VK_CONTROL, Qt::Key_Control}, {VK_MENU, Qt::Key_Alt},      {VK_ESCAPE, Qt::Key_Escape},
    {VK_PRIOR, Qt::Key_PageUp},    {VK_NEXT, Qt::Key_PageDown}, {VK_END, Qt::Key_End},
    {VK_HOME, Qt::Key_Home},       {VK_LEFT, Qt::Key_Left},     {VK_UP, Qt::Key_Up},
    {VK_RIGHT, Qt::Key_Right},     {VK_DOWN, Qt::Key_Down},     {VK_INSERT, Qt::Key_Insert},
    {VK_DELETE, Qt::Key_Delete},
};

Window* windowWithin(Window& window, QPoint point) {
    if (!window.isVisible() || !window.screenRect().contains(point))
        return nullptr;
    // Children lie over their parent and the front one is first, so the first hit is the topmost.
    // A disabled or transparent child yields to siblings behind it and then to its parent, but its
    // own children are asked before.
    for (Window* child : window.children)
        if (Window* found = windowWithin(*child, point))
            return found;
    const bool takesClicks = !(window.style & WS_DISABLED) && !window.control->isTransparent();
    // A top-level window is the answer even when disabled, so that nothing behind it gets the
    // click; takeMouse then asks takesInput.
    return takesClicks || !window.isChild() ? &window : nullptr;
}

WPARAM pressedKeys(Qt::MouseButtons buttons, Qt::KeyboardModifiers modifiers) {
    WPARAM result = 0;
    if (buttons & Qt::LeftButton)
        result |= MK_LBUTTON;
    if (buttons & Qt::RightButton)
        result |= MK_RBUTTON;
    if (buttons & Qt::MiddleButton)
        result |= MK_MBUTTON;
    if (modifiers & Qt::ShiftModifier)
        result |= MK_SHIFT;
    if (modifiers & Qt::ControlModifier)
        result |= MK_CONTROL;
    return result;
}

LPARAM packPoint(QPoint point) {
    // The casts keep the low 16 bits, so a negative coordinate survives: -5 travels as 0xFFFB and
    // GET_X_LPARAM reads -5.
    return MAKELPARAM(static_cast<WORD>(point.x()), static_cast<WORD>(point.y()));
}

UINT mouseMessage(QEvent::Type type, Qt::MouseButton button) {
    if (type == QEvent::MouseMove)
        return WM_MOUSEMOVE;
    // The messages of a button follow one another: down, up, double click. For the left one these
    // are 0x0201, 0x0202 and 0x0203. A button that is neither left nor right counts as the middle
    // one.
    const UINT first = button == Qt::LeftButton    ? WM_LBUTTONDOWN
                       : button == Qt::RightButton ? WM_RBUTTONDOWN
                                                   : WM_MBUTTONDOWN;
    switch (type) {
        case QEvent::MouseButtonPress:
            return first;
        case QEvent::MouseButtonRelease:
            return first + 1;
        default:
            return first + 2;
    }
}

struct MouseInput {
    QEvent::Type type;
    Qt::MouseButton button;
};

// The reverse of mouseMessage, for messages that code sends. An empty result sends passInput on to
// keys and the wheel.
std::optional<MouseInput> mouseInput(UINT message) {
    switch (message) {
        case WM_MOUSEMOVE:
            return MouseInput{QEvent::MouseMove, Qt::NoButton};
        case WM_LBUTTONDOWN:
            return MouseInput{QEvent::MouseButtonPress, Qt::LeftButton};
        case WM_LBUTTONUP:
            return MouseInput{QEvent::MouseButtonRelease, Qt::LeftButton};
        case WM_LBUTTONDBLCLK:
            return MouseInput{QEvent::MouseButtonDblClick, Qt::LeftButton};
        case WM_RBUTTONDOWN:
            return MouseInput{QEvent::MouseButtonPress, Qt::RightButton};
        case WM_RBUTTONUP:
            return MouseInput{QEvent::MouseButtonRelease, Qt::RightButton};
        default:
            return std::nullopt;
    }
}

}  // namespace

Window* windowAt(QPoint point) {
    for (Window* window : Window::topLevels())
        if (Window* found = windowWithin(*window, point))
            return found;
    return nullptr;
}

int virtualKeyOf(const QKeyEvent& event) {
    const int key = event.key();
    // Digits, capital letters and the space have the same codes on both sides; toolkitKeyOf relies
    // on this when it returns an unlisted code as it is.
    if ((key >= Qt::Key_0 && key <= Qt::Key_9) || (key >= Qt::Key_A && key <= Qt::Key_Z) ||
        key == Qt::Key_Space)
        return key;
    if (key >= Qt::Key_F1 && key <= Qt::Key_F24)
        return VK_F1 + key - Qt::Key_F1;
    const auto found = std::find_if(std::begin(keys), std::end(keys),
                                    [&](const KeyPair& pair) { return pair.key == key; });
    return found == std::end(keys) ? 0 : found->virtualKey;
}

Qt::Key toolkitKeyOf(int virtualKey) {
    if (virtualKey >= VK_F1 && virtualKey < VK_F1 + 24)
        return static_cast<Qt::Key>(Qt::Key_F1 + virtualKey - VK_F1);
    const auto found = std::find_if(std::begin(keys), std::end(keys), [&](const KeyPair& pair) {
        return pair.virtualKey == virtualKey;
    });
    return found == std::end(keys) ? static_cast<Qt::Key>(virtualKey) : found->key;
}

bool Control::takeEvent(QEvent& event) {
    // Without a handle there is no procedure to ask, so the widget handles the event itself.
    if (!record.handle)
        return false;
    switch (event.type()) {
        case QEvent::Paint:
            return takePaint(event);
        case QEvent::KeyPress:
        case QEvent::KeyRelease:
            return takeKey(static_cast<QKeyEvent&>(event));
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonRelease:
        case QEvent::MouseButtonDblClick:
        case QEvent::MouseMove:
        case QEvent::Wheel:
            return takeMouse(event);
        // The focus events are only reported: false lets the widget handle them too.
        case QEvent::FocusIn:
            focusArrived(record);
            return false;
        case QEvent::FocusOut:
            focusLeft(record, static_cast<QFocusEvent&>(event).reason());
            return false;
        case QEvent::QueryWhatsThis:
            event.setAccepted(true);
            return true;
        case QEvent::WhatsThis:
            sendHelp(record, static_cast<QHelpEvent&>(event).globalPos());
            return true;
        default:
            return false;
    }
}

void Control::sendEvent(UINT message, WPARAM wParam, LPARAM lParam, QEvent& event) {
    // A procedure can cause another event while this one is pending; the pair saved here restores
    // the outer one. Restoring it also drops an event that the procedure kept, so no later message
    // can pick it up.
    const auto before = std::make_pair(pendingMessage_, pendingEvent_);
    pendingMessage_ = message;
    pendingEvent_ = &event;
    record.send(message, wParam, lParam);
    std::tie(pendingMessage_, pendingEvent_) = before;
    // What a window leaves climbs to its parent as a message, never as an event.
    event.accept();
}

bool Control::takeKey(QKeyEvent& event) {
    // A modal dialog blocks the whole window of its owner, where the keyboard may still be.
    if (!record.takesInput() || !record.topLevel().takesInput())
        return true;
    const int key = virtualKeyOf(event);
    const bool isPress = event.type() == QEvent::KeyPress;
    if (isPress && takeDialogKey(record, event)) {
        event.accept();
        return true;
    }
    const bool withAlt = event.modifiers() & Qt::AltModifier;
    // The low part is a repeat count of 1, 0x20000000 marks Alt, and a release sets the two top
    // bits, previous state and transition.
    const LPARAM details =
        1 | static_cast<LPARAM>(isPress ? 0 : 0xC0000000) | (withAlt ? 0x20000000 : 0);
    if (!isPress) {
        sendEvent(withAlt ? WM_SYSKEYUP : WM_KEYUP, static_cast<WPARAM>(key), details, event);
        return true;
    }
    const QString written = event.text();
    // Delete writes no character on this system.
    const bool writes = !written.isEmpty() && key != VK_DELETE;
    const UINT message = withAlt ? WM_SYSKEYDOWN : WM_KEYDOWN;
    // The event goes with the message at which the widget shall write: WM_CHAR for a control that
    // takes characters, otherwise the key message. The other message goes alone, and passInput
    // doesn't let a letter through twice.
    if (!writes || !takesCharacters())
        sendEvent(message, static_cast<WPARAM>(key), details, event);
    else
        record.send(message, static_cast<WPARAM>(key), details);
    // The procedure may have destroyed the window during the key message.
    if (!writes || !record.handle)
        return true;
    if (!takesCharacters()) {
        record.send(WM_CHAR, written.front().unicode(), details);
        return true;
    }
    // The event holds the whole text; only its last unit carries it.
    for (qsizetype i = 0; i + 1 < written.size(); ++i)
        record.send(WM_CHAR, written[i].unicode(), details);
    sendEvent(WM_CHAR, written.back().unicode(), details, event);
    return true;
}

bool Control::takeMouse(QEvent& event) {
    auto& input = static_cast<QSinglePointEvent&>(event);
    const QPoint screenPoint = input.globalPosition().toPoint();
    const bool isWheel = event.type() == QEvent::Wheel;
    const UINT message = isWheel ? WM_MOUSEWHEEL : mouseMessage(event.type(), input.button());
    // The toolkit turns sideways with Alt.
    const QPoint turned = isWheel ? static_cast<QWheelEvent&>(event).angleDelta() : QPoint();
    // One notch towards the user is -120, which travels as 0xFF88; GET_WHEEL_DELTA_WPARAM makes
    // -120 of it again.
    const WORD delta = static_cast<WORD>(turned.y() ? turned.y() : turned.x());

    MOUSEHOOKSTRUCTEX details{};
    details.pt = {screenPoint.x(), screenPoint.y()};
    details.hwnd = record.handle;
    details.mouseData = MAKELONG(0, delta);
    event.accept();
    // Hooks see the message before it's settled which window gets it, and one of them may destroy
    // this window.
    if (callMouseHooks(message, details) || !record.handle)
        return true;

    Window* target = &record;
    if (!record.topLevel().takesInput())
        return true;
    // Clicks on a disabled control, or through a label, reach the window below.
    if (!record.takesInput() || isTransparent())
        target = windowAt(screenPoint);
    if (!target || !target->takesInput())
        return true;
    const WPARAM pressed = pressedKeys(input.buttons(), input.modifiers());
    if (isWheel) {
        // The wheel's message carries screen coordinates, the others below carry those of the
        // target's client area.
        const WPARAM wParam = MAKEWPARAM(static_cast<WORD>(pressed), delta);
        if (target == &record)
            sendEvent(message, wParam, packPoint(screenPoint), event);
        else
            target->send(message, wParam, packPoint(screenPoint));
        return true;
    }
    if (message == WM_MOUSEMOVE)
        askCursor(*target, message);
    const LPARAM lParam = packPoint(target->fromScreen(screenPoint));
    // Another target gets the message alone, because the event belongs to this widget; its
    // passInput builds an event of its own.
    if (target == &record)
        sendEvent(message, pressed, lParam, event);
    else
        target->send(message, pressed, lParam);
    return true;
}

void Control::takeOverFocus() {
    const Qt::FocusPolicy policy = widget().focusPolicy();
    // Strong focus becomes Tab focus, click focus alone becomes none; passInput then moves the
    // focus at WM_LBUTTONDOWN or WM_RBUTTONDOWN. A widget with a focus proxy keeps its policy.
    takesFocusByClick_ = policy & Qt::ClickFocus && !widget().focusProxy();
    if (takesFocusByClick_)
        widget().setFocusPolicy(policy & Qt::TabFocus ? Qt::TabFocus : Qt::NoFocus);
}

// What a window can't scroll may be the parent's to scroll.
void Control::climb(const QEvent& event, UINT message, WPARAM wParam, LPARAM lParam) {
    // A widget that scrolled has accepted the event, and then the message stops here.
    if (event.type() == QEvent::Wheel && !event.isAccepted() && record.isChild())
        record.parent->send(message, wParam, lParam);
}

bool Control::passInput(UINT message, WPARAM wParam, LPARAM lParam) {
    const bool isClick = message == WM_LBUTTONDOWN || message == WM_RBUTTONDOWN;
    if (isClick && takesFocusByClick_ && record.handle && record.takesInput())
        moveFocus(&record, Qt::MouseFocusReason);
    if (pendingEvent_ && pendingMessage_ == message) {
        // Cleared before the widget gets it, so that the same message sent again from within
        // builds a new event instead.
        QEvent& event = *std::exchange(pendingEvent_, nullptr);
        passToWidget(event);
        climb(event, message, wParam, lParam);
        return true;
    }
    const auto modifiers = QGuiApplication::keyboardModifiers();
    if (const auto mouse = mouseInput(message)) {
        const QPoint screenPoint = record.toScreen({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
        const QPointF point = surface().mapFromGlobal(screenPoint);
        const auto pressed = wParam & MK_LBUTTON ? Qt::LeftButton : Qt::NoButton;
        QMouseEvent event(mouse->type, point, point, screenPoint, mouse->button, pressed,
                          modifiers);
        passToWidget(event);
        return true;
    }
    switch (message) {
        case WM_KEYDOWN:
        case WM_KEYUP: {
            // Keys that print lie below Key_Escape, whose code is 0x01000000. Return and Backspace
            // lie above it but also come as WM_CHAR, with \r and \b.
            const Qt::Key key = toolkitKeyOf(static_cast<int>(wParam));
            // Keys that write are for WM_CHAR, which code sends itself.
            if (takesCharacters() &&
                (key < Qt::Key_Escape || key == Qt::Key_Return || key == Qt::Key_Backspace))
                return true;
            QKeyEvent event(message == WM_KEYDOWN ? QEvent::KeyPress : QEvent::KeyRelease, key,
                            modifiers);
            passToWidget(event);
            return true;
        }
        case WM_CHAR: {
            if (!takesCharacters())
                return true;
            const QChar character(static_cast<char16_t>(wParam));
            // An 'a' becomes Key_A with the text "a", since the toolkit numbers letters by their
            // capitals.
            const Qt::Key key = character == u'\b' ? Qt::Key_Backspace
                                : character == u'\r'
                                    ? Qt::Key_Return
                                    : static_cast<Qt::Key>(character.toUpper().unicode());
            QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, QString(character));
            passToWidget(event);
            return true;
        }
        case WM_MOUSEWHEEL: {
            const QPoint screenPoint(GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam));
            QWheelEvent event(surface().mapFromGlobal(screenPoint), screenPoint, {},
                              {0, GET_WHEEL_DELTA_WPARAM(wParam)}, Qt::NoButton, modifiers,
                              Qt::NoScrollPhase, false);
            passToWidget(event);
            climb(event, message, wParam, lParam);
            return true;
        }
        default:
            return false;
    }
}

}  // namespace platform
