#pragma once

#include <commctrl.h>

#include <map>
#include <utility>

#include "window/controls/items/item_image_holder.h"
#include "window/controls/items/wording_lookup.h"
#include "window/gui_component.h"

// A tree. An entry is addressed by its name and its parent's path, the names of its ancestors
// joined by "/".
class TreeViewComponent : public GuiComponent {
public:
    using Entry = std::pair<std::u16string, std::u16string>;

    // Without a storage there are no pictures.
    static std::shared_ptr<TreeViewComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings, bool rightToLeft,
        const std::shared_ptr<LocalStorage>& storage);
    TreeViewComponent(const std::u16string& name, const ComponentPlacement& placement,
                      WORD controlId, HWND parentWindow,
                      const std::shared_ptr<Coordinator>& coordinator,
                      const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
                      bool rightToLeft, const std::shared_ptr<LocalStorage>& storage);

    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    std::u16string getClassName() const override { return u"TreeViewComponent"; }

    void clearItems();
    // At the top when the parent isn't known.
    void addItem(const std::u16string& parentPath, const std::u16string& name,
                 const std::u16string& text);
    // Shows the wording of the whole path, its names joined by "_".
    void addItemByValue(const std::u16string& parentPath, const std::u16string& name);
    void selectItem(const std::u16string& parentPath, const std::u16string& name);
    // Parent path and name; both empty when nothing is selected.
    Entry getSelectedItem() const;

protected:
    HWND createWindow() override;

private:
    // An entry without a picture has that of its nearest ancestor.
    int getImageIndex(std::u16string parentPath, std::u16string name);

    std::map<Entry, HTREEITEM> items_;
    HTREEITEM lastTopItem_ = nullptr;
    WordingLookup wordings_;
    ItemImageHolder images_;
    bool hasImages_;
};

// "a/b/c" is ("a/b", "c").
TreeViewComponent::Entry splitTreePath(const std::u16string& path);
std::u16string joinTreePath(const TreeViewComponent::Entry& entry);
