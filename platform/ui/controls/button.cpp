// Push buttons, check boxes, radio buttons and group boxes.
#include <commctrl.h>

#include <QCheckBox>
#include <QGroupBox>
#include <QPushButton>
#include <QRadioButton>
#include <QStyleOptionButton>
#include <QStylePainter>

#include "ui/controls/text.h"
#include "ui/dialogs/keyboard.h"
#include "ui/window/control.h"
#include "ui/window/painting.h"

namespace platform {
namespace {

// The type is a number in the low bits, not a set of flags, so it has to be compared whole:
// BS_AUTOCHECKBOX (3) contains the bits of both BS_CHECKBOX (2) and BS_DEFPUSHBUTTON (1).
DWORD typeOf(const Window& window) {
    return window.style & BS_TYPEMASK;
}

// What every button does that can be clicked.
template <class Widget>
class Button : public ControlOf<Widget> {
public:
    Button(Window& owner, QWidget* parent) : ControlOf<Widget>(owner, parent) {
        Button::showText(owner.text);
        // Qt emits clicked after nextCheckState, so the parent already finds the new check mark
        // when BN_CLICKED arrives. setChecked doesn't emit it, so BM_SETCHECK stays silent.
        QObject::connect(this, &QAbstractButton::clicked, this,
                         [this] { this->record.notifyParent(BN_CLICKED); });
    }

    // The dialog knows the access keys; the widget's own would take them first.
    void showText(const std::u16string& text) override {
        this->record.text = text;
        this->setText(toQt(text));
        // setText makes a shortcut of the letter after "&", so this has to come after it.
        if (!this->shortcut().isEmpty())
            this->setShortcut({});
    }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        switch (message) {
            case BM_CLICK:
                // Takes the same way as a click of the mouse, nextCheckState and BN_CLICKED
                // included; a disabled button does nothing.
                this->click();
                return 0;
            case BM_GETSTATE:
                // The inner call is virtual, so the check bits come from the derived class. A
                // checked box with the focus answers BST_CHECKED | BST_FOCUS, 1 | 8 = 9.
                return this->answer(BM_GETCHECK, 0, 0) | (this->isDown() ? BST_PUSHED : 0) |
                       (this->hasFocus() ? BST_FOCUS : 0);
            case WM_SETFOCUS:
                notifyFocus(BN_SETFOCUS);
                return 0;
            case WM_KILLFOCUS:
                notifyFocus(BN_KILLFOCUS);
                return 0;
            default:
                return ControlOf<Widget>::answer(message, wParam, lParam);
        }
    }

protected:
    // All of the window, not only the mark and the text.
    bool hitButton(const QPoint& point) const override { return this->rect().contains(point); }

