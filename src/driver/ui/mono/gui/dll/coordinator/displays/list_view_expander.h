#pragma once

#include "window/coordinator.h"

class GuiComponent;
class ListViewComponent;
class LocalStorage;
class SubScreenBase;

// Lets a list view grow over a sub-screen and shrink again.
class ListViewExpander : public Coordinator, public CreatedAsObserver<ListViewExpander> {
public:
    // The state is kept under `storeUri`, unless that is empty.
    ListViewExpander(std::u16string name, std::shared_ptr<Application> application, HWND window,
                     MetaDataIF* settings, std::shared_ptr<LocalStorage> storage,
                     std::u16string storeUri);

    // In layout units.
    void setExpandedGeometry(int width, int height, int iconSpacingX, int iconSpacingY);
    void setCollapsedGeometry(int width, int height, int iconSpacingX, int iconSpacingY);
    // Its text tells what a click does next.
    void setStateTarget(const std::shared_ptr<GuiComponent>& component);
    void setListView(const std::shared_ptr<ListViewComponent>& component);
    // Hidden while the list is expanded.
    void setToggleComponent(const std::shared_ptr<SubScreenBase>& subScreen);
    void apply();
    std::u16string getClassName() const override { return u"ListViewExpander"; }

protected:
    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override {}

private:
    struct Geometry {
        int width = 0;
        int height = 0;
        int iconSpacingX = 0;
        int iconSpacingY = 0;
    };
    std::u16string getStateText() const;

    std::shared_ptr<GuiComponent> stateTarget_;
    std::shared_ptr<ListViewComponent> listView_;
    std::shared_ptr<SubScreenBase> toggleTarget_;
    Geometry expandedGeometry_;
    Geometry collapsedGeometry_;
    std::shared_ptr<LocalStorage> storage_;
    std::u16string storeUri_;
    bool expanded_ = false;
};
