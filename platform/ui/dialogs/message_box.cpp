// Message boxes: a dialog with an icon, a text and the buttons that are asked for.
#include "ui/dialogs/message_box.h"

#include <QPainter>
#include <QStyle>
#include <algorithm>

#include "ui/dialogs/captions.h"
#include "ui/dialogs/dialog.h"
#include "ui/gdi/stock.h"
#include "ui/window/registry.h"

namespace platform {
namespace {

constexpr int margin = 12;
constexpr int iconSize = 32;
constexpr int maximumTextWidth = 420;
constexpr QSize buttonSize(80, 23);
constexpr int buttonGap = 6;

// The low four bits of the type choose the set. The list is never empty, which addButtons and the
// closing of one-button boxes depend on.
std::vector<int> buttonsOf(UINT type) {
    switch (type & 0xF) {
        case MB_OKCANCEL:
            return {IDOK, IDCANCEL};
        case MB_ABORTRETRYIGNORE:
            return {IDABORT, IDRETRY, IDIGNORE};
        case MB_YESNOCANCEL:
            return {IDYES, IDNO, IDCANCEL};
        case MB_YESNO:
            return {IDYES, IDNO};
        case MB_RETRYCANCEL:
            return {IDRETRY, IDCANCEL};
        default:
            return {IDOK};
    }
}

// A dialog built in code instead of from a template. fill must run before it is shown: it sets the
// icon, the buttons and the height that painting and button placement use.
class MessageBox : public Dialog {
public:
    using Dialog::Dialog;

