#pragma once

#include "window/controls/pictures/bitmap_cache.h"
#include "window/coordinator.h"

class ImageBoxComponent;

// Shows where a number lies between its limits, by an indicator over a background picture.
class RangeMeter : public Coordinator, public CreatedAsObserver<RangeMeter> {
public:
    RangeMeter(std::u16string name, std::shared_ptr<Application> application, HWND window,
               std::shared_ptr<LocalStorage> storage, std::u16string imageName);

    // The first one stays.
    void attachImageBox(const std::shared_ptr<ImageBoxComponent>& component);
    std::u16string getClassName() const override { return u"RangeMeter"; }

protected:
    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override;
    // Each model has its own limits.
    void onUpdateAvailability() override { onInitialize(); }

private:
    std::shared_ptr<ImageBoxComponent> imageBox_;
    std::u16string imageName_;
    int value_ = 0;
    int minimum_ = -1;
    int maximum_ = -1;
    BitmapCache bitmaps_;
};