    QStyleOptionButton styleOption() const {
        QStyleOptionButton option;
        this->initStyleOption(&option);
        return option;
    }

private:
    // Only buttons with BS_NOTIFY tell of the focus; BN_CLICKED doesn't depend on that style.
    void notifyFocus(UINT code) {
        if (this->record.style & BS_NOTIFY)
            this->record.notifyParent(static_cast<WORD>(code));
    }
};

class PushButton : public Button<QPushButton> {
public:
    PushButton(Window& owner, QWidget* parent) : Button(owner, parent) {
        // In a QDialog Qt would otherwise make whichever button has the focus the default one.
        // Here the type in the style alone decides.
        setAutoDefault(false);
        setDefault(typeOf(record) == BS_DEFPUSHBUTTON);
    }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        switch (message) {
            case BM_GETCHECK:
                return BST_UNCHECKED;
            case BM_SETSTYLE:
                // Only the type changes; the other style bits stay, and higher bits in wParam are
                // dropped. Painting and WM_GETDLGCODE read the type from the style each time, but
                // the widget has its own default flag, which must follow.
                record.style = (record.style & ~BS_TYPEMASK) | (wParam & BS_TYPEMASK);
                setDefault(typeOf(record) == BS_DEFPUSHBUTTON);
                update();
                return 0;
            case WM_GETDLGCODE:
                return DLGC_BUTTON | (typeOf(record) == BS_DEFPUSHBUTTON ? DLGC_DEFPUSHBUTTON
                                      : typeOf(record) == BS_OWNERDRAW   ? 0
                                                                         : DLGC_UNDEFPUSHBUTTON);
            default:
                return Button::answer(message, wParam, lParam);
        }
    }

protected:
    void paintEvent(QPaintEvent*) override {
        QStylePainter painter(this);
        const UINT state = (isDown() ? ODS_SELECTED : 0) | (hasFocus() ? ODS_FOCUS : 0) |
                           (isEnabled() ? 0 : ODS_DISABLED);
        // An owner-drawn button gets no frame or label from the style; the parent draws all of it.
        if (typeOf(record) == BS_OWNERDRAW) {
            drawByParent(record, painter, ODT_BUTTON, state);
            return;
        }
        const QStyleOptionButton option = styleOption();
        painter.drawControl(QStyle::CE_PushButtonBevel, option);
        if (!drawByNotification(painter, option))
            painter.drawControl(QStyle::CE_PushButtonLabel, option);
    }

private:
    // The parent may draw the content itself, on top of the button's frame.
    bool drawByNotification(QPainter& painter, const QStyleOptionButton& option) {
        // The parent draws into an image of its own, which is laid over the bevel before the
        // answer is judged. So a parent that draws something but doesn't answer CDRF_SKIPDEFAULT
        // gets the usual label on top of its drawing.
        const auto surface = makeSurface(record);
        NMCUSTOMDRAW draw{};
        draw.dwDrawStage = CDDS_PREPAINT;
        draw.hdc = surface->context();
        draw.rc = {0, 0, width(), height()};
        draw.uItemState = (isDown() ? CDIS_SELECTED : 0) | (isEnabled() ? 0 : CDIS_DISABLED) |
                          (option.state & QStyle::State_HasFocus ? CDIS_FOCUS : 0) |
                          (isDefault() ? CDIS_DEFAULT : 0);
        const LRESULT answer = record.notifyParent(draw.hdr, NM_CUSTOMDRAW);
        painter.drawImage(0, 0, surface->image());
        return answer & CDRF_SKIPDEFAULT;
    }
};

// What check boxes and radio buttons share. The mark is kept in the widget alone, not in the
// record, so messages, clicks and painting all go by the same state.
template <class Widget>
class CheckedButton : public Button<Widget> {
public:
    using Button<Widget>::Button;

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        switch (message) {
            case BM_GETCHECK:
                return this->isChecked() ? BST_CHECKED : BST_UNCHECKED;
            case BM_SETCHECK:
                // There are two states only: BST_INDETERMINATE (2) also sets the mark and reads
                // back as BST_CHECKED.
                this->setChecked(wParam != BST_UNCHECKED);
                return 0;
            default:
                return Button<Widget>::answer(message, wParam, lParam);
        }
    }

protected:
    void paintEvent(QPaintEvent*) override {
        QStylePainter painter(this);
        QStyleOptionButton option = this->styleOption();
        // The parent is asked anew at each painting. Its text colour goes into the option's copy
        // of the palette, since changing the widget's own from here would ask for another
        // painting.
        const ControlColours colours = askColours(this->record, WM_CTLCOLORSTATIC);
        painter.fillRect(this->rect(), colours.background);
        if (colours.text.isValid())
            option.palette.setColor(QPalette::Active, QPalette::WindowText, colours.text);
        painter.drawControl(element(), option);
    }

private:
    static constexpr QStyle::ControlElement element() {
        return std::is_same_v<Widget, QCheckBox> ? QStyle::CE_CheckBox : QStyle::CE_RadioButton;
    }
};

class CheckBox : public CheckedButton<QCheckBox> {
public:
    using CheckedButton::CheckedButton;

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == WM_GETDLGCODE)
            return DLGC_BUTTON;
        return CheckedButton::answer(message, wParam, lParam);
    }

protected:
    // Qt calls this on a click, before it emits clicked. A BS_CHECKBOX keeps its mark, and the
    // program changes it with BM_SETCHECK if it wants to; BS_AUTOCHECKBOX toggles by itself.
    void nextCheckState() override {
        if (typeOf(record) != BS_CHECKBOX)
            CheckedButton::nextCheckState();
    }
};

