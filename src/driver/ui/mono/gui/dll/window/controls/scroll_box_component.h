#pragma once

#include "window/controls/text/value_edit_box_component.h"
#include "window/controls/with_buddy.h"

// A scroll bar; its position is the number of a field beside it.
class ScrollBoxComponent : public WithBuddy<GuiComponent, ValueEditBoxComponent> {
public:
    // A coarse bar moves by whole steps, and tells its coordinator only of these and of the ends.
    static std::shared_ptr<ScrollBoxComponent> create(
        const std::u16string& name, const ComponentPlacement& placement,
        const ComponentPlacement& buddyPlacement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings, bool coarse);
    using WithBuddy::WithBuddy;

    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    void refreshText() override;
    bool setFocus() override { return false; }
    void setStyle(DWORD bits, bool replace) override;
    void clearStyle(DWORD bits) override;
    std::u16string getClassName() const override { return u"ScrollBoxComponent"; }

    // One of SB_LINEUP and its family.
    void onScroll(int code);
    // A step of 0 is a twentieth of the way.
    void setRange(LONG first, LONG second, LONG step, DWORD decimals);
    // The window that the bar scrolls: one page is its height, and its wheel turns the bar.
    void setScrollTarget(HWND window);
    LONG getPosition() const;
    // As near as the range allows.
    void scrollTo(LONG position);
    // Of the bar alone.
    void setPosition(LONG position);

protected:
    HWND createWindow() override;

private:
    void showScrollInfo();
    LONG largestPosition() const;
    LONG limit(LONG position) const;
    LONG trackedPosition(LONG fallback) const;
    // The bar or what it scrolls.
    bool isUnderPointer(LPARAM screenPoint) const;

    LONG minimum_ = 0;
    LONG maximum_ = 100;
    LONG page_ = 1;
    LONG position_ = 0;
    LONG step_ = 0;
    bool coarse_ = false;
    LONG lastReported_ = 0;
    HWND scrollTarget_ = nullptr;
};
