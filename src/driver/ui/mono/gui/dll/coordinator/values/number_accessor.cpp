/*
 * Forwards a number and its range to an up-down box; without a box, setters do nothing and the
 * value reads as 0.
 */
#include "coordinator/values/number_accessor.h"

#include "window/controls/text/up_down_box_component.h"

void UpDownBoxValueAccessor::setRange(int minimum, int maximum, int decimals) {
    if (component_)
        component_->setRange(minimum, maximum, decimals);
}

int UpDownBoxValueAccessor::getValue() const {
    return component_ ? component_->getPosition() : 0;
}

void UpDownBoxValueAccessor::setValue(int value) {
    if (component_)
        component_->setPosition(value);
}
