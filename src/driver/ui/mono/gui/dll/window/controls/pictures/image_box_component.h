#pragma once

#include "window/controls/pictures/bitmap_cache.h"
#include "window/gui_component.h"

// A picture: either always the same, or drawn by the coordinator whenever the box is painted.
class ImageBoxComponent : public GuiComponent {
public:
    // Transparent is what has the colour of a picture's first pixel. Empty without the settings
    // interface.
    static std::shared_ptr<ImageBoxComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<LocalStorage>& storage, bool transparent, bool keepAspect);
    static std::shared_ptr<ImageBoxComponent> createWithImage(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<LocalStorage>& storage, const std::u16string& imageName,
        bool transparent, bool rightToLeft, bool keepAspect);
    using GuiComponent::GuiComponent;

    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    std::u16string getClassName() const override { return u"ImageBoxComponent"; }

    // These draw, while the coordinator is asked to. Positions count from the box's corner.
    bool drawDC(HDC source, LONG width, LONG height, bool transparent);
    bool drawImage(const std::u16string& name, const std::u16string& suffix, LONG x, LONG y);
    // Null unless the box is being painted.
    HDC getDrawingDC() const { return drawingContext_; }
    bool blit(HDC source, LONG width, LONG height, LONG x, LONG y);

protected:
    HWND createWindow() override;
    void setPicture(const std::shared_ptr<LocalStorage>& storage, const std::u16string& imageName,
                    bool transparent, bool keepAspect);
    // Left free on every side, in pixels.
    void setMargin(LONG margin) { margin_ = margin; }
    void drawItem(HDC context);

private:
    HDC drawingContext_ = nullptr;
    // Empty when the coordinator draws.
    std::u16string imageName_;
    bool pictureTransparent_ = false;
    bool keepAspect_ = false;
    BitmapCache bitmaps_;
    LONG margin_ = 0;
};
