// A pair of arrows that counts, mostly for the field beside it.
#include <commctrl.h>

#include <QBasicTimer>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QStyleOption>
#include <QStylePainter>
#include <QTimerEvent>
#include <algorithm>

#include "ui/window/control.h"

namespace platform {
namespace {

// Answers the up-down messages and paints itself as the far end of a Qt spin box. Mouse, repeat
// timer and the field's arrow keys all end in step(), which asks the parent before the position
// changes. The field is held as a handle and looked up again at each use, so a handle that no
// longer finds a window is passed over.
class UpDown : public ControlOf<QWidget> {
public:
    UpDown(Window& owner, QWidget* parent) : ControlOf(owner, parent) {}

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        switch (message) {
            case UDM_SETBUDDY:
                return reinterpret_cast<LRESULT>(setBuddy(reinterpret_cast<HWND>(wParam)));
            case UDM_GETBUDDY:
                return reinterpret_cast<LRESULT>(buddy_);
            case UDM_SETRANGE32:
                // The ends are kept in the order given, even with the larger one first, because
                // step() reads the counting direction from that order.
                first_ = static_cast<int>(wParam);
                last_ = static_cast<int>(lParam);
                return 0;
            case UDM_SETPOS32:
                // The old position is the answer. A new one outside the range moves to the nearer
                // end: with 100 and 0 as ends, 150 becomes 100.
                return std::exchange(position_, limited(lParam));
            case UDM_GETPOS32:
                return position_;
            default:
                return ControlOf::answer(message, wParam, lParam);
        }
    }

protected:
    void paintEvent(QPaintEvent*) override {
        // The far end of the toolkit's own box for numbers, whose field would lie before it.
        QStyleOptionSpinBox option;
        option.initFrom(this);
        // The box is three times as wide as this widget, which shows only its last third: at a
        // width of 17 it starts at -34 and is 51 wide. From right to left the arrows are at the
        // left end, so the box grows the other way. The extra pixel above and below puts its upper
        // and lower edges outside the widget.
        option.rect = isRightToLeft() ? rect().adjusted(0, -1, 2 * width(), 1)
                                      : rect().adjusted(-2 * width(), -1, 0, 1);
        option.frame = true;
        option.subControls =
            QStyle::SC_SpinBoxFrame | QStyle::SC_SpinBoxUp | QStyle::SC_SpinBoxDown;
        option.stepEnabled = QAbstractSpinBox::StepUpEnabled | QAbstractSpinBox::StepDownEnabled;
        if (pressed_) {
            option.activeSubControls = pressed_ > 0 ? QStyle::SC_SpinBoxUp : QStyle::SC_SpinBoxDown;
            option.state |= QStyle::State_Sunken;
        }
        QStylePainter(this).drawComplexControl(QStyle::CC_SpinBox, option);
    }
    void mousePressEvent(QMouseEvent* event) override {
        if (event->button() != Qt::LeftButton)
            return;
        if (Window* buddy = buddy_ ? Window::find(buddy_) : nullptr; buddy && buddy->takesInput())
            SetFocus(buddy_);
        pressed_ = half(1).contains(event->pos()) ? 1 : -1;
        constexpr int delay = 400;
        // The timer runs before the first step is made. step() comes last because it calls the
        // program, which may destroy the window, and nothing here is touched afterwards.
        repetition_.start(delay, this);
        update();
        step(pressed_);
    }
    void mouseReleaseEvent(QMouseEvent*) override {
        pressed_ = 0;
        repetition_.stop();
        update();
    }
    void timerEvent(QTimerEvent* event) override {
        if (event->timerId() != repetition_.timerId())
            return QWidget::timerEvent(event);
        constexpr int interval = 60;
        // The first shot comes after 400 ms and each later one after 60, so a held arrow steps at
        // 0, 400, 460 and 520 ms. The repetition ends when the window is gone or takes no input.
        repetition_.start(interval, this);
        if (!record.handle || !record.takesInput())
            repetition_.stop();
        else
            step(pressed_);
    }
    // The field's up and down keys count, too.
    bool eventFilter(QObject* object, QEvent* event) override {
        // This sees the field's events before the field does, once setBuddy() has installed it.
        // Returning true keeps the two keys from the field.
        if (event->type() == QEvent::KeyPress && record.handle && record.takesInput()) {
            const int key = static_cast<QKeyEvent*>(event)->key();
            if (key == Qt::Key_Up || key == Qt::Key_Down) {
                step(key == Qt::Key_Up ? 1 : -1);
                return true;
            }
        }
        return QWidget::eventFilter(object, event);
    }

private:
    QRect half(int direction) const {
        // With an odd height the lower half gets the spare pixel: 21 is split into 10 and 11.
        const int upper = height() / 2;
        return direction > 0 ? QRect(0, 0, width(), upper)
                             : QRect(0, upper, width(), height() - upper);
    }

    int limited(LPARAM position) const {
        // std::clamp needs its lower bound first, but first_ may be the larger end. The value is
        // compared as LPARAM, before it is narrowed to int.
        const auto [low, high] = std::minmax(first_, last_);
        return static_cast<int>(std::clamp<LPARAM>(position, low, high));
    }

    // The program may refuse a step, or count by itself.
    void step(int direction) {
        NMUPDOWN change{};
        change.iPos = position_;
        // A range that runs backwards counts down with the upper arrow.
        change.iDelta = first_ <= last_ ? direction : -direction;
        // The parent reaches the whole structure through its header, so whatever it writes to iPos
        // or iDelta is what counts here. With the range 100 to 0, the upper arrow at 5 proposes -1
        // and leads to 4. An answer other than 0 keeps the old position.
        if (record.notifyParent(change.hdr, UDN_DELTAPOS) == 0 && record.handle)
            position_ = limited(LPARAM{change.iPos} + change.iDelta);
    }

    // The arrows take their room from the field that they stand beside.
    HWND setBuddy(HWND handle) {
        // The former field must lose the filter, or its arrow keys would go on counting here.
        if (Window* before = buddy_ ? Window::find(buddy_) : nullptr)
            before->control->widget().removeEventFilter(this);
        const HWND previous = std::exchange(buddy_, handle);
        Window* buddy = handle ? Window::find(handle) : nullptr;
        if (!buddy)
            return previous;
        if (record.style & UDS_ARROWKEYS)
            buddy->control->widget().installEventFilter(this);
        // A field at x 10 that is 100 wide, with arrows of 17, shrinks to 83 and the arrows stand
        // at x 93. Its place is copied first, since setPlace() changes it, and the arrows are
        // never wider than the field.
        if (record.style & UDS_ALIGNRIGHT) {
            const QRect field = buddy->place;
            const int arrows = std::min(GetSystemMetrics(SM_CXVSCROLL), field.width());
            buddy->setPlace(field.adjusted(0, 0, -arrows, 0));
            record.setPlace(
                QRect(field.x() + field.width() - arrows, field.y(), arrows, field.height()));
        }
        return previous;
    }

    HWND buddy_ = nullptr;
    // The system counts from 100 down to 0 when a program sets nothing else.
    int first_ = 100;
    int last_ = 0;
    int position_ = 0;
    // 1 while the upper arrow is held, -1 for the lower one, 0 for neither.
    int pressed_ = 0;
    QBasicTimer repetition_;
};

const WindowClass upDownClass(u"msctls_updown32", [](Window& window, QWidget* parent) {
    return std::unique_ptr<Control>(new UpDown(window, parent));
});

}  // namespace
}  // namespace platform
