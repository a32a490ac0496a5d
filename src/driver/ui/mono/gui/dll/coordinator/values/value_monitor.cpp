#include "coordinator/values/value_monitor.h"

#include "foundation/text/strings.h"
#include "window/application.h"
#include "window/gui_component.h"
#include "window/wordings.h"

void ValueMonitor::attachTextComponent(const std::shared_ptr<GuiComponent>& component) {
    textComponent_ = component;
}

void ValueMonitor::attachWholeGui(const std::shared_ptr<GuiComponent>& component) {
    if (!wholeGui_)
        wholeGui_ = component;
}

void ValueMonitor::onRefresh() {
    if (!application())
        return;
    if (const CDB_Item_S* item = application()->getItem(getName())) {
        const std::u16string value = textOrEmpty(item->currentValue);
        if (value != lastValue_ || value.empty()) {
            lastValue_ = value;
            if (textComponent_ && settings())
                textComponent_->setText(composeText());
        }
    }
    if (wholeGui_)
        wholeGui_->enable();
}

std::u16string ValueMonitor::composeText() const {
    std::u16string value = getElementWording(settings(), getName(), lastValue_);
    if (value.empty())
        value = lastValue_;
    if (masked_)
        value.assign(value.size(), u'*');
    if (!showItemName_)
        return value;
    const std::u16string itemName = getWording(settings(), getName());
    return (itemName.empty() ? getName() : itemName) + u"\r\n" + value;
}
