#pragma once

#include <functional>
#include <map>

#include "coordinator/coordinator.h"
#include "foundation/system/basic_types.h"

class GuiComponent;
class ListViewComponent;
class Shortcut;
class ShortcutCollection;
class ShortcutGroup;
class ShortcutModel;

// The page on which stored shortcuts are renamed, arranged, shared, deleted, exported and imported.
// Nothing of it is stored before store.
class ShortcutManager : public Coordinator, public CreatedAsObserver<ShortcutManager> {
public:
    // In shared mode, the shortcuts for all users are there, too.
    ShortcutManager(std::u16string name, std::shared_ptr<Application> application, HWND window,
                    MetaDataIF* settings, std::shared_ptr<ShortcutModel> model, bool sharedMode);
    ~ShortcutManager() override;

    // The first one stays.
    void attachList(const std::shared_ptr<ListViewComponent>& list);
    // "up", "down", "delete", "import", "export", "name", "comment" and "share". A name keeps its
    // first component.
    void addMember(const std::u16string& name, const std::shared_ptr<GuiComponent>& component);

    void store();
    void rollBack();
    void up();
    void down();
    void deleteShortcut();
    void restore();
    void importShortcut();
    void exportShortcut();
    std::u16string getClassName() const override { return u"ShortcutManager"; }

protected:
    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override;

private:
    ShortcutCollection* collection() const;
    std::shared_ptr<Shortcut> selected() const;
    bool changeGroups(const std::function<bool(ShortcutGroup&)>& operation);
    void selectFirst();
    void publishSelection();
    void fillList();
    void updateSelectedRow();
    void updateButtons();
    void setMemberEnabled(const std::u16string& name, bool enabled);
    void applyShareChoice();
    void showAll();
    bool confirm(const std::u16string& wordingKey) const;
    void warn(const std::u16string& wordingKey) const;

    std::shared_ptr<ListViewComponent> list_;
    std::map<std::u16string, std::shared_ptr<GuiComponent>> members_;
    std::shared_ptr<ShortcutModel> model_;
    // The list keeps it weakly.
    std::shared_ptr<Updatable> deleteHandler_;
    std::u16string selectedId_;
    WideStrings shownIds_;
    BYTE groups_;
};
