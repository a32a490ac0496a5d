#pragma once

#include "window/coordinator.h"

class ImageBoxComponent;

// Draws the picture that belongs to the present state into an image box, when the box is painted.
class StateImageCoordinator : public Coordinator {
public:
    // The first one stays.
    void attachImageBox(const std::shared_ptr<ImageBoxComponent>& component);

protected:
    StateImageCoordinator(std::u16string name, std::shared_ptr<Application> application,
                          HWND window, const std::u16string& prefix,
                          const std::u16string& imageName);

    void onInitialize() override { onRefresh(); }
    void onUpdate() override;
    // Has the box painted when the state isn't the one shown.
    void showState(const std::u16string& state, bool disabled);

private:
    std::shared_ptr<ImageBoxComponent> imageBox_;
    std::u16string imageName_;
    std::u16string state_;
    bool disabled_ = false;
};

// By an item's value.
class ImageCoordinator : public StateImageCoordinator, public CreatedAsObserver<ImageCoordinator> {
public:
    // An empty item name stands for the coordinator's own.
    ImageCoordinator(const std::u16string& name, std::shared_ptr<Application> application,
                     HWND window, const std::u16string& itemName, const std::u16string& prefix);
    std::u16string getClassName() const override { return u"ImageCoordinator"; }

protected:
    void onRefresh() override;

private:
    std::u16string itemName_;
};

// By how two numbers compare with a third: "+-" when the first is above it, the second below.
class XYImageCoordinator : public StateImageCoordinator,
                           public CreatedAsObserver<XYImageCoordinator> {
public:
    // Empty names stand for the coordinator's own.
    XYImageCoordinator(const std::u16string& name, std::shared_ptr<Application> application,
                       HWND window, const std::u16string& imageName,
                       const std::u16string& itemNameX, const std::u16string& itemNameY, int base,
                       const std::u16string& prefix);
    std::u16string getClassName() const override { return u"XYImageCoordinator"; }

protected:
    void onRefresh() override;

private:
    std::u16string itemNameX_;
    std::u16string itemNameY_;
    int base_;
};
