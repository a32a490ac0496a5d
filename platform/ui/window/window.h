// A window: its place among the others, its procedures, and the control that a person sees.
#pragma once

#include <winuser.h>

#include <QRect>
#include <memory>
#include <string>
#include <vector>

class QWidget;

namespace platform {

class Control;
struct WindowClass;

class Window {
public:
    Window(const WindowClass& windowClass, const CREATESTRUCTW& values);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Null, with the last error set, for a dead handle and on a thread that has no windows.
    static Window* find(HWND handle);
    // The one that the toolkit's widget or one of its inner parts belongs to.
    static Window* of(const QWidget* widget);
    static const std::vector<Window*>& topLevels();

    // Goes through the window's own procedure, as every message does.
    LRESULT send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0);
    // Tells the parent what happened in this control: WM_COMMAND with a notification code.
    void notifyParent(WORD code);
    // WM_NOTIFY. Fills the header; the rest of the record is the caller's.
    LRESULT notifyParent(NMHDR& header, UINT code);

    bool isChild() const { return style & WS_CHILD; }
    bool isVisible() const { return style & WS_VISIBLE; }
    // A disabled window keeps input from its children, too.
    bool takesInput() const;
    bool isRightToLeft() const { return extendedStyle & WS_EX_LAYOUTRTL; }
    bool isWithin(const Window& other) const;
    Window& topLevel();
    Window* childWithId(UINT_PTR id) const;

    // Moves and resizes the widget, too, and tells the window.
    void setPlace(const QRect& newPlace);
    // On the screen, with the frame.
    QRect screenRect() const;
    // The part within the frame and the edges.
    QRect clientOnScreen() const;
    QSize clientSize() const;
    // Points of the client area count from its leading edge, which is the right one in a window
    // that is read from right to left.
    QPoint toScreen(QPoint point) const;
    QPoint fromScreen(QPoint point) const;

    HWND handle = nullptr;
    const WindowClass& windowClass;
    WNDPROC procedure;
    HINSTANCE instance;
    // Of a child the window that it lies in, of others the one that they belong to.
    Window* parent = nullptr;
    // The upper ones first.
    std::vector<Window*> children;
    UINT_PTR id = 0;
    DWORD style;
    DWORD extendedStyle;
    LONG_PTR userData = 0;
    std::u16string text;
    HFONT font = nullptr;
    // In the parent's client area, or on the screen.
    QRect place;

    // Of dialogs; any window that takes a dialog's messages can hold a result.
    LONG_PTR messageResult = 0;
    DLGPROC dialogProcedure = nullptr;
    LONG_PTR dialogData = 0;

    std::unique_ptr<Control> control;
    // How many window procedures were running when the window, or the first of those within it, was
    // made.
    int depth;
};

// Marks that code of the driver's or the host's runs, called by a window.
class ProcedureCall {
public:
    ProcedureCall() { ++depth_; }
    ~ProcedureCall() { --depth_; }
    ProcedureCall(const ProcedureCall&) = delete;
    ProcedureCall& operator=(const ProcedureCall&) = delete;

    static int depth() { return depth_; }

private:
    static int depth_;
};

// Deletes the widgets of destroyed windows that nothing on the stack can know any more. Called
// where the toolkit itself is not at work with one: between two events, and outside of all
// procedures.
void deleteDeadWindows();

}  // namespace platform
