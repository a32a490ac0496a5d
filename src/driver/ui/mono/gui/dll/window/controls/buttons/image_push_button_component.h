/*
 * Extends the push button with a picture that it paints itself. Clicks and focus stay with the
 * base class; this class replaces the making of the window and adds the handling of the parent's
 * drawing messages. The name and storage of the picture are filled in by create, so a component
 * made by the inherited constructor alone has neither.
 */
#pragma once

#include <commctrl.h>

#include "window/controls/buttons/push_button_component.h"
#include "window/controls/pictures/bitmap_cache.h"

// A push button with a picture instead of a text.
class ImagePushButtonComponent : public PushButtonComponent {
public:
    static std::shared_ptr<ImagePushButtonComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<LocalStorage>& storage, const std::u16string& imageName,
        WORD controlId);
    using PushButtonComponent::PushButtonComponent;

    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    std::u16string getClassName() const override { return u"ImagePushButtonComponent"; }

protected:
    // Sets ownerDraw_ and prepares bitmaps_, on which the drawing methods depend.
    HWND createWindow() override;

private:
    // Without visual styles the whole button is drawn here, its frame included.
    void drawOwnerItem(const DRAWITEMSTRUCT& item);
    void drawCustom(const NMCUSTOMDRAW& draw);
    // Takes the rectangle by value because it shrinks it while drawing.
    void drawFrame(HDC context, RECT rectangle, bool pushed);
    void drawBitmap(HDC context, const RECT& rectangle);

    bool ownerDraw_ = false;
    std::shared_ptr<LocalStorage> storage_;
    // The base name; "_disabled" is added for the disabled state.
    std::u16string imageName_;
    BitmapCache bitmaps_;
};
