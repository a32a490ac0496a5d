#pragma once

#include "window/controls/items/item_image_holder.h"
#include "window/controls/items/item_key_map.h"
#include "window/controls/items/wording_lookup.h"
#include "window/gui_component.h"

// A drop-down list whose entries may have pictures.
class ComboBoxComponent : public GuiComponent {
public:
    // Without a storage there are no pictures.
    static std::shared_ptr<ComboBoxComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<LocalStorage>& storage, bool rightToLeft);
    ComboBoxComponent(const std::u16string& name, const ComponentPlacement& placement,
                      WORD controlId, HWND parentWindow,
                      const std::shared_ptr<Coordinator>& coordinator,
                      const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
                      const std::shared_ptr<LocalStorage>& storage, bool rightToLeft);

    void refreshText() override;
    bool setFocus() override;
    void onCommand(WORD notification) override;
    std::u16string getClassName() const override { return u"ComboBoxComponent"; }
    std::u16string getNameOfWindow(HWND window) override;

    void clearItems();
    void addItem(const std::u16string& value, const std::u16string& text);
    // Shows the value's wording.
    void addValue(const std::u16string& value);
    // The first entry when the value has none.
    void selectValue(const std::u16string& value);
    std::u16string selectedValue() const;
    // As the user does it, from the last entry back to the first.
    void selectNext();

protected:
    template <class Component>
    static std::shared_ptr<Component> createComboBox(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<LocalStorage>& storage, bool rightToLeft);

    HWND createWindow() override;
    // The picture of a value that isn't named after the value itself.
    virtual std::u16string getImageKey(const std::u16string& /*value*/) const { return {}; }

private:
    void updateHeight();
    void sizeDroppedList();
    int getImageIndex(const std::u16string& value);

    ItemKeyMap keys_;
    WordingLookup wordings_;
    ItemImageHolder images_;
    // The widest text, in pixels.
    LONG widestText_ = 0;
    HWND inner_ = nullptr;
};

// Shows one picture for all values that are shared with others.
class ComboBoxOverlayComponent : public ComboBoxComponent {
public:
    static std::shared_ptr<ComboBoxOverlayComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<LocalStorage>& storage, bool rightToLeft);
    using ComboBoxComponent::ComboBoxComponent;

    std::u16string getClassName() const override { return u"ComboBoxOverlayComponent"; }

protected:
    std::u16string getImageKey(const std::u16string& value) const override;
};
