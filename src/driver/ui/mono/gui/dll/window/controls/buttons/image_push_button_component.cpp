/*
 * Draws a push button that shows a picture, in one of two ways that createWindow chooses from the
 * version of the common controls. Older controls send WM_DRAWITEM, and the frame, picture and
 * focus mark are all painted here. Newer ones send a custom draw notification, and only the
 * picture and focus mark are added. Both messages go to the parent window and come here through
 * handleParentMessage, which picks out those for this button. Both ways end in drawBitmap, which
 * gets the picture by name from the bitmap cache.
 */
#include "window/controls/buttons/image_push_button_component.h"

#include <commctrl.h>
#include <winerror.h>

#include "window/optional_features.h"

namespace {

// The library that draws themed buttons.
constexpr DWORD themedControls = 6;
constexpr int pushButtonPart = 1;
constexpr int normalState = 1;
constexpr int contentMargins = 3602;

}  // namespace

std::shared_ptr<ImagePushButtonComponent> ImagePushButtonComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, const std::shared_ptr<LocalStorage>& storage,
    const std::u16string& imageName, WORD controlId) {
    auto component = createButton<ImagePushButtonComponent>(
        name, placement, parentWindow, coordinator, idPool, settings, controlId);
    // The name and the storage must be set before createWindow runs, because that hands the
    // storage to the bitmap cache.
    component->imageName_ = imageName;
    component->storage_ = storage;
    return component;
}

HWND ImagePushButtonComponent::createWindow() {
    // Version 5 gives an owner-drawn button, version 6 one with custom draw. handleParentMessage
    // relies on this choice and answers only the matching message.
    ownerDraw_ = getComCtlMajorVersion() < themedControls;
    const HWND window = createButtonWindow(ownerDraw_ ? BS_BITMAP | BS_OWNERDRAW : BS_BITMAP);
    // There is a picture of its own for right-to-left pages.
    const LONG_PTR style = GetWindowLongPtrW(window, GWL_EXSTYLE);
    // Read before the style is removed below, as the cache must still learn that the page runs
    // from right to left.
    const bool isMirrored = (style & WS_EX_LAYOUTRTL) != 0;
    bitmaps_.setSource(storage_, isMirrored);
    // With the mirrored layout left on, the device context would flip the picture that was made
    // for this direction.
    if (isMirrored)
        SetWindowLongPtrW(window, GWL_EXSTYLE, style & ~LONG_PTR{WS_EX_LAYOUTRTL});
    return window;
}

bool ImagePushButtonComponent::handleParentMessage(HWND parent, UINT message, WPARAM wParam,
                                                   LPARAM lParam, LRESULT& result) {
    // The base class comes first; what it has dealt with is not drawn here.
    if (PushButtonComponent::handleParentMessage(parent, message, wParam, lParam, result))
        return true;
    if (message == WM_DRAWITEM && ownerDraw_) {
        const auto& item = *reinterpret_cast<const DRAWITEMSTRUCT*>(lParam);
        // The parent gets this message for its other owner-drawn controls too, so a foreign handle
        // is passed on by returning false.
        if (!getWindow() || item.hwndItem != getWindow())
            return false;
        drawOwnerItem(item);
        result = TRUE;
        return true;
    }
    if (message == WM_NOTIFY && !ownerDraw_) {
        const auto& header = *reinterpret_cast<const NMHDR*>(lParam);
        if (!getWindow() || header.hwndFrom != getWindow() || header.code != NM_CUSTOMDRAW)
            return false;
        const auto& draw = *reinterpret_cast<const NMCUSTOMDRAW*>(lParam);
        // Custom draw reports several stages. Only the first is answered, so the picture is
        // painted once per drawing pass.
        if (draw.dwDrawStage != CDDS_PREPAINT)
            return false;
        drawCustom(draw);
        result = CDRF_SKIPDEFAULT;
        // A dialog procedure can't return the result of a notification directly; the dialog
        // manager reads it from this slot. Without it CDRF_SKIPDEFAULT would be lost and the
        // default drawing would go on.
        SetWindowLongPtrW(parentWindow(), DWLP_MSGRESULT, result);
        return true;
    }
    return false;
}

