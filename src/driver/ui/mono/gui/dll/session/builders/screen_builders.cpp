#include "session/builders/screen_builders.h"

#include "window/dialog_base_units.h"
#include "window/dialog_screen.h"
#include "window/page_apply_checker.h"

void PropertySheetBuilder::build(const std::u16string&, const DI::Set::Hash& parameters) {
    sheet_ = std::make_shared<Screen::PropertySheet>();
    sheet_->pageWidth = pixelsToDialogUnitsX(parameters.getIntOr(u"page_width", 0));
    sheet_->pageHeight = pixelsToDialogUnitsY(parameters.getIntOr(u"page_height", 0));
    sheet_->showHelp = parameters.getBoolOr(u"show_help", true);

    const auto names = parameters.getArray(u"page_names");
    if (!names)
        return;
    sheet_->pageNames = names->valuesOfType<std::u16string>();
    const auto attributes = parameters.getHash(u"page_attributes");
    for (const std::u16string& page : attributes ? attributes->keys() : WideStrings()) {
        const auto attribute = attributes->getHash(page);
        const std::u16string hiddenBy = attribute ? attribute->getTextOr(u"is_hidden") : u"";
        if (!hiddenBy.empty())
            sheet_->pageHiddenBy.emplace(page, hiddenBy);
    }
}

std::shared_ptr<BuiltObject> ScreenBuilder::buildComponent(const ComponentNode& node) {
    const auto container = buildPlainContainer(node);
    if (const auto items = node.parameters.getArray(u"transition_checked_items")) {
        for (const std::u16string& item : items->valuesOfType<std::u16string>())
            node.context->getPageApplyChecker()->addItemName(item);
    }
    return container;
}

void DialogBuilder::link(const DI::Set::Hash& parameters) {
    const auto dialog = parameters.getPayload<Screen::Dialog>(u"screen", u"Screen::Dialog");
    if (!dialog)
        return;
    dialog->setSize(parameters.getIntOr(u"width", 100), parameters.getIntOr(u"height", 100));
    dialog->setContextHelp(parameters.getBoolOr(u"context_help", true));
}
