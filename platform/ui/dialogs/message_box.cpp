// Message boxes: a dialog with an icon, a text and the buttons that are asked for.
#include "ui/dialogs/message_box.h"

#include <QPainter>
#include <QStyle>
#include <algorithm>

#include "ui/dialogs/dialog.h"
#include "ui/gdi/surface.h"
#include "ui/window/focus.h"
#include "ui/window/registry.h"

namespace platform {
namespace {

constexpr int margin = 12;
constexpr int iconSize = 32;
constexpr int maximumTextWidth = 420;
constexpr QSize buttonSize(80, 23);
constexpr int buttonGap = 6;

struct Choice {
    int id;
    const char16_t* text;
};

std::vector<Choice> choicesOf(UINT type) {
    switch (type & 0xF) {
        case MB_OKCANCEL:
            return {{IDOK, u"OK"}, {IDCANCEL, u"Cancel"}};
        case MB_ABORTRETRYIGNORE:
            return {{IDABORT, u"&Abort"}, {IDRETRY, u"&Retry"}, {IDIGNORE, u"&Ignore"}};
        case MB_YESNOCANCEL:
            return {{IDYES, u"&Yes"}, {IDNO, u"&No"}, {IDCANCEL, u"Cancel"}};
        case MB_YESNO:
            return {{IDYES, u"&Yes"}, {IDNO, u"&No"}};
        case MB_RETRYCANCEL:
            return {{IDRETRY, u"&Retry"}, {IDCANCEL, u"Cancel"}};
        default:
            return {{IDOK, u"OK"}};
    }
}

class MessageBox : public Dialog {
public:
    using Dialog::Dialog;

    void fill(const std::u16string& text, UINT type);

protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.fillRect(0, 0, width(), messageHeight_, palette().base());
        if (!icon_.isNull())
            painter.drawPixmap(margin, margin, icon_);
    }
    LRESULT answerByDefault(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    void addButtons(const std::vector<Choice>& choices, int right, UINT type);

    QPixmap icon_;
    int messageHeight_ = 0;
    std::vector<Choice> choices_;
};

const WindowClass messageBoxClass(
    dialogClassName,
    [](Window& window, QWidget* parent) {
        return std::unique_ptr<Control>(new MessageBox(window, parent));
    },
    false);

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

void MessageBox::fill(const std::u16string& text, UINT type) {
    icon_ = iconFor(type, *style());
    choices_ = choicesOf(type);
    const int left = margin + (icon_.isNull() ? 0 : iconSize + margin);
    const QSize textSize =
        fontMetrics()
            .boundingRect(0, 0, maximumTextWidth, 10000, Qt::TextWordWrap | Qt::TextExpandTabs,
                          QString::fromStdU16String(text))
            .size() +
        QSize(2, 0);
    messageHeight_ = std::max(textSize.height(), icon_.isNull() ? 0 : iconSize) + 2 * margin;
    const int buttonsWidth =
        static_cast<int>(choices_.size()) * (buttonSize.width() + buttonGap) - buttonGap;
    const int width = std::max(left + textSize.width(), margin + buttonsWidth) + margin;

    const int top = (messageHeight_ - textSize.height()) / 2;
    const HWND label = CreateWindowExW(
        WS_EX_NOPARENTNOTIFY, u"Static", text.c_str(), WS_CHILD | WS_VISIBLE | SS_NOPREFIX, left,
        top, textSize.width(), textSize.height(), record.handle,
        reinterpret_cast<HMENU>(static_cast<UINT_PTR>(0xFFFF)), nullptr, nullptr);
    SendMessageW(label, WM_SETFONT, reinterpret_cast<WPARAM>(record.font), FALSE);
    addButtons(choices_, width - margin, type);

    RECT frame{0, 0, width, messageHeight_ + buttonSize.height() + 2 * margin};
    AdjustWindowRectEx(&frame, record.style, FALSE, record.extendedStyle);
    RECT screen;
    GetWindowRect(GetDesktopWindow(), &screen);
    QRect area(0, 0, frame.right - frame.left, frame.bottom - frame.top);
    area.moveCenter({(screen.left + screen.right) / 2, (screen.top + screen.bottom) / 2});
    record.setPlace(area);
}

void MessageBox::addButtons(const std::vector<Choice>& choices, int right, UINT type) {
    const auto count = static_cast<int>(choices.size());
    const int chosen = std::min(static_cast<int>(type >> 8 & 0xF), count - 1);
    for (int i = 0; i < count; ++i) {
        const int x = right - (count - i) * (buttonSize.width() + buttonGap) + buttonGap;
        const HWND button = CreateWindowExW(
            WS_EX_NOPARENTNOTIFY, u"Button", choices[static_cast<std::size_t>(i)].text,
            WS_CHILD | WS_VISIBLE | WS_TABSTOP, x, messageHeight_ + margin, buttonSize.width(),
            buttonSize.height(), record.handle,
            reinterpret_cast<HMENU>(static_cast<UINT_PTR>(choices[static_cast<std::size_t>(i)].id)),
            nullptr, nullptr);
        SendMessageW(button, WM_SETFONT, reinterpret_cast<WPARAM>(record.font), FALSE);
        if (i != chosen)
            continue;
        record.send(DM_SETDEFID, static_cast<WPARAM>(choices[static_cast<std::size_t>(i)].id));
        SetFocus(button);
    }
}

LRESULT MessageBox::answerByDefault(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_CTLCOLORSTATIC)
        return reinterpret_cast<LRESULT>(GetSysColorBrush(COLOR_WINDOW));
    if (message != WM_COMMAND)
        return Dialog::answerByDefault(message, wParam, lParam);
    const int id = LOWORD(wParam);
    const bool isOffered = std::any_of(choices_.begin(), choices_.end(),
                                       [&](const Choice& choice) { return choice.id == id; });
    // A box that only tells something is closed like one that was read.
    if (isOffered)
        end(id);
    else if (id == IDCANCEL && choices_.size() == 1)
        end(choices_.front().id);
    return 0;
}

}  // namespace

}  // namespace platform

using namespace platform;

int showMessageBox(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type) {
    CREATESTRUCTW values{};
    values.hwndParent = IsWindow(owner) ? owner : nullptr;
    values.style = static_cast<LONG>(WS_POPUP | WS_CAPTION | DS_MODALFRAME);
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
    window->send(WM_SETTEXT, 0, reinterpret_cast<LPARAM>(caption));
    window->send(WM_SETFONT, reinterpret_cast<WPARAM>(dialogFont()), FALSE);
    box.fill(text, type);
    // Programs that wait for it put the box in another place.
    window->send(WM_INITDIALOG);
    const INT_PTR answer = box.runModal();
    cleanUpWindows();
    return static_cast<int>(answer);
}
