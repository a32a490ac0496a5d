#pragma once

#include "window/controls/pictures/image_box_component.h"

// A small button beside another control, in sight while there is something to tell about it.
class BalloonIconComponent : public ImageBoxComponent {
public:
    // An explicit icon is shown and hidden by its coordinator; any other comes into sight when its
    // control is disabled.
    static std::shared_ptr<BalloonIconComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<LocalStorage>& storage, bool isExplicit);
    using ImageBoxComponent::ImageBoxComponent;

    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    void onCommand(WORD notification) override;
    void enable() override;
    // With the flag the icon goes out of sight in any case.
    void disable(bool flag = false) override;
    std::u16string getClassName() const override { return u"BalloonIconComponent"; }

    // Of an explicit icon; any other ignores them.
    void showIcon();
    void hideIcon();
    // Stays level with the component's middle from now on.
    void attachTo(const std::shared_ptr<GuiComponent>& component);

protected:
    HWND createWindow() override;

private:
    void followAnchor();

    bool isExplicit_ = false;
    std::shared_ptr<GuiComponent> anchor_;
};
