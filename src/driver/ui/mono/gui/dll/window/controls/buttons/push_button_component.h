/*
 * Gives push buttons their creation and click handling, to be shared with derived kinds. The
 * factory createButton builds any of them with the same constructor arguments, and a derived class
 * supplies its own window by overriding createWindow, usually through createButtonWindow with
 * further style bits.
 */
#pragma once

#include "window/gui_component.h"

// Runs its coordinator when it is pressed.
class PushButtonComponent : public GuiComponent {
public:
    // `noControlId` takes an identifier from the pool.
    static std::shared_ptr<PushButtonComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings, WORD controlId);
    using GuiComponent::GuiComponent;

    void onCommand(WORD notification) override;
    std::u16string getClassName() const override { return u"PushButtonComponent"; }

protected:
    // The component type must have a constructor with exactly this order of arguments; inheriting
    // the constructors of GuiComponent is enough.
    template <class Component>
    static std::shared_ptr<Component> createButton(const std::u16string& name,
                                                   const ComponentPlacement& placement,
                                                   HWND parentWindow,
                                                   const std::shared_ptr<Coordinator>& coordinator,
                                                   const std::shared_ptr<ControlIdPool>& idPool,
                                                   MetaDataIF* settings, WORD controlId) {
        // An identifier given by the caller is kept, and the pool isn't touched. Without a pool
        // the component keeps noControlId.
        if (controlId == noControlId && idPool)
            controlId = idPool->allocate();
        auto component = std::make_shared<Component>(name, placement, controlId, parentWindow,
                                                     coordinator, idPool, settings);
        component->setWordingVariant(true);
        return component;
    }

    HWND createWindow() override { return createButtonWindow(0); }
    // Adds the group and tab stop styles to those given.
    HWND createButtonWindow(DWORD style);
};
