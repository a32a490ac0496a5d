/*
 * Carries the values of two "geneinneritem" items over to the items that describe the model's
 * colour ability and largest paper. A value whose source or target is missing is left as it is,
 * except that "colorspec" can do without its source.
 */
#include "model/inner_item_value_applier.h"

#include "model/item_table.h"

void InnerItemValueApplier::apply() {
    applyModelColorType();
    applyMaxPaperSize();
}

void InnerItemValueApplier::applyMaxPaperSize() {
    const CapsItem* source = table_.find(u"geneinneritem_maxpapersize");
    CapsItem* target = table_.find(u"maxpapersize");
    if (source && target)
        target->setCurrentValue(source->currentValue(), SetNow);
}

void InnerItemValueApplier::applyModelColorType() {
    const CapsItem* colorType = table_.find(u"geneinneritem_modelcolortype");
    CapsItem* colorBw = table_.find(u"colorbw");

    const bool offersColor = colorBw && colorBw->hasOption(u"color");
    // Without a colour type, offering "color" is enough; with one, it must say "color" as well.
    const bool isColor = offersColor && (!colorType || colorType->currentValue() == u"color");
    if (CapsItem* colorSpec = table_.find(u"colorspec"))
        colorSpec->setCurrentValue(isColor ? u"color" : u"monochrome", SetNow);

    CapsItem* printerColorSpec = table_.find(u"printer_colorspec");
    if (!colorType || !printerColorSpec || !colorBw)
        return;
    if (colorType->currentValue() == u"monochrome") {
        printerColorSpec->setCurrentValue(u"monochrome", SetNow);
        // A monochrome model also has its colour choice set and saved; otherwise that choice isn't
        // touched.
        colorBw->setCurrentValue(u"blackandwhite", SetNow);
        colorBw->saveValue();
    } else {
        printerColorSpec->setCurrentValue(u"color", SetNow);
    }
}
