/*
 * Paints pictures in an owner-drawn static control. The parent's WM_DRAWITEM reaches
 * handleParentMessage, and drawItem then holds the device context while it draws the fixed picture
 * or asks the coordinator to draw. The drawing methods meet in blit, which scales, offsets and
 * copies. Outside that span the context is null and they draw nothing, so a coordinator has to
 * call them from within its update.
 */
#include "window/controls/pictures/image_box_component.h"

#include <commctrl.h>

#include <cstdlib>

#include "foundation/system/scope_guard.h"
#include "window/controls/control_creation.h"
#include "window/coordinator.h"

namespace {

// A picture that nearly fits isn't scaled, which would blur it.
constexpr LONG tolerance = 3;

// Both sides of the picture must be above zero, since they are divisors here; blit checks that
// before it calls.
SIZE fitInto(SIZE available, SIZE picture) {
    if (std::abs(available.cx - picture.cx) <= tolerance &&
        std::abs(available.cy - picture.cy) <= tolerance)
        return picture;
    // Comparing the cross products tells which side limits the scale, without fractions and in 64
    // bits against overflow. A 50 by 50 picture in 200 by 100 gives 10000 and 5000, so the height
    // limits and the result is 5000 / 50 = 100 by 100.
    const long long widthBound = static_cast<long long>(available.cx) * picture.cy;
    const long long heightBound = static_cast<long long>(available.cy) * picture.cx;
    if (widthBound >= heightBound)
        return {static_cast<LONG>(heightBound / picture.cy), available.cy};
    return {available.cx, static_cast<LONG>(widthBound / picture.cx)};
}

}  // namespace

std::shared_ptr<ImageBoxComponent> ImageBoxComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, const std::shared_ptr<LocalStorage>& storage, bool transparent,
    bool keepAspect) {
    if (!settings)
        return nullptr;
    auto component = createControl<ImageBoxComponent>(name, placement, parentWindow, coordinator,
                                                      idPool, settings);
    // The empty name makes drawItem turn to the coordinator.
    component->setPicture(storage, u"", transparent, keepAspect);
    return component;
}

std::shared_ptr<ImageBoxComponent> ImageBoxComponent::createWithImage(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
    const std::shared_ptr<LocalStorage>& storage, const std::u16string& imageName, bool transparent,
    bool rightToLeft, bool keepAspect) {
    if (!settings)
        return nullptr;
    // There is no coordinator here, as the fixed picture needs none. The reading direction has to
    // be given before setPicture, which hands it on to the bitmap cache.
    auto component = createControl<ImageBoxComponent>(name, placement, parentWindow, nullptr,
                                                      idPool, settings, rightToLeft);
    component->setPicture(storage, imageName, transparent, keepAspect);
    return component;
}

void ImageBoxComponent::setPicture(const std::shared_ptr<LocalStorage>& storage,
                                   const std::u16string& imageName, bool transparent,
                                   bool keepAspect) {
    bitmaps_.setSource(storage, isRightToLeft());
    imageName_ = imageName;
    pictureTransparent_ = transparent;
    keepAspect_ = keepAspect;
}

HWND ImageBoxComponent::createWindow() {
    return createChildWindow(WC_STATICW, u"", WS_GROUP | SS_CENTERIMAGE | SS_OWNERDRAW);
}

bool ImageBoxComponent::handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                                            LRESULT& result) {
    if (GuiComponent::handleParentMessage(parent, message, wParam, lParam, result))
        return true;
    if (message != WM_DRAWITEM)
        return false;
    const auto& item = *reinterpret_cast<const DRAWITEMSTRUCT*>(lParam);
    // The parent gets WM_DRAWITEM for all its owner-drawn children, so the control's number
    // decides whether this one is meant.
    if (item.CtlID != getControlId())
        return false;
    drawItem(item.hDC);
    result = TRUE;
    return true;
}

void ImageBoxComponent::drawItem(HDC context) {
    // However the drawing ends, the context is forgotten, because it is valid only while this
    // message is handled.
    const ScopeGuard done([this] { drawingContext_ = nullptr; });
    drawingContext_ = context;
    // Keeps bitmaps from being mirrored on a right-to-left window; the cache looks for mirrored
    // pictures of its own.
    SetLayout(context, LAYOUT_BITMAPORIENTATIONPRESERVED);
    if (imageName_.empty())
        updateCoordinator();
    else
        drawImage(imageName_, u"", 0, 0);
}

bool ImageBoxComponent::drawDC(HDC source, LONG width, LONG height, bool transparent) {
    // The choice stays in force for later calls of drawImage and blit too.
    pictureTransparent_ = transparent;
    // A hidden box counts as success here, whereas drawImage returns false for it.
    return isHidden() || blit(source, width, height, 0, 0);
}

bool ImageBoxComponent::drawImage(const std::u16string& name, const std::u16string& suffix, LONG x,
                                  LONG y) {
    if (!drawingContext_ || isHidden())
        return false;
    // The suffix picks a variant: icon with the suffix off is looked up as icon_off.
    const HBITMAP bitmap =
        bitmaps_.get(suffix.empty() ? name : name + u"_" + suffix, drawingContext_);
    BITMAP description{};
    if (!bitmap || !GetObjectW(bitmap, sizeof(description), &description))
        return false;
    // The temporary context holds the bitmap until the whole call has returned. True means that
    // the picture was found; the result of the copying isn't passed on.
    blit(BitmapContext(drawingContext_, bitmap), description.bmWidth, description.bmHeight, x, y);
    return true;
}

bool ImageBoxComponent::blit(HDC source, LONG width, LONG height, LONG x, LONG y) {
    if (!drawingContext_ || !getWindow() || width <= 0 || height <= 0)
        return false;
    SIZE size{width, height};
    // Without keepAspect the picture is copied at its own size, and the size of the box plays no
    // part.
    if (keepAspect_) {
        const RECT bounds = getBounds();
        size = fitInto(
            {bounds.right - bounds.left - 2 * margin_, bounds.bottom - bounds.top - 2 * margin_},
            size);
        SetStretchBltMode(drawingContext_, HALFTONE);
        // HALFTONE stretching needs the brush origin set anew after the mode, or the brushes can
        // be misaligned.
        SetBrushOrgEx(drawingContext_, 0, 0, nullptr);
    }
    const LONG left = margin_ + x;
    const LONG top = margin_ + y;
    if (pictureTransparent_)
        return TransparentBlt(drawingContext_, left, top, size.cx, size.cy, source, 0, 0, width,
                              height, GetPixel(source, 0, 0));
    return StretchBlt(drawingContext_, left, top, size.cx, size.cy, source, 0, 0, width, height,
                      SRCCOPY);
}
