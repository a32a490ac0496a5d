#include "coordinator/displays/display_switcher.h"

#include "foundation/text/strings.h"
#include "window/application.h"
#include "window/gui_component.h"

void DisplaySwitcher::addTarget(const std::u16string& value,
                                const std::shared_ptr<GuiComponent>& component) {
    targets_.emplace(value, component);
}

void DisplaySwitcher::onRefresh() {
    if (!application())
        return;
    const CDB_Item_S* item = isEverythingHidden() ? nullptr : application()->getItem(getName());
    std::shared_ptr<GuiComponent> chosen;
    if (!item || item->hidden) {
        selectedValue_.reset();
    } else {
        const std::u16string value = textOrEmpty(item->currentValue);
        if (selectedValue_ == value)
            return;
        selectedValue_ = value;
        auto target = targets_.find(value);
        if (target == targets_.end())
            target = targets_.find(u"@otherwise");
        if (target != targets_.end())
            chosen = target->second;
    }
    for (const auto& [value, component] : targets_) {
        if (component && component != chosen)
            component->deactivate();
    }
    if (chosen)
        chosen->realize();
    if (selectedValue_ && refreshAfterSwitch_)
        application()->update(true, false);
}

DisplaySwitcherWithCondition::DisplaySwitcherWithCondition(std::u16string name,
                                                           std::shared_ptr<Application> application,
                                                           HWND window,
                                                           const std::u16string& condition)
    : DisplaySwitcher(std::move(name), std::move(application), window) {
    constexpr std::u16string_view blanks = u" \t\r\n\v\f";
    const std::size_t start = condition.find_first_not_of(blanks);
    if (start == std::u16string::npos)
        return;
    const std::u16string_view text = std::u16string_view(condition).substr(
        start, condition.find_last_not_of(blanks) + 1 - start);
    const std::size_t first = text.find(u' ');
    const std::size_t second = first == text.npos ? first : text.find(u' ', first + 1);
    if (second == text.npos)
        return;
    const std::u16string_view operation = text.substr(first + 1, second - first - 1);
    if (operation != u"==" && operation != u"!=")
        return;
    itemName_ = text.substr(0, first);
    isEqual_ = operation == u"==";
    value_ = text.substr(second + 1);
}

bool DisplaySwitcherWithCondition::isEverythingHidden() {
    const CDB_Item_S* item = itemName_.empty() ? nullptr : application()->getItem(itemName_);
    return item && (textOrEmpty(item->currentValue) == value_) == isEqual_;
}
