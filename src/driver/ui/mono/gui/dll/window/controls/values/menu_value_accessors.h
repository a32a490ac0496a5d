// The accessors of the controls whose entries name sub-screens. Each may be without its control; it
// does nothing then.
#pragma once

#include <memory>

#include "window/controls/lists/list_view_component.h"
#include "window/controls/lists/tab_component.h"
#include "window/controls/lists/tree_view_component.h"
#include "window/controls/values/value_accessor.h"

class TabValueAccessor : public ValueAccessor {
public:
    explicit TabValueAccessor(std::shared_ptr<TabComponent> component)
        : component_(std::move(component)) {}

    // Tabs are filled once.
    void clear() override {}
    void addItem(const std::u16string& value, const std::u16string& text,
                 bool unavailable) override;
    void addValue(const std::u16string& value, bool unavailable) override;
    void select(const std::u16string& value) override;
    std::u16string getValue() override;
    void selectNext() override {}

private:
    std::shared_ptr<TabComponent> component_;
};

// A value with slashes names an entry by its parents.
class MenuTreeValueAccessor : public ValueAccessor {
public:
    explicit MenuTreeValueAccessor(std::shared_ptr<TreeViewComponent> component)
        : component_(std::move(component)) {}

    void clear() override;
    void addItem(const std::u16string& value, const std::u16string& text,
                 bool unavailable) override;
    void addValue(const std::u16string& value, bool unavailable) override;
    void select(const std::u16string& value) override;
    std::u16string getValue() override;
    void selectNext() override {}

private:
    std::shared_ptr<TreeViewComponent> component_;
};

class MenuListValueAccessor : public ValueAccessor {
public:
    explicit MenuListValueAccessor(std::shared_ptr<ListViewComponent> component)
        : component_(std::move(component)) {}

    void clear() override;
    void addItem(const std::u16string& value, const std::u16string& text,
                 bool unavailable) override;
    void addValue(const std::u16string& value, bool unavailable) override;
    void select(const std::u16string& value) override;
    std::u16string getValue() override;
    void selectNext() override {}

private:
    std::shared_ptr<ListViewComponent> component_;
};
