/*
 * Works a program's windows as a person would: finds them by title, text or number, clicks, types,
 * turns the wheel, and reads back names, tips and pixels. A handle becomes a widget through
 * Window::find, and an unknown one makes a call do nothing or return an empty result. Mouse and
 * keys go to a whole top-level window, and the toolkit passes them on to the widget at that point
 * or with the focus. After clicks, keys and wheel turns, letWindowsWork handles the queued events,
 * so that their effects can be seen on return.
 */
#include <platform/person.h>

#include <QAbstractItemView>
#include <QAccessible>
#include <QApplication>
#include <QComboBox>
#include <QHeaderView>
#include <QHelpEvent>
#include <QTabBar>
#include <QToolTip>
#include <QWheelEvent>
#include <QWindow>

#include "ui/controls/text.h"
#include "ui/gdi/colours.h"
#include "ui/window/control.h"
#include "ui/window/input.h"

// Where the toolkit takes what the desktop reports; its own test library uses them, too.
Q_GUI_EXPORT void qt_handleMouseEvent(QWindow* window, const QPointF& local, const QPointF& global,
                                      Qt::MouseButtons state, Qt::MouseButton button,
                                      QEvent::Type type, Qt::KeyboardModifiers modifiers,
                                      int timestamp);
Q_GUI_EXPORT bool qt_handleKeyEvent(QWindow* window, QEvent::Type type, int key,
                                    Qt::KeyboardModifiers modifiers, const QString& text,
                                    bool isRepeated, ushort count);