class RadioButton : public CheckedButton<QRadioButton> {
public:
    RadioButton(Window& owner, QWidget* parent) : CheckedButton(owner, parent) {
        // The widget would clear all others in the same parent.
        setAutoExclusive(false);
    }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == WM_GETDLGCODE)
            return DLGC_BUTTON | DLGC_RADIOBUTTON;
        return CheckedButton::answer(message, wParam, lParam);
    }

protected:
    void nextCheckState() override {
        // A plain BS_RADIOBUTTON leaves the choice to the program, as BS_CHECKBOX does.
        if (typeOf(record) != BS_AUTORADIOBUTTON)
            return;
        // The group can hold other controls too, and the cast passes over them, so a check box
        // among the radio buttons keeps its mark. All this happens before BN_CLICKED, when the
        // parent may ask which one is chosen.
        for (Window* other : groupOf(record))
            if (other != &record && dynamic_cast<RadioButton*>(other->control.get()))
                other->send(BM_SETCHECK, BST_UNCHECKED);
        setChecked(true);
    }
};

// Not a Button, since it can't be clicked: it has no check state and sends no BN_CLICKED.
class GroupBox : public ControlOf<QGroupBox> {
public:
    GroupBox(Window& owner, QWidget* parent) : ControlOf(owner, parent) {
        // The controls that it frames are its neighbours.
        setAttribute(Qt::WA_TransparentForMouseEvents);
        GroupBox::showText(record.text);
    }

    bool isTransparent() const override { return true; }
    void showText(const std::u16string& text) override {
        record.text = text;
        // QGroupBox would take the access key from its title, so it gets one without. The record
        // keeps the "&", from which paintEvent underlines the letter.
        setTitle(withoutAccessKey(text));
    }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == WM_GETDLGCODE)
            return DLGC_STATIC;
        return ControlOf::answer(message, wParam, lParam);
    }

protected:
    // The title stands in the frame's upper line, as the places of the controls within expect.
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        const QString title = toQt(record.text);
        const QFontMetrics metrics = fontMetrics();
        const int flags = Qt::AlignLeft | Qt::AlignTop | Qt::TextShowMnemonic;
        const QRect text = title.isEmpty()
                               ? QRect()
                               : style()->itemTextRect(metrics, rect().adjusted(9, 0, -9, 0), flags,
                                                       isEnabled(), title);
        // Leaves a gap in the frame behind the title, three pixels wider on either side. Without a
        // title the line runs through.
        if (!text.isEmpty())
            painter.setClipRegion(QRegion(rect()) - text.adjusted(-3, 0, 3, 0));
        painter.setPen(palette().color(QPalette::Mid).lighter(115));
        painter.setRenderHint(QPainter::Antialiasing);
        // The upper line runs through the middle of the title: with a font 16 pixels high, at 8.
        const int top = title.isEmpty() ? 0 : metrics.height() / 2;
        // The half pixels put the middle of the pen's line on the middle of a pixel, which keeps
        // it sharp under antialiasing: at a width of 100 the sides lie at 0.5 and 99.5.
        painter.drawRoundedRect(QRectF(0.5, top + 0.5, width() - 1, height() - top - 1), 3, 3);
        // The title lies in the very area that was cut out, so it would not appear with the
        // clipping still on.
        painter.setClipping(false);
        style()->drawItemText(&painter, text, flags, palette(), isEnabled(), title,
                              QPalette::WindowText);
    }
};

std::unique_ptr<Control> makeButton(Window& window, QWidget* parent) {
    switch (typeOf(window)) {
        case BS_CHECKBOX:
        case BS_AUTOCHECKBOX:
            return std::unique_ptr<Control>(new CheckBox(window, parent));
        case BS_RADIOBUTTON:
        case BS_AUTORADIOBUTTON:
            return std::unique_ptr<Control>(new RadioButton(window, parent));
        case BS_GROUPBOX:
            return std::unique_ptr<Control>(new GroupBox(window, parent));
        // All other types, BS_OWNERDRAW and BS_DEFPUSHBUTTON among them, share one class, which
        // tells them apart by the style. So BM_SETSTYLE can switch between these without a new
        // widget.
        default:
            return std::unique_ptr<Control>(new PushButton(window, parent));
    }
}

const WindowClass buttonClass(u"Button", makeButton);

}  // namespace
}  // namespace platform
