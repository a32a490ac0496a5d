/*
 * Turns a dialog template into a window with its controls, and offers this to programs as the
 * calls that create, run and end dialogs. The font comes first, since its letters give the units
 * by which the template's positions and sizes become pixels. The frame is then made hidden and
 * filled with the items, and only after that does the dialog procedure get WM_INITDIALOG. A
 * modeless dialog is shown if its template asks for it, while a modal one runs until it has a
 * result.
 */
#include "ui/dialogs/create.h"

#include <winbase.h>
#include <wingdi.h>

#include <algorithm>
#include <map>

#include "ui/dialogs/keyboard.h"
#include "ui/gdi/stock.h"
#include "ui/gdi/surface.h"
#include "ui/window/application.h"
#include "ui/window/focus.h"

namespace platform {
namespace {

// Dialogs come again and again with the same font, so they are kept.
HFONT fontNamed(const DialogTemplate& source) {
    if (source.pointSize == 0)
        return dialogFont();
    // Dialogs with the same height and face share one handle, so none of them may delete its font
    // when it closes. A font that couldn't be made stays null in the map and is tried again next
    // time.
    static std::map<std::pair<LONG, std::u16string>, HFONT> fonts;
    const LONG height = fontHeight(source.pointSize * 20);
    HFONT& font = fonts[{height, source.face}];
    if (!font) {
        LOGFONTW description{};
        description.lfHeight = height;
        description.lfWeight = FW_NORMAL;
        // One place is left for the ending zero, which the empty description already holds. Longer
        // names are cut.
        const std::size_t length =
            std::min(source.face.size(), std::size(description.lfFaceName) - 1);
        std::copy_n(source.face.begin(), length, description.lfFaceName);
        font = CreateFontIndirectW(&description);
    }
    return font;
}

// A horizontal unit is a quarter of the mean letter width, a vertical one an eighth of the line
// height. With letters of 6 by 13, a width of 50 gives 75 pixels and a height of 14 gives 23, as
// MulDiv rounds 22.75.
QRect toPixels(QSize units, int x, int y, int width, int height) {
    return {MulDiv(x, units.width(), 4), MulDiv(y, units.height(), 8),
            MulDiv(width, units.width(), 4), MulDiv(height, units.height(), 8)};
}

void createItems(const DialogTemplate& source, HWND dialog, HINSTANCE instance, HFONT font,
                 QSize units) {
    for (const auto& item : source.items) {
        const QRect area = toPixels(units, item.x, item.y, item.width, item.height);
        // Each item becomes a child whatever its style says, and its number travels in the menu
        // parameter, as CreateWindowExW expects for children.
        const HWND control = CreateWindowExW(
            item.extendedStyle | WS_EX_NOPARENTNOTIFY, item.className.c_str(), item.title.c_str(),
            item.style | WS_CHILD, area.x(), area.y(), area.width(), area.height(), dialog,
            reinterpret_cast<HMENU>(static_cast<UINT_PTR>(item.id)), instance, nullptr);
        SendMessageW(control, WM_SETFONT, reinterpret_cast<WPARAM>(font), FALSE);
    }
}

}  // namespace

QSize clientSizeOf(const DialogTemplate& source) {
    return toPixels(dialogUnits(fontOf(fontNamed(source))), 0, 0, source.width, source.height)
        .size();
}

Dialog* createDialog(const DialogTemplate& source, HINSTANCE instance, HWND owner,
                     DLGPROC procedure, LPARAM parameter, bool isModal) {
    if (!startWindows())
        return nullptr;
    const HFONT font = fontNamed(source);
    const QSize units = dialogUnits(fontOf(font));
    const QRect area = toPixels(units, source.x, source.y, source.width, source.height);
    RECT outer{0, 0, area.width(), area.height()};
    // The template measures the inner area, so the frame is added around it. Left and top may
    // become negative, which is why the outer size is taken from differences.
    AdjustWindowRectEx(&outer, source.style, FALSE, source.extendedStyle);
    // WS_VISIBLE is held back, or the dialog would appear before it has its controls and before
    // the procedure could prepare them.
    const HWND handle =
        CreateWindowExW(source.extendedStyle, dialogClassName, source.title.c_str(),
                        source.style & ~WS_VISIBLE, area.x(), area.y(), outer.right - outer.left,
                        outer.bottom - outer.top, owner, nullptr, instance, nullptr);
    if (!handle)
        return nullptr;
    Window& window = *Window::find(handle);
    auto* dialog = Dialog::of(window);
    // The procedure may show it, and from then on its owner has to wait.
    if (isModal)
        dialog->setWindowModality(Qt::WindowModal);
    window.send(WM_SETFONT, reinterpret_cast<WPARAM>(font), FALSE);
    createItems(source, handle, instance, font, units);
    // Only the first such button counts. Without one the dialog keeps IDOK as its default.
    const auto defaultButton = std::find_if(
        source.items.begin(), source.items.end(), [](const DialogTemplate::Item& item) {
            return item.className == u"Button" && (item.style & BS_TYPEMASK) == BS_DEFPUSHBUTTON;
        });
    if (defaultButton != source.items.end())
        window.send(DM_SETDEFID, defaultButton->id);

    // The procedure is attached only now, so that the font, controls and default button are in
    // place before it is called.
    window.dialogProcedure = procedure;
    Window* first = nextTabStop(window, nullptr, false);
    // The procedure answers 0 when it has set the focus itself, which must then be left alone.
    const bool takesDefaultFocus =
        window.send(WM_INITDIALOG, reinterpret_cast<WPARAM>(first ? first->handle : nullptr),
                    parameter) != 0;
    // The procedure may have destroyed the dialog while it answered.
    if (!window.handle)
        return nullptr;
    // The procedure may have made the controls only now.
    if (!first)
        first = nextTabStop(window, nullptr, false);
    // The control's handle is checked again because the procedure may have destroyed it, too. A
    // child dialog doesn't draw the keyboard to itself.
    if (takesDefaultFocus && first && first->handle && !window.isChild())
        moveFocus(first, Qt::TabFocusReason);
    return dialog;
}

}  // namespace platform

using namespace platform;

HWND CreateDialogIndirectParamW(HINSTANCE instance, LPCDLGTEMPLATEW source, HWND owner,
                                DLGPROC procedure, LPARAM parameter) {
    const DialogTemplate read(source);
    Dialog* dialog = createDialog(read, instance, owner, procedure, parameter);
    if (!dialog)
        return nullptr;
    const HWND handle = dialog->record.handle;
    if (read.style & WS_VISIBLE)
        ShowWindow(handle, SW_SHOWNORMAL);
    return handle;
}

INT_PTR DialogBoxIndirectParamW(HINSTANCE instance, LPCDLGTEMPLATEW source, HWND owner,
                                DLGPROC procedure, LPARAM parameter) {
    Dialog* dialog =
        createDialog(DialogTemplate(source), instance, owner, procedure, parameter, true);
    // -1 tells the program that the dialog couldn't be made. runModal() destroys the window, so
    // dialog isn't used after this line.
    const INT_PTR result = dialog ? dialog->runModal() : -1;
    cleanUpWindows();
    return result;
}

// True for the handle of any dialog, even one that has ended already, whose first result then
// stands.
BOOL EndDialog(HWND handle, INT_PTR result) {
    Window* window = Window::find(handle);
    Dialog* dialog = window ? Dialog::of(*window) : nullptr;
    if (dialog)
        dialog->end(result);
    return dialog != nullptr;
}
