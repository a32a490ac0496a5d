/*
 * Places an indicator over a background picture in proportion to an item's value. onInitialize
 * takes the limits from the item of the coordinator's own name, onRefresh takes its value, and
 * both only invalidate the box. onUpdate does the drawing from the stored numbers and the cached
 * bitmaps.
 */
#include "coordinator/displays/range_meter.h"

#include "foundation/capabilities/feature_values.h"
#include "foundation/text/decimal_text.h"
#include "foundation/text/strings.h"
#include "window/application.h"
#include "window/controls/pictures/image_box_component.h"
#include "window/gdi_objects.h"

RangeMeter::RangeMeter(std::u16string name, std::shared_ptr<Application> application, HWND window,
                       std::shared_ptr<LocalStorage> storage, std::u16string imageName)
    : Coordinator(std::move(name), std::move(application), window, nullptr),
      imageName_(std::move(imageName)) {
    bitmaps_.setSource(std::move(storage), false);
}

void RangeMeter::attachImageBox(const std::shared_ptr<ImageBoxComponent>& component) {
    if (!imageBox_)
        imageBox_ = component;
}

void RangeMeter::onInitialize() {
    const CDB_Item_S* item = application() ? application()->getItem(getName()) : nullptr;
    // The kind is checked before the cast, as kindData has no type of its own. Without usable
    // limits the earlier ones stay.
    if (item && isItemKind(item->kind, u"range") && item->kindData) {
        const auto* limits = static_cast<const CDB_RangeInfo_S*>(item->kindData);
        minimum_ = limits->minimum;
        maximum_ = limits->maximum;
    }
    // onRefresh invalidates only when the value changes, so new limits with an unchanged value
    // need this to be seen.
    if (imageBox_)
        imageBox_->invalidate(false);
    onRefresh();
}

void RangeMeter::onRefresh() {
    const CDB_Item_S* item = application() ? application()->getItem(getName()) : nullptr;
    if (!imageBox_ || !item || !isItemKind(item->kind, u"range"))
        return;
    // The conversion to int drops the fraction: "3.7" counts as 3.
    const int value = parseDouble(textOrEmpty(item->currentValue), 0);
    if (value == value_)
        return;
    value_ = value;
    imageBox_->invalidate(false);
}

void RangeMeter::onUpdate() {
    const HDC paint = imageBox_ ? imageBox_->getDrawingDC() : nullptr;
    // Equal limits, as before any are known, would make the division below divide by zero.
    if (!paint || maximum_ == minimum_)
        return;
    const HBITMAP background = bitmaps_.get(imageName_, paint);
    const HBITMAP indicator = bitmaps_.get(u"meter_indication", paint);
    BITMAP scale{};
    BITMAP mark{};
    if (!background || !indicator || !GetObjectW(background, sizeof(scale), &scale) ||
        !GetObjectW(indicator, sizeof(mark), &mark))
        return;
    // The indicator's left edge moves over the width that the indicator leaves free. With limits 0
    // and 100, value 25 and widths 220 and 20, x is 25 * 200 / 100 = 50. The 64-bit type keeps the
    // differences and the product from overflowing.
    const long long room = scale.bmWidth - mark.bmWidth;
    const auto x = static_cast<int>((static_cast<long long>(value_) - minimum_) * room /
                                    (static_cast<long long>(maximum_) - minimum_));
    const BitmapContext from(paint, background);
    // Drawn on a copy, because the cached background would otherwise keep each earlier mark. The
    // picture is declared before its context, so the context goes first; GDI doesn't delete a
    // bitmap that is still selected.
    const UniqueBitmap picture(CreateCompatibleBitmap(from, scale.bmWidth, scale.bmHeight));
    if (!picture)
        return;
    const BitmapContext target(paint, picture.get());
    BitBlt(target, 0, 0, scale.bmWidth, scale.bmHeight, from, 0, 0, SRCCOPY);
    const BitmapContext markFrom(paint, indicator);
    // The indicator's top left pixel gives the colour that is left out.
    TransparentBlt(target, x, 0, mark.bmWidth, mark.bmHeight, markFrom, 0, 0, mark.bmWidth,
                   mark.bmHeight, GetPixel(markFrom, 0, 0));
    imageBox_->drawDC(target, scale.bmWidth, scale.bmHeight, false);
}
