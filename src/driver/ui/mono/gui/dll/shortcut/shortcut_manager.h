#pragma once

#include <functional>
#include <map>

#include "foundation/system/basic_types.h"
#include "window/coordinator.h"

class GuiComponent;
class ListViewComponent;
class ShortcutCollection;
class ShortcutGroup;
class ShortcutModel;
class StoredShortcut;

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
    // Null without shortcuts. Changes from here on can be rolled back.
    ShortcutCollection* edit() const;
    std::shared_ptr<StoredShortcut> selected() const;
    // Publishes and shows what a change left.
    void showAll();
    void publishSelection();
    void fillList();
    void updateButtons();
    void setMemberEnabled(const std::u16string& name, bool enabled);
    void changeGroups(const std::function<bool(ShortcutGroup&)>& operation);
    void applyEditedTexts(StoredShortcut& shortcut);
    void applyShareChoice();
    bool confirm(const std::u16string& wordingKey) const;
    std::u16string fileFilter() const;

    std::shared_ptr<ListViewComponent> list_;
    std::map<std::u16string, std::shared_ptr<GuiComponent>> members_;
    std::shared_ptr<ShortcutModel> model_;
    // The list keeps it weakly.
    std::shared_ptr<Updatable> deleteHandler_;
    std::u16string selectedId_;
    WideStrings shownIds_;
    BYTE groups_;
};
