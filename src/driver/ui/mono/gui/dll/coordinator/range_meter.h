#pragma once

#include <wingdi.h>

#include <map>

#include "coordinator/coordinator.h"

class ImageBoxComponent;
class LocalStorage;

// Shows where a number lies between its limits, by an indicator over a background picture.
class RangeMeter : public Coordinator, public CreatedAsObserver<RangeMeter> {
public:
    RangeMeter(std::u16string name, std::shared_ptr<Application> application, HWND window,
               std::shared_ptr<LocalStorage> storage, std::u16string imageName);
    ~RangeMeter() override;

    // The first one stays.
    void attachImageBox(const std::shared_ptr<ImageBoxComponent>& component);
    std::u16string getClassName() const override { return u"RangeMeter"; }

protected:
    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override;

private:
    // Null when there is no such picture; it isn't looked for again.
    HBITMAP loadBitmap(const std::u16string& name, HDC context);

    std::shared_ptr<ImageBoxComponent> imageBox_;
    std::shared_ptr<LocalStorage> storage_;
    std::u16string imageName_;
    int value_ = 0;
    int minimum_ = -1;
    int maximum_ = -1;
    std::map<std::u16string, HBITMAP> bitmaps_;
};
