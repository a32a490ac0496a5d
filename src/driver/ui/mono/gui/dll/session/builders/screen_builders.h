// What the descriptions of whole screens stand for.
#pragma once

#include "session/builders/window_builder.h"
#include "session/property_sheet.h"

class PropertySheetBuilder final : public ComponentBuilder {
public:
    std::shared_ptr<BuiltObject> getResult() const override { return sheet_; }
    void build(const std::u16string& name, const DI::Set::Hash& parameters) override;

private:
    std::shared_ptr<Screen::PropertySheet> sheet_;
};

// The components of a page, a sub-screen or a dialog.
class ScreenBuilder : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class DialogBuilder final : public ScreenBuilder {
public:
    void link(const DI::Set::Hash& parameters) override;
};