void ImagePushButtonComponent::drawOwnerItem(const DRAWITEMSTRUCT& item) {
    // The order matters: the frame fills the button's face, so the picture and then the focus mark
    // have to come after it.
    drawFrame(item.hDC, item.rcItem, item.itemState & ODS_SELECTED);
    drawBitmap(item.hDC, item.rcItem);
    if (item.itemState & ODS_FOCUS) {
        RECT focus = item.rcItem;
        InflateRect(&focus, -1, -1);
        DrawFocusRect(item.hDC, &focus);
    }
}

void ImagePushButtonComponent::drawFrame(HDC context, RECT rectangle, bool pushed) {
    if (placement().style & BS_DEFPUSHBUTTON) {
        // The default button gets a one-pixel border, and the frame proper moves inward by that
        // pixel so as not to cover it. The rectangle is a copy, so the caller's picture stays
        // centred on the full area.
        FrameRect(context, &rectangle, GetSysColorBrush(COLOR_WINDOWFRAME));
        InflateRect(&rectangle, -1, -1);
    }
    UINT state = DFCS_BUTTONPUSH | DFCS_ADJUSTRECT;
    if (pushed)
        state |= DFCS_PUSHED | DFCS_FLAT;
    if (isDisabled())
        state |= DFCS_INACTIVE;
    DrawFrameControl(context, &rectangle, DFC_BUTTON, state);
}

// The system has drawn the button itself.
void ImagePushButtonComponent::drawCustom(const NMCUSTOMDRAW& draw) {
    RECT content = draw.rc;
    MARGINS margins{};
    // The theme says how much of the edge belongs to the border. If it can't, three pixels on each
    // side are kept free instead.
    if (SUCCEEDED(queryThemeMargins(getWindow(), u"Button", draw.hdc, pushButtonPart, normalState,
                                    contentMargins, &draw.rc, margins))) {
        content.left += margins.cxLeftWidth;
        content.top += margins.cyTopHeight;
        content.right -= margins.cxRightWidth;
        content.bottom -= margins.cyBottomHeight;
    } else {
        InflateRect(&content, -3, -3);
    }
    drawBitmap(draw.hdc, content);
    if (draw.uItemState & CDIS_FOCUS)
        DrawFocusRect(draw.hdc, &content);
}

void ImagePushButtonComponent::drawBitmap(HDC context, const RECT& rectangle) {
    // Both contexts here are released at the end of the scope, also on the early return.
    const WindowContext window(getWindow());
    // A disabled button looks for "name_disabled" first and falls back to the normal picture when
    // there is none. If that is missing too, nothing is drawn.
    HBITMAP bitmap = isDisabled() ? bitmaps_.get(imageName_ + u"_disabled", window) : nullptr;
    if (!bitmap)
        bitmap = bitmaps_.get(imageName_, window);
    BITMAP description{};
    if (!bitmap || !GetObjectW(bitmap, sizeof(description), &description))
        return;
    const LONG width = description.bmWidth;
    const LONG height = description.bmHeight;
    const BitmapContext source(context, bitmap);
    // The picture is centred at its own size, not stretched: 16 pixels in a width of 100 start 42
    // from the left. One larger than the area gets a negative offset and juts out evenly on both
    // sides. The top left pixel sets the colour that is left out, so a picture must have its
    // background there.
    TransparentBlt(context, rectangle.left + (rectangle.right - rectangle.left - width) / 2,
                   rectangle.top + (rectangle.bottom - rectangle.top - height) / 2, width, height,
                   source, 0, 0, width, height, GetPixel(source, 0, 0));
}
