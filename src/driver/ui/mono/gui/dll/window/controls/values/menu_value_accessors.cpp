#include "window/controls/values/menu_value_accessors.h"

void TabValueAccessor::addItem(const std::u16string& value, const std::u16string& text,
                               bool unavailable) {
    if (component_ && !unavailable)
        component_->addTab(value, text);
}

void TabValueAccessor::addValue(const std::u16string& value, bool unavailable) {
    if (component_ && !unavailable)
        component_->addTabByName(value);
}

void TabValueAccessor::select(const std::u16string& value) {
    if (component_)
        component_->selectTab(value);
}

std::u16string TabValueAccessor::getValue() {
    return component_ ? component_->getSelectedTab() : std::u16string();
}

void MenuTreeValueAccessor::clear() {
    if (component_)
        component_->clearItems();
}

void MenuTreeValueAccessor::addItem(const std::u16string& value, const std::u16string& text,
                                    bool unavailable) {
    if (!component_ || unavailable)
        return;
    const auto [parentPath, name] = splitTreePath(value);
    component_->addItem(parentPath, name, text);
}

void MenuTreeValueAccessor::addValue(const std::u16string& value, bool unavailable) {
    if (!component_ || unavailable)
        return;
    const auto [parentPath, name] = splitTreePath(value);
    component_->addItemByValue(parentPath, name);
}

void MenuTreeValueAccessor::select(const std::u16string& value) {
    if (!component_)
        return;
    const auto [parentPath, name] = splitTreePath(value);
    component_->selectItem(parentPath, name);
}

std::u16string MenuTreeValueAccessor::getValue() {
    return component_ ? joinTreePath(component_->getSelectedItem()) : std::u16string();
}

void MenuListValueAccessor::clear() {
    if (component_)
        component_->clearItems();
}

void MenuListValueAccessor::addItem(const std::u16string& value, const std::u16string& text,
                                    bool unavailable) {
    if (component_ && !unavailable)
        component_->addItem(value, {text}, u"", false);
}

void MenuListValueAccessor::addValue(const std::u16string& value, bool unavailable) {
    if (component_ && !unavailable)
        component_->addItemByValue(value, u"");
}

void MenuListValueAccessor::select(const std::u16string& value) {
    if (component_)
        component_->setValue(value);
}

std::u16string MenuListValueAccessor::getValue() {
    return component_ ? component_->getValue() : std::u16string();
}
