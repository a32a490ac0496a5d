// A view that is a part of a control: what comes to it is the control's.
#pragma once

#include <QEvent>
#include <QHelpEvent>

namespace platform {

class ViewOwner {
public:
    virtual ~ViewOwner() = default;
    // False for an event that the view keeps.
    virtual bool takeFromView(QEvent& event) = 0;
};

class InnerView {
public:
    virtual ~InnerView() = default;
    // Hands the view an event that came to it before.
    virtual void pass(QEvent& event) = 0;
};

template <class View>
class InnerViewOf : public View, public InnerView {
public:
    InnerViewOf(ViewOwner& owner, QWidget* parent) : View(parent), owner_(owner) {}

    void pass(QEvent& event) override {
        switch (event.type()) {
            case QEvent::Paint:
            case QEvent::MouseButtonPress:
            case QEvent::MouseButtonRelease:
            case QEvent::MouseButtonDblClick:
            case QEvent::MouseMove:
            case QEvent::Wheel:
            case QEvent::ToolTip:
                View::viewportEvent(&event);
                return;
            default:
                View::event(&event);
        }
    }

protected:
    bool event(QEvent* event) override {
        return (event->type() != QEvent::Paint && owner_.takeFromView(*event)) ||
               View::event(event);
    }
    bool viewportEvent(QEvent* event) override {
        return owner_.takeFromView(*event) || View::viewportEvent(event);
    }
    bool focusNextPrevChild(bool) override { return false; }

private:
    ViewOwner& owner_;
};

}  // namespace platform
