/*
 * Passes the holders' calls on to the controls they share. Each call checks for a missing control
 * first: setters then do nothing, and getters return an empty text, false or zero.
 */
#include "coordinator/values/component_holder.h"

#include "window/controls/text/edit_box_component.h"

std::u16string EditBoxHolder::getValue() const {
    return component_ ? component_->getValue() : std::u16string();
}

void EditBoxHolder::setValue(const std::u16string& text) {
    if (component_)
        component_->setText(text);
}

void EditBoxHolder::setLengthLimits(DWORD minimum, DWORD maximum) {
    if (component_)
        component_->setLengthRange(minimum, maximum);
}

void EditBoxHolder::setCharType(const std::u16string& type) {
    if (component_)
        component_->setCharType(type);
}

// Required means that the edit box checks for an empty text; isRequired reads the same setting
// back.
void EditBoxHolder::setRequired(bool required) {
    if (component_)
        component_->setCheckEmpty(required);
}

void EditBoxHolder::setProhibitedTexts(const WideStrings& texts) {
    if (component_)
        component_->setForbiddenValues(texts);
}

bool EditBoxHolder::isRequired() const {
    return component_ && component_->checkEmpty();
}

// Zero can also mean that there is no control.
DWORD EditBoxHolder::getMaxLength() const {
    return component_ ? component_->maxLength() : 0;
}

DWORD EditBoxHolder::getMinLength() const {
    return component_ ? component_->minLength() : 0;
}

// The one call that reaches a static text; the others are answered in the header.
void StaticTextHolder::setValue(const std::u16string& text) {
    if (component_)
        component_->setText(text);
}
