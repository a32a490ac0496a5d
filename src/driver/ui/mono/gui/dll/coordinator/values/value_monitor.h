#pragma once

#include "window/coordinator.h"

class GuiComponent;

// Shows an item's value in words.
class ValueMonitor : public Coordinator, public CreatedAsObserver<ValueMonitor> {
public:
    // With `masked`, a star stands for each character.
    ValueMonitor(std::u16string name, std::shared_ptr<Application> application,
                 MetaDataIF* settings, bool showItemName, bool masked)
        : Coordinator(std::move(name), std::move(application), nullptr, settings),
          showItemName_(showItemName),
          masked_(masked) {}

    void attachTextComponent(const std::shared_ptr<GuiComponent>& component);
    // The first one stays.
    void attachWholeGui(const std::shared_ptr<GuiComponent>& component);
    std::u16string getClassName() const override { return u"ValueMonitor"; }

protected:
    void onInitialize() override {}
    void onUpdate() override {}
    void onRefresh() override;

private:
    std::u16string composeText() const;

    std::shared_ptr<GuiComponent> textComponent_;
    std::shared_ptr<GuiComponent> wholeGui_;
    std::u16string lastValue_;
    bool showItemName_;
    bool masked_;
};
