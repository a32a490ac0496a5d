#pragma once

#include <map>

#include "window/coordinator.h"

class GuiComponent;
class ShortcutModel;

// Stores the present settings as a personal shortcut, under the name and comment that the user
// typed in the dialog before.
class ShortcutRegister : public Coordinator, public CreatedAsObserver<ShortcutRegister> {
public:
    // The window is the one that warnings stand before.
    ShortcutRegister(std::u16string name, std::shared_ptr<Application> application,
                     std::shared_ptr<ShortcutModel> model, HWND window);
    ~ShortcutRegister() override;

    // "register" is the button. A key keeps its first component.
    void addComponent(const std::u16string& key, const std::shared_ptr<GuiComponent>& component);
    std::u16string getClassName() const override { return u"ShortcutRegister"; }

protected:
    void onInitialize() override {}
    void onUpdate() override;
    void onRefresh() override;

private:
    std::map<std::u16string, std::shared_ptr<GuiComponent>> components_;
    std::shared_ptr<ShortcutModel> model_;
};