namespace platform {
namespace {

// Milliseconds, shared by the mouse events and only ever raised; the toolkit tells double clicks
// by the gaps.
int inputTime = 0;

QWidget* widgetOf(HWND handle) {
    const Window* window = Window::find(handle);
    return window ? &window->control->widget() : nullptr;
}

void press(QWidget& widget, QPoint point, int times = 1) {
    QWindow* window = widget.window()->windowHandle();
    if (!window)
        return;
    const QPoint local = widget.mapTo(widget.window(), point);
    const QPoint global = widget.mapToGlobal(point);
    const auto send = [&](Qt::MouseButtons state, Qt::MouseButton button, QEvent::Type type) {
        inputTime += 10;
        qt_handleMouseEvent(window, local, global, state, button, type, Qt::NoModifier, inputTime);
        letWindowsWork();
    };
    // Long after the last click, so that two of them are no double click.
    inputTime += 1000;
    // A click may close the window and delete the widget. Then target turns null and nothing more
    // is sent to window, which may be gone as well.
    const QPointer<QWidget> target = &widget;
    send(Qt::NoButton, Qt::NoButton, QEvent::MouseMove);
    // With inputTime at 0 and two times, the presses come at 1020 and 1040, close enough for a
    // double click. Two calls would lie more than a second apart.
    for (int i = 0; i < times && target; ++i) {
        send(Qt::LeftButton, Qt::LeftButton, QEvent::MouseButtonPress);
        if (target)
            send(Qt::NoButton, Qt::LeftButton, QEvent::MouseButtonRelease);
    }
}

void sendKey(Qt::Key key, Qt::KeyboardModifiers modifiers, const QString& text) {
    // The focus is looked up for each half, since the press may open or close a window.
    for (auto type : {QEvent::KeyPress, QEvent::KeyRelease})
        if (QWindow* window = QGuiApplication::focusWindow()) {
            qt_handleKeyEvent(window, type, key, modifiers, text, false, 1);
            letWindowsWork();
        }
}

QString writtenBy(int virtualKey) {
    switch (virtualKey) {
        case VK_BACK:
            return QStringLiteral("\b");
        case VK_TAB:
            return QStringLiteral("\t");
        case VK_RETURN:
            return QStringLiteral("\r");
        case VK_ESCAPE:
            return QStringLiteral("\x1b");
        case VK_DELETE:
            return QStringLiteral("\x7f");
        default:
            // Letters and digits have their character codes as key codes, with letters in upper
            // case. The codes between the blank and '0' are keys such as VK_LEFT, 37, which would
            // otherwise write '%'.
            return virtualKey >= VK_SPACE && virtualKey < 'Z' + 1 &&
                           (virtualKey == VK_SPACE || virtualKey >= '0')
                       ? QString(QChar(virtualKey)).toLower()
                       : QString();
    }
}

std::u16string nameOf(QWidget* widget) {
    QAccessibleInterface* reader = QAccessible::queryAccessibleInterface(widget);
    if (!reader)
        return {};
    const auto labels = reader->relations(QAccessible::Label);
    // A label that stands for the widget names it before its own text does.
    const QAccessibleInterface* named = labels.isEmpty() ? reader : labels.front().first;
    return named->text(QAccessible::Name).toStdU16String();
}

// Searches depth first: a row's inner rows come before the next row, and the first match wins.
// Only column 0 is compared.
QModelIndex findEntry(const QAbstractItemModel& model, const QString& text,
                      const QModelIndex& parent = {}) {
    for (int row = 0; row < model.rowCount(parent); ++row) {
        const QModelIndex index = model.index(row, 0, parent);
        if (index.data().toString() == text)
            return index;
        if (const QModelIndex inner = findEntry(model, text, index); inner.isValid())
            return inner;
    }
    return {};
}

// Searches depth first and leaves out a hidden window with all its children. outer itself is not
// matched.
template <class Matches>
Window* findWithin(const Window& outer, const Matches& matches) {
    for (Window* window : outer.children) {
        if (!window->isVisible())
            continue;
        if (matches(*window))
            return window;
        if (Window* found = findWithin(*window, matches))
            return found;
    }
    return nullptr;
}

template <class Matches>
HWND findShown(HWND handle, const Matches& matches) {
    const Window* outer = Window::find(handle);
    const Window* found = outer ? findWithin(*outer, matches) : nullptr;
    return found ? found->handle : nullptr;
}

}  // namespace

HWND findWindow(std::u16string_view title) {
    for (const Window* window : Window::topLevels())
        if (window->isVisible() && window->control->shownText() == title)
            return window->handle;
    return nullptr;
}

HWND findControl(HWND window, std::u16string_view text) {
    const QString wanted = QString::fromUtf16(text.data(), static_cast<qsizetype>(text.size()));
    return findShown(window, [&](const Window& control) {
        const std::u16string shown = textOf(control.handle);
        return shown == text || withoutAccessKey(shown) == wanted;
    });
}

HWND findControl(HWND window, int id) {
    return findShown(
        window, [&](const Window& control) { return control.id == static_cast<UINT_PTR>(id); });
}

std::u16string textOf(HWND window) {
    // One more for the closing zero: "Open" gets 5 units, and the resize below cuts it back to the
    // 4 copied.
    std::u16string text(static_cast<std::size_t>(GetWindowTextLengthW(window)) + 1, 0);
    text.resize(static_cast<std::size_t>(
        GetWindowTextW(window, text.data(), static_cast<int>(text.size()))));
    return text;
}

void click(HWND control) {
    if (QWidget* widget = widgetOf(control))
        press(*widget, widget->rect().center());
}

void click(HWND control, POINT point) {
    if (const Window* window = Window::find(control)) {
        QWidget& widget = window->control->widget();
        // The point counts from the window's own origin, which need not be the widget's corner, so
        // it goes by way of the screen.
        press(widget, widget.mapFromGlobal(window->toScreen({point.x, point.y})));
    }
}

void doubleClick(HWND control) {
    if (QWidget* widget = widgetOf(control))
        press(*widget, widget->rect().center(), 2);
}

void turnWheel(HWND control, int notches) {
    QWidget* widget = widgetOf(control);
    QWindow* window = widget ? widget->window()->windowHandle() : nullptr;
    if (!window)
        return;
    const QPoint point = widget->rect().center();
    // WHEEL_DELTA is 120, so 2 notches give an angle of 240; negative ones turn towards the
    // person.
    QWheelEvent event(widget->mapTo(widget->window(), point), widget->mapToGlobal(point), {},
                      {0, notches * WHEEL_DELTA}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase,
                      false);
    QCoreApplication::sendEvent(window, &event);
    letWindowsWork();
}

void closeByTitleBar(HWND handle) {
    const QWidget* widget = widgetOf(handle);
    // The widget's own window is asked for, not that of its top level, so that the handle of a
    // control inside doesn't close the whole window.
    if (QWindow* window = widget ? widget->windowHandle() : nullptr) {
        QCloseEvent event;
        QCoreApplication::sendEvent(window, &event);
        letWindowsWork();
    }
}

void pressKey(int virtualKey, Modifiers modifiers) {
    Qt::KeyboardModifiers held;
    held.setFlag(Qt::ShiftModifier, modifiers.shift);
    held.setFlag(Qt::ControlModifier, modifiers.control);
    held.setFlag(Qt::AltModifier, modifiers.alt);
    // A letter with Control held is a command and must not reach an edit field as text.
    const bool writes = !modifiers.control;
    sendKey(toolkitKeyOf(virtualKey), held, writes ? writtenBy(virtualKey) : QString());
}

void typeText(std::u16string_view text) {
    // Each UTF-16 unit is a key press of its own. The toolkit's key codes for letters are the
    // upper-case ones, so 'a' goes as Key_A with the text "a".
    for (char16_t unit : text)
        sendKey(static_cast<Qt::Key>(QChar(unit).toUpper().unicode()), Qt::NoModifier, QChar(unit));
}

std::u16string readNameAloud() {
    return nameOf(QApplication::focusWidget());
}

std::u16string readNameAloud(HWND control) {
    QAccessible::setActive(true);
    letWindowsWork();
    QWidget* widget = widgetOf(control);
    // A widget that passes its focus on is read as the one that gets it.
    while (widget && widget->focusProxy())
        widget = widget->focusProxy();
    return nameOf(widget);
}

// Picks a tab, or an entry of a combo box, list or tree, by its exact text and tells whether it
// was there. The control may also merely hold the box or view.
bool choose(HWND control, std::u16string_view entry) {
    QWidget* widget = widgetOf(control);
    const QString text = QString::fromUtf16(entry.data(), static_cast<qsizetype>(entry.size()));
    if (auto* tabs = qobject_cast<QTabBar*>(widget)) {
        for (int i = 0; i < tabs->count(); ++i)
            if (tabs->tabText(i) == text) {
                press(*tabs, tabs->tabRect(i).center());
                return true;
            }
        return false;
    }
    if (widget && !qobject_cast<QComboBox*>(widget))
        if (auto* inner = widget->findChild<QComboBox*>())
            widget = inner;
    auto* box = qobject_cast<QComboBox*>(widget);
    if (box)
        press(*box, box->rect().center());
    auto* view = box ? box->view() : qobject_cast<QAbstractItemView*>(widget);
    if (!view && widget)
        for (auto* inner : widget->findChildren<QAbstractItemView*>())
            if (inner->isVisible() && !qobject_cast<QHeaderView*>(inner))
                view = inner;
    const QModelIndex index = view ? findEntry(*view->model(), text) : QModelIndex();
    if (!index.isValid()) {
        // The list that was opened above is still open.
        if (box)
            pressKey(VK_ESCAPE);
        return false;
    }
    // Scrolling comes first: visualRect below depends on it, and a place outside the viewport
    // can't be clicked.
    view->scrollTo(index);
    press(*view->viewport(), view->visualRect(index).center());
    return true;
}

std::u16string restMouse(HWND control, POINT point) {
    const Window* window = Window::find(control);
    if (!window)
        return {};
    // The one before would stay for a while.
    for (QWidget* widget : QApplication::topLevelWidgets())
        if (widget->inherits("QTipLabel"))
            delete widget;
    const QPoint place = window->toScreen({point.x, point.y});
    QWidget& surface = window->control->surface();
    QHelpEvent event(QEvent::ToolTip, surface.mapFromGlobal(place), place);
    QCoreApplication::sendEvent(&surface, &event);
    return QToolTip::text().toStdU16String();
}

// Handles what is queued by now and doesn't wait for more, such as a timer not yet due.
void letWindowsWork() {
    QCoreApplication::processEvents();
}

bool savePicture(HWND window, const std::string& file) {
    QWidget* widget = widgetOf(window);
    return widget && widget->grab().save(QString::fromStdString(file));
}

// Black, 0, also stands for an unknown window. Each call draws the whole widget anew.
COLORREF pixelOf(HWND window, POINT point) {
    QWidget* widget = widgetOf(window);
    return widget ? colorRefOf(widget->grab().toImage().pixel(point.x, point.y)) : 0;
}

}  // namespace platform
