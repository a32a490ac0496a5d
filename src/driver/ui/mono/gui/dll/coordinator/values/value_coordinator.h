#pragma once

#include "foundation/capabilities/cdb_records.h"
#include "window/coordinator.h"

class GuiComponent;

// Binds a control to the capability item of its name: the control shows the item's value and state,
// and what the user chooses goes to the item.
class ValueCoordinator : public Coordinator {
public:
    ValueCoordinator(std::u16string name, std::shared_ptr<Application> application, HWND window)
        : Coordinator(std::move(name), std::move(application), window, nullptr) {}

    // The container with the control, its label and its icons; the first one stays.
    void attachWholeGui(std::shared_ptr<GuiComponent> component);
    // Observes the item, whose present value becomes the one that Cancel brings back. `changed`
    // counts it as changed already.
    void notifyItemChanged(bool changed);

protected:
    enum class Applied { Accepted, Refused, Unchanged };

    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override;
    void onUpdateAvailability() override;

    // Reads what stays the same about the item while the device is the same model.
    virtual void initializeItem() = 0;
    virtual Applied applyControlValue() = 0;
    virtual void showItem(const CDB_Item_S& item) = 0;
    // Puts the value last shown back into the control.
    virtual void restoreControlValue() = 0;

    // Null without an item; good until the next change of any value.
    const CDB_Item_S* getItem() const;
    // Hands a value to the item, unless it has it already. `lockScreen` keeps half-changed controls
    // off the screen meanwhile; `share` shows the change on the sheet's other screens, too.
    Applied applyValue(const std::u16string& value, bool lockScreen, bool share);

    bool itemExists() const { return itemExists_; }
    const std::u16string& currentValue() const { return currentValue_; }

private:
    void showAvailability();

    std::u16string currentValue_;
    bool itemExists_ = false;
    std::shared_ptr<GuiComponent> wholeGui_;
};

// Gives a class its `create`, as CreatedAsObserver does, for the coordinator of an item; `changed`
// as in notifyItemChanged.
template <class Class, bool changed = false>
class CreatedForItem {
public:
    template <class... Arguments>
    static std::shared_ptr<Class> create(Arguments&&... arguments) {
        auto coordinator = std::make_shared<Class>(std::forward<Arguments>(arguments)...);
        coordinator->notifyItemChanged(changed);
        return coordinator;
    }
};

// Lets a window without a value of its own, such as a label, follow an item's state.
class NoValueItemCoordinator : public ValueCoordinator,
                               public CreatedForItem<NoValueItemCoordinator> {
public:
    using ValueCoordinator::ValueCoordinator;
    std::u16string getClassName() const override { return u"NoValueItemCoordinator"; }

protected:
    void initializeItem() override {}
    Applied applyControlValue() override { return Applied::Unchanged; }
    void showItem(const CDB_Item_S&) override {}
    void restoreControlValue() override {}
};
