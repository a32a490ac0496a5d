#pragma once

#include "foundation/system/basic_types.h"
#include "window/controls/items/wording_lookup.h"
#include "window/gui_component.h"

// A row of tabs.
class TabComponent : public GuiComponent {
public:
    static std::shared_ptr<TabComponent> create(const std::u16string& name,
                                                const ComponentPlacement& placement,
                                                HWND parentWindow,
                                                const std::shared_ptr<Coordinator>& coordinator,
                                                const std::shared_ptr<ControlIdPool>& idPool,
                                                MetaDataIF* settings);
    using GuiComponent::GuiComponent;

    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    std::u16string getClassName() const override { return u"TabComponent"; }

    void addTab(const std::u16string& name, const std::u16string& text);
    // Shows the name's wording.
    void addTabByName(const std::u16string& name);
    // The first tab when none has the name.
    void selectTab(const std::u16string& name);
    std::u16string getSelectedTab() const;

protected:
    HWND createWindow() override;

private:
    // In the order of the tabs.
    WideStrings names_;
};
