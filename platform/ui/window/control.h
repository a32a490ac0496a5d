// What a window shows: a widget of the toolkit, and its class's answers to messages.
//
// An event of the widget becomes a message that goes through the window's own procedure, which the
// driver may have replaced, and comes back to the class's answer. Only there the widget gets the
// event. What the driver keeps for itself never reaches it, and a message that was sent by code
// does the same as the event.
#pragma once

#include <QCursor>
#include <QEvent>
#include <QPainter>
#include <QWidget>
#include <utility>

#include "ui/window/window.h"

class QKeyEvent;
class QPaintEvent;

namespace platform {

class Control {
public:
    explicit Control(Window& owner) : record(owner) {}
    virtual ~Control();
    Control(const Control&) = delete;
    Control& operator=(const Control&) = delete;

    virtual QWidget& widget() = 0;
    // The part of the widget that the mouse and painting go to.
    virtual QWidget& surface() { return widget(); }

    // The procedure of the window's class. This one knows what all windows do.
    virtual LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam);

    virtual std::u16string shownText() const { return record.text; }
    virtual void showText(const std::u16string& text) { record.text = text; }
    virtual void useFont(const QFont& font);
    // The place that a window takes when it was given this one.
    virtual QRect fitPlace(const QRect& place) { return place; }
    // In the parent widget, or on the screen without the frame.
    virtual void useArea(const QRect& area) { widget().setGeometry(area); }
    // From then on a click moves the keyboard only when its message reaches the control.
    void takeOverFocus();
    // The window's style was changed; `changed` holds the bits that differ.
    virtual void styleChanged(DWORD /*changed*/) {}
    // Widgets that mouse clicks fall through, as through labels and group boxes.
    virtual bool isTransparent() const { return false; }

    // Whether painting must become a message even while the class's own procedure is in force.
    virtual bool paintsByMessage() const { return false; }
    void useCursor(const QCursor& cursor);
    // The area that is being painted; null at other times.
    const QPaintEvent* painting() const { return painting_; }

    Window& record;

protected:
    // Sends the event as a message. False for one that is no message: it's the widget's own.
    bool takeEvent(QEvent& event);
    // Hands the widget an event, past all procedures.
    virtual void passToWidget(QEvent& event) = 0;
    // Whether a key that writes comes to the widget with WM_CHAR, not already with WM_KEYDOWN.
    virtual bool takesCharacters() const { return false; }

private:
    void sendEvent(UINT message, WPARAM wParam, LPARAM lParam, QEvent& event);
    bool takeMouse(QEvent& event);
    // Lets the window below the mouse choose another cursor.
    void askCursor(Window& target, UINT message);
    bool takeKey(QKeyEvent& event);
    bool takePaint(QEvent& event);
    void climb(const QEvent& event, UINT message, WPARAM wParam, LPARAM lParam);
    // Hands the widget the event that a message stands for. False for messages that are no input.
    bool passInput(UINT message, WPARAM wParam, LPARAM lParam);

    // The event on its way through the procedures, for the one message that it became.
    UINT pendingMessage_ = 0;
    QEvent* pendingEvent_ = nullptr;
    const QPaintEvent* painting_ = nullptr;
    bool takesFocusByClick_ = false;
    bool hasOtherCursor_ = false;
    QCursor ownCursor_;
};

template <class Widget>
class ControlOf : public Widget, public Control {
public:
    template <class... Arguments>
    explicit ControlOf(Window& owner, Arguments&&... arguments)
        : Widget(std::forward<Arguments>(arguments)...), Control(owner) {}

    QWidget& widget() final { return *this; }

protected:
    bool event(QEvent* event) override { return takeEvent(*event) || Widget::event(event); }
    void passToWidget(QEvent& event) override { Widget::event(&event); }
    // The order of the windows decides, not the one in which widgets were made.
    bool focusNextPrevChild(bool) override { return false; }
    // Otherwise texts of mixed scripts are ordered as in the rest of the application.
    void initPainter(QPainter* painter) const override {
        Widget::initPainter(painter);
        painter->setLayoutDirection(this->layoutDirection());
    }
};

// For widgets that scroll: their content is a widget of its own.
template <class Widget>
class ScrollingControlOf : public ControlOf<Widget> {
public:
    using ControlOf<Widget>::ControlOf;

    QWidget& surface() override { return *this->viewport(); }

protected:
    bool event(QEvent* event) override {
        return event->type() == QEvent::Paint ? Widget::event(event)
                                              : ControlOf<Widget>::event(event);
    }
    bool viewportEvent(QEvent* event) override {
        return this->takeEvent(*event) || Widget::viewportEvent(event);
    }
    void passToWidget(QEvent& event) override {
        if (isOfContent(event.type()))
            Widget::viewportEvent(&event);
        else
            Widget::event(&event);
    }

private:
    static bool isOfContent(QEvent::Type type) {
        switch (type) {
            case QEvent::Paint:
            case QEvent::MouseButtonPress:
            case QEvent::MouseButtonRelease:
            case QEvent::MouseButtonDblClick:
            case QEvent::MouseMove:
            case QEvent::Wheel:
            case QEvent::ContextMenu:
                return true;
            default:
                return false;
        }
    }
};

// A class of windows. Objects of this type at namespace scope make it known.
struct WindowClass {
    using Maker = std::unique_ptr<Control> (*)(Window& window, QWidget* parent);

    // One that programs don't know is for the platform's own windows.
    WindowClass(const char16_t* className, Maker makeControl, bool isKnown = true);
    // Null for a name that no class has.
    static const WindowClass* find(std::u16string_view name);

    const char16_t* const name;
    const Maker make;
};

// The procedure that windows of every class start with.
LRESULT controlProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam);

}  // namespace platform
