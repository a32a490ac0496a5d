// Shortcuts: named settings that take effect in one step.
#pragma once

#include "session/builders/push_button_builders.h"

class ShortcutManager;
class ShortcutRegister;

// The list from which one is chosen.
class ShortcutListBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

// The list in which they are arranged.
class ShortcutManagementBuilder final : public WindowBuilder {
public:
    void link(const DI::Set::Hash& parameters) override;

protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;

private:
    std::shared_ptr<ShortcutManager> manager_;
};

// Asks for a name in a dialog and keeps the present settings under it.
class RegisterShortcutBuilder final : public OpenDialogBuilder {
protected:
    Look getLook(const ComponentNode&) const override { return {.balloon = Balloon::Always}; }
    std::shared_ptr<Coordinator> createCommand(const ComponentNode& node) override;
    // Nothing follows a dialog that was cancelled.
    std::shared_ptr<Action> makeOpenAction(const std::shared_ptr<Screen>& screen,
                                           const std::u16string& dialogName) const override;
    void finish(const ComponentNode& node, const std::shared_ptr<GuiContainer>& container) override;

private:
    // None where a value chooses the dialog.
    std::shared_ptr<ShortcutRegister> register_;
};
