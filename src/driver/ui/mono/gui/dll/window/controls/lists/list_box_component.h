#pragma once

#include <vector>

#include "window/controls/items/item_key_map.h"
#include "window/controls/items/wording_lookup.h"
#include "window/gui_component.h"

// A plain list, also used for lines of information. It can be scrolled sideways as far as its
// widest line.
class ListBoxComponent : public GuiComponent {
public:
    static std::shared_ptr<ListBoxComponent> create(const std::u16string& name,
                                                    const ComponentPlacement& placement,
                                                    HWND parentWindow,
                                                    const std::shared_ptr<Coordinator>& coordinator,
                                                    const std::shared_ptr<ControlIdPool>& idPool,
                                                    MetaDataIF* settings);
    ListBoxComponent(const std::u16string& name, const ComponentPlacement& placement,
                     WORD controlId, HWND parentWindow,
                     const std::shared_ptr<Coordinator>& coordinator,
                     const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings);

    void onCommand(WORD notification) override;
    std::u16string getClassName() const override { return u"ListBoxComponent"; }

    void clearItems();
    void addItem(const std::u16string& value, const std::u16string& text);
    // Shows the value's wording.
    void addValue(const std::u16string& value);
    // One entry for each line, all with the value "<value>0".
    void addTextLines(const std::u16string& value, const std::u16string& text,
                      const std::u16string& separator);
    // The last entry with the value; the first entry of all when there is none.
    void selectValue(const std::u16string& value);
    std::u16string selectedValue() const;
    // As the user does it, from the last entry back to the first.
    void selectNext();

    // Of the entries added from now on.
    void increaseIndent() { ++indent_; }
    DWORD decreaseIndent() { return indent_ ? --indent_ : 0; }
    void setTabStops(const std::vector<INT>& stops);
    // In pixels. A fixed extent stays.
    void setHorizontalExtent(LONG extent, bool fix);
    void widenFor(const std::u16string& text);
    void resetExtent();

protected:
    HWND createWindow() override;

private:
    LONG tabbedWidth(const std::u16string& text) const;

    ItemKeyMap keys_;
    WordingLookup wordings_;
    DWORD indent_ = 0;
    LONG extent_ = 0;
    bool extentFixed_ = false;
    std::vector<INT> tabStops_;
};
