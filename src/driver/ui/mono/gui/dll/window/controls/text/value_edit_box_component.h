#pragma once

#include "window/controls/text/edit_box_component.h"

// A number within bounds. Numbers are scaled integers: with two decimals, "12.50" is 1250.
//
// The coordinator learns of whole numbers only. What is still being typed isn't committed, and the
// field counts as invalid until then.
class ValueEditBoxComponent : public EditBoxComponent {
public:
    static std::shared_ptr<ValueEditBoxComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings);
    using EditBoxComponent::EditBoxComponent;

    void onCommand(WORD notification) override;
    void commitValue() override;
    EntryVerdict validate() override;
    std::u16string getClassName() const override { return u"ValueEditBoxComponent"; }

    // Within the bounds, whatever is typed.
    LONG getNumber() const;
    void setNumber(LONG number);
    void setRange(LONG minimum, LONG maximum, DWORD decimals);
    // While silent, the coordinator isn't told of changes.
    void setSilent(bool silent) { silent_ = silent; }
    LONG clamp(LONG number) const;

protected:
    bool filterText(std::u16string& text) override;

private:
    void takeTypedNumber();
    void commit(LONG number);

    DWORD decimals_ = 0;
    LONG maximum_ = 100;
    LONG minimum_ = 0;
    WCHAR separator_ = u'.';
    bool committed_ = false;
    bool silent_ = false;
    // The component itself is changing the text.
    bool rewriting_ = false;
};