    void fill(const std::u16string& text, UINT type);

protected:
    // Only the part with the message gets the base colour; the strip with the buttons below keeps
    // the window's background.
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.fillRect(0, 0, width(), messageHeight_, palette().base());
        if (!icon_.isNull())
            painter.drawPixmap(margin, margin, icon_);
    }
    LRESULT answerByDefault(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    void addButtons(int right, UINT type);

    QPixmap icon_;
    int messageHeight_ = 0;
    std::vector<int> buttons_;
};

// Carries the name of the ordinary dialog class, so that programs see a dialog like any other. The
// factory makes a MessageBox, on which the static_cast in showMessageBox relies.
const WindowClass messageBoxClass(
    dialogClassName,
    [](Window& window, QWidget* parent) {
        return std::unique_ptr<Control>(new MessageBox(window, parent));
    },
    false);

// Bits 4 to 7 of the type choose the icon. Any other value gives a null pixmap, and fill then
// leaves no room for one.
QPixmap iconFor(UINT type, const QStyle& style) {
    const auto icon = [&](QStyle::StandardPixmap kind) {
        return style.standardIcon(kind).pixmap(iconSize, iconSize);
    };
    switch (type & 0xF0) {
        case MB_ICONERROR:
            return icon(QStyle::SP_MessageBoxCritical);
        case MB_ICONQUESTION:
            return icon(QStyle::SP_MessageBoxQuestion);
        case MB_ICONWARNING:
            return icon(QStyle::SP_MessageBoxWarning);
        case MB_ICONINFORMATION:
            return icon(QStyle::SP_MessageBoxInformation);
        default:
            return {};
    }
}

// Measures the text first, derives the size of the box from it, then makes the children and last
// sets the window's place.
void MessageBox::fill(const std::u16string& text, UINT type) {
    icon_ = iconFor(type, *style());
    buttons_ = buttonsOf(type);
    // With an icon the text starts at 12 + 32 + 12 = 56, without one at 12.
    const int left = margin + (icon_.isNull() ? 0 : iconSize + margin);
    const QSize textSize =
        fontMetrics()
            .boundingRect(0, 0, maximumTextWidth, 10000, Qt::TextWordWrap | Qt::TextExpandTabs,
                          QString::fromStdU16String(text))
            .size() +
        QSize(2, 0);
    // For a text 16 high beside an icon this is 32 + 2 * 12 = 56, and the text's top becomes (56 -
    // 16) / 2 = 20, level with the icon's middle.
    messageHeight_ = std::max(textSize.height(), icon_.isNull() ? 0 : iconSize) + 2 * margin;
    // There is one gap fewer than there are buttons: three take 3 * 86 - 6 = 252.
    const int buttonsWidth =
        static_cast<int>(buttons_.size()) * (buttonSize.width() + buttonGap) - buttonGap;
    const int width = std::max(left + textSize.width(), margin + buttonsWidth) + margin;

    const int top = (messageHeight_ - textSize.height()) / 2;
    // SS_NOPREFIX shows an "&" in the message as it is. The id 0xFFFF can't be mistaken for one of
    // the buttons' ids.
    const HWND label = CreateWindowExW(
        WS_EX_NOPARENTNOTIFY, u"Static", text.c_str(), WS_CHILD | WS_VISIBLE | SS_NOPREFIX, left,
        top, textSize.width(), textSize.height(), record.handle,
        reinterpret_cast<HMENU>(static_cast<UINT_PTR>(0xFFFF)), nullptr, nullptr);
    SendMessageW(label, WM_SETFONT, reinterpret_cast<WPARAM>(record.font), FALSE);
    addButtons(width - margin, type);

    RECT frame{0, 0, width, messageHeight_ + buttonSize.height() + 2 * margin};
    // Grows the rectangle from the client area to the whole window, which can make left and top
    // negative; hence the differences below.
    AdjustWindowRectEx(&frame, record.style, FALSE, record.extendedStyle);
    RECT screen;
    GetWindowRect(GetDesktopWindow(), &screen);
    QRect area(0, 0, frame.right - frame.left, frame.bottom - frame.top);
    area.moveCenter({(screen.left + screen.right) / 2, (screen.top + screen.bottom) / 2});
    record.setPlace(area);
}

// Needs buttons_ and messageHeight_ from fill. The last button ends at right: with right at 300
// two buttons start at 300 - 2 * 86 + 6 = 134 and at 220.
void MessageBox::addButtons(int right, UINT type) {
    // MB_DEFBUTTON2 is 0x100 and gives index 1. A number beyond the last button is brought down to
    // the last.
    const std::size_t chosen = std::min<std::size_t>(type >> 8 & 0xF, buttons_.size() - 1);
    int x =
        right - static_cast<int>(buttons_.size()) * (buttonSize.width() + buttonGap) + buttonGap;
    for (std::size_t i = 0; i < buttons_.size(); ++i) {
        const auto id = static_cast<UINT_PTR>(buttons_[i]);
        const HWND button = CreateWindowExW(
            WS_EX_NOPARENTNOTIFY, u"Button", captionOf(buttons_[i]),
            WS_CHILD | WS_VISIBLE | WS_TABSTOP, x, messageHeight_ + margin, buttonSize.width(),
            buttonSize.height(), record.handle, reinterpret_cast<HMENU>(id), nullptr, nullptr);
        SendMessageW(button, WM_SETFONT, reinterpret_cast<WPARAM>(record.font), FALSE);
        x += buttonSize.width() + buttonGap;
        if (i != chosen)
            continue;
        // Enter goes to the dialog's default button and Space to the focused one, so both are set
        // to the same button.
        record.send(DM_SETDEFID, id);
        SetFocus(button);
    }
}

// Gives the label the window colour as background, to go with the area that paintEvent fills, and
// turns button commands into the box's answer.
LRESULT MessageBox::answerByDefault(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_CTLCOLORSTATIC)
        return reinterpret_cast<LRESULT>(GetSysColorBrush(COLOR_WINDOW));
    if (message != WM_COMMAND)
        return Dialog::answerByDefault(message, wParam, lParam);
    const int id = LOWORD(wParam);
    // An id that isn't offered is ignored: Escape sends IDCANCEL, which leaves a box with Yes and
    // No open but closes one with OK alone, answering IDOK.
    const bool isOffered = std::find(buttons_.begin(), buttons_.end(), id) != buttons_.end();
    // A box that only tells something is closed like one that was read.
    if (isOffered)
        end(id);
    else if (id == IDCANCEL && buttons_.size() == 1)
        end(buttons_.front());
    return 0;
}

}  // namespace

}  // namespace platform

using namespace platform;

int showMessageBox(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type) {
    CREATESTRUCTW values{};
    // An owner that is no window is dropped, and the box is shown without one.
    values.hwndParent = IsWindow(owner) ? owner : nullptr;
    values.style = static_cast<LONG>(WS_POPUP | WS_CAPTION | DS_MODALFRAME);
    // These two sets have no Cancel to answer with, so their boxes get no system menu and no close
    // button.
    if ((type & 0xF) != MB_YESNO && (type & 0xF) != MB_ABORTRETRYIGNORE)
        values.style |= static_cast<LONG>(WS_SYSMENU);
    values.dwExStyle = WS_EX_DLGMODALFRAME | WS_EX_CONTROLPARENT;
    if (type & MB_TOPMOST)
        values.dwExStyle |= WS_EX_TOPMOST;
    values.lpszName = caption;
    Window* window = createWindow(messageBoxClass, values);
    if (!window)
        return 0;
    auto& box = static_cast<MessageBox&>(*window->control);
    // Has to come before fill, which measures the text with this font and hands it on to the label
    // and buttons.
    window->send(WM_SETFONT, reinterpret_cast<WPARAM>(dialogFont()), FALSE);
    box.fill(text, type);
    // Programs that wait for it put the box in another place.
    window->send(WM_INITDIALOG);
    const INT_PTR answer = box.runModal();
    cleanUpWindows();
    return static_cast<int>(answer);
}
