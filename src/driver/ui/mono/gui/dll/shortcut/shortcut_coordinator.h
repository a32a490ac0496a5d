#pragma once

#include <map>
#include <optional>

#include "foundation/system/basic_types.h"
#include "window/coordinator.h"

class CommandInvoker;
class GuiComponent;
class ListViewComponent;
class ShortcutIconImage;
class ShortcutModel;
class ShortcutSelection;
class StringConfigCoordinator;

// The list from which the user chooses a shortcut, which takes effect at once.
class ShortcutCoordinator : public Coordinator, public CreatedAsObserver<ShortcutCoordinator> {
public:
    ShortcutCoordinator(std::u16string name, std::shared_ptr<Application> application, HWND window,
                        MetaDataIF* settings, std::shared_ptr<ShortcutModel> model,
                        std::shared_ptr<ShortcutIconImage> iconImage);
    ~ShortcutCoordinator() override;

    void setList(const std::shared_ptr<ListViewComponent>& list);
    // Runs when the settings that match no shortcut are double-clicked.
    void setRegisterInvoker(const std::shared_ptr<CommandInvoker>& invoker);
    // Shows the current shortcut's name.
    void setCurrentTitle(const std::shared_ptr<StringConfigCoordinator>& title);
    // "label_list" and "label_icon", each shown in its view. A name keeps its first component.
    void addMember(const std::u16string& name, const std::shared_ptr<GuiComponent>& component);
    std::u16string getClassName() const override { return u"ShortcutCoordinator"; }

protected:
    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override;

private:
    // Null without a list or shortcuts. Replaced when the stored shortcuts are read again.
    ShortcutSelection* selection() const;
    void syncList();
    void refreshRows();
    void applyViewMode();
    void onDoubleClick();
    void warnOfFailed(const WideStrings& failed) const;

    std::shared_ptr<ListViewComponent> list_;
    std::map<std::u16string, std::shared_ptr<GuiComponent>> members_;
    std::shared_ptr<ShortcutModel> model_;
    std::shared_ptr<ShortcutIconImage> iconImage_;
    std::shared_ptr<CommandInvoker> registerInvoker_;
    std::shared_ptr<StringConfigCoordinator> currentTitle_;
    // The list keeps it weakly.
    std::shared_ptr<Updatable> doubleClickHandler_;
    std::u16string currentId_;
    WideStrings shownIds_;
    std::optional<bool> isReport_;
};
