#pragma once

#include "foundation/system/basic_types.h"
#include "window/coordinator.h"

class SubScreenBase;
class ValueAccessor;

// Shows one of several sub-screens in an area, as the area's menu list chooses.
class SubScreenCoordinator : public Coordinator {
public:
    // Without a menu, the current name is shown.
    static std::shared_ptr<SubScreenCoordinator> create(
        const std::u16string& name, const std::shared_ptr<Application>& application,
        HWND pageWindow, const std::shared_ptr<SubScreenBase>& subScreen, const WideStrings& names,
        const std::u16string& currentName);
    SubScreenCoordinator(const std::u16string& name, std::shared_ptr<Application> application,
                         HWND pageWindow, std::shared_ptr<SubScreenBase> subScreen,
                         WideStrings names, std::u16string currentName);

    // Of the menu list; the first one stays.
    void attachAccessor(const std::shared_ptr<ValueAccessor>& accessor);
    std::u16string getClassName() const override { return u"SubScreenCoordinator"; }

protected:
    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override {}

private:
    void showCurrent();

    std::shared_ptr<ValueAccessor> accessor_;
    WideStrings names_;
    std::u16string currentName_;
    std::shared_ptr<SubScreenBase> subScreen_;
};
