// Labels, lines, frames, pictures that the parent draws, and plain areas that hold other windows.
#include <QLabel>
#include <QPainter>
#include <QStyle>

#include "ui/controls/text.h"
#include "ui/window/control.h"
#include "ui/window/painting.h"

namespace platform {
namespace {

// A label widget that paints itself. The style's type decides in paintEvent whether the parent
// draws, a frame is drawn or text is shown, and the colours of the text are asked from the parent
// at each painting.
class Static : public ControlOf<QLabel> {
public:
    Static(Window& owner, QWidget* parent)
        : ControlOf(owner, parent, owner.isChild() ? Qt::Widget : Qt::Tool) {
        setTextFormat(Qt::PlainText);
        setMouseTracking(true);
        setAttribute(Qt::WA_TransparentForMouseEvents, isTransparent());
        Static::showText(record.text);
    }

    // The mouse passes through to what lies beneath, unless the static reports clicks, is marked
    // as a parent of controls or holds child windows that must be reached.
    bool isTransparent() const override {
        return !(record.style & SS_NOTIFY) && !(record.extendedStyle & WS_EX_CONTROLPARENT) &&
               record.children.empty();
    }

    // The widget holds the text for screen readers alone.
    void showText(const std::u16string& text) override {
        // The record keeps the "&", which paintText needs to underline the letter, while the label
        // gets the text without it.
        record.text = text;
        setText(withoutAccessKey(text));
        update();
    }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        switch (message) {
            case WM_GETDLGCODE:
                return DLGC_STATIC;
            // Text is drawn by the enabled state, so a change of it needs a new painting.
            case WM_ENABLE:
                update();
                return 0;
            case WM_LBUTTONDOWN:
                if (record.style & SS_NOTIFY)
                    record.notifyParent(STN_CLICKED);
                return 0;
            default:
                return ControlOf::answer(message, wParam, lParam);
        }
    }

protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        // The type is a number in the low bits of the style, not a set of flags, so it is masked
        // and compared as a whole.
        switch (record.style & SS_TYPEMASK) {
            case SS_OWNERDRAW:
                drawByParent(record, painter, ODT_STATIC, 0);
                return;
            case SS_BLACKFRAME:
                painter.setPen(palette().color(QPalette::Mid));
                // A pen of one pixel reaches one pixel beyond the rectangle's size. For a widget
                // of 100 by 20 the rectangle is 99 by 19, and its outline ends on the last row and
                // column.
                painter.drawRect(rect().adjusted(0, 0, -1, -1));
                return;
            default:
                paintText(painter);
        }
    }

private:
    void paintText(QPainter& painter) {
        const ControlColours colours = askColours(record, WM_CTLCOLORSTATIC);
        painter.fillRect(rect(), colours.background);
        if (record.style & SS_SUNKEN || record.extendedStyle & WS_EX_STATICEDGE) {
            painter.setPen(palette().color(QPalette::Mid));
            painter.drawLine(0, 0, width() - 1, 0);
            // A static of at most two pixels in height serves as a separating line and keeps only
            // the line above; a higher one gets a whole frame.
            if (height() > 2)
                painter.drawRect(rect().adjusted(0, 0, -1, -1));
        }
        if (record.text.empty())
            return;
        // The parent's colour goes into a copy, so the widget's own palette stays as it was.
        QPalette shades = palette();
        if (colours.text.isValid())
            shades.setColor(QPalette::Active, QPalette::WindowText, colours.text);
        style()->drawItemText(&painter, rect(), textFlags(), shades, isEnabled(),
                              QString::fromStdU16String(record.text), QPalette::WindowText);
    }

    // Turns the style into Qt's flags for drawing. Only the plain left, centred and right types
    // wrap, and SS_CENTERIMAGE turns wrapping off and centres vertically. SS_CENTER with
    // SS_NOPREFIX, for example, gives top, horizontally centred, wrapped text in which "&" is an
    // ordinary character.
    int textFlags() const {
        const DWORD type = record.style & SS_TYPEMASK;
        int flags = record.style & SS_CENTERIMAGE ? Qt::AlignVCenter : Qt::AlignTop;
        flags |= type == SS_CENTER  ? Qt::AlignHCenter
                 : type == SS_RIGHT ? Qt::AlignRight
                                    : Qt::AlignLeft;
        if (type <= SS_RIGHT && !(record.style & SS_CENTERIMAGE))
            flags |= Qt::TextWordWrap;
        if (!(record.style & SS_NOPREFIX))
            flags |= Qt::TextShowMnemonic;
        return flags | Qt::TextExpandTabs;
    }
};

const WindowClass staticClass(u"Static", [](Window& window, QWidget* parent) {
    return std::unique_ptr<Control>(new Static(window, parent));
});

}  // namespace
}  // namespace platform
