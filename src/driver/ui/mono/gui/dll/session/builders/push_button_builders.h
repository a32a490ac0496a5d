// Push buttons, each with the command that it runs.
#pragma once

#include "session/builders/window_builder.h"
#include "window/command_invoker.h"

class ListViewExpander;
class PrinterDiagnosticCorrection;
class Screen;

class PushButtonBuilder : public WindowBuilder {
protected:
    // When an icon tells why the button can't be pressed: when there is an item of its name,
    // always, or never.
    enum class Balloon { ForItem, Always, Never };
    struct Look {
        Balloon balloon = Balloon::Never;
        WORD controlId = noControlId;
        DWORD style = 0;
    };

    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;

    virtual Look getLook(const ComponentNode&) const { return {}; }
    // Without one there is no button.
    virtual std::shared_ptr<Coordinator> createCommand(const ComponentNode& node) = 0;
    // The button stands in its container.
    virtual void finish(const ComponentNode&, const std::shared_ptr<GuiContainer>&) {}

    std::shared_ptr<CommandInvoker> createInvoker(const ComponentNode& node,
                                                  const std::shared_ptr<Action>& action) {
        return CommandInvoker::create(node.name, node.application(), retain(action));
    }
};

// Runs nothing but its described actions.
class PureButtonBuilder final : public PushButtonBuilder {
protected:
    Look getLook(const ComponentNode& node) const override;
    std::shared_ptr<Coordinator> createCommand(const ComponentNode& node) override;
};

// Runs an operation of the screen that it stands on, which must be of the class `Target`.
template <class Target, auto operation, WORD controlId = noControlId>
class ScreenButtonBuilder final : public PushButtonBuilder {
protected:
    Look getLook(const ComponentNode&) const override {
        return {Balloon::Never, controlId, controlId == IDOK ? DWORD{BS_DEFPUSHBUTTON} : 0};
    }
    std::shared_ptr<Coordinator> createCommand(const ComponentNode& node) override;
};

// Opens a dialog: always the same, or one for each value of an item.
class OpenDialogBuilder : public PushButtonBuilder {
protected:
    Look getLook(const ComponentNode&) const override { return {.balloon = Balloon::ForItem}; }
    std::shared_ptr<Coordinator> createCommand(const ComponentNode& node) override;
    virtual std::shared_ptr<Action> makeOpenAction(const std::shared_ptr<Screen>& screen,
                                                   const std::u16string& dialogName) const;
};

class LaunchApplicationBuilder final : public PushButtonBuilder {
protected:
    Look getLook(const ComponentNode&) const override { return {.balloon = Balloon::ForItem}; }
    std::shared_ptr<Coordinator> createCommand(const ComponentNode& node) override;
};

class PrinterDiagnosticCorrectionBuilder final : public PushButtonBuilder {
protected:
    Look getLook(const ComponentNode&) const override { return {.balloon = Balloon::ForItem}; }
    std::shared_ptr<Coordinator> createCommand(const ComponentNode& node) override;
    void finish(const ComponentNode& node, const std::shared_ptr<GuiContainer>& container) override;

private:
    std::shared_ptr<PrinterDiagnosticCorrection> tool_;
};

// Lets a list grow over a sub-screen, and shrink again.
class ListViewExpanderBuilder final : public PushButtonBuilder {
protected:
    std::shared_ptr<Coordinator> createCommand(const ComponentNode& node) override;
    void finish(const ComponentNode& node, const std::shared_ptr<GuiContainer>& container) override;

private:
    std::shared_ptr<ListViewExpander> expander_;
};
