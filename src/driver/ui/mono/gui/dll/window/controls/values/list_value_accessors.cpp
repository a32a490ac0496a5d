#include "window/controls/values/list_value_accessors.h"

void EnumeratedTextAccessor::clear() {
    text_.clear();
    if (component_)
        component_->setText(text_);
}

void EnumeratedTextAccessor::addItem(const std::u16string&, const std::u16string& text,
                                     bool unavailable) {
    if (!component_ || unavailable)
        return;
    text_ += text + u"\r\n";
    component_->setText(text_);
}

void EnumeratedTextAccessor::addValue(const std::u16string& value, bool unavailable) {
    addItem(value, value, unavailable);
}

TwoStateButtonValueAccessor::TwoStateButtonValueAccessor(
    std::shared_ptr<TwoStateButtonComponent> component, const std::u16string& offName,
    const std::u16string& onName)
    : component_(std::move(component)),
      offName_(offName.empty() ? u"off" : offName),
      onName_(onName.empty() ? u"on" : onName) {}

void TwoStateButtonValueAccessor::select(const std::u16string& value) {
    if (!component_)
        return;
    if (value == onName_ && !component_->isChecked())
        component_->check();
    else if (value == offName_ && component_->isChecked())
        component_->uncheck();
}

std::u16string TwoStateButtonValueAccessor::getValue() {
    return component_ && component_->isChecked() ? onName_ : offName_;
}

void TwoStateButtonValueAccessor::selectNext() {
    if (component_)
        component_->toggle();
}
