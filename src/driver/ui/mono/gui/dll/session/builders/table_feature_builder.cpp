#include "session/builders/table_feature_builder.h"

#include "coordinator/values/table_coordinator.h"
#include "window/controls/lists/list_view_component.h"

namespace {

// The columns without a described width share what is left.
std::vector<ListViewColumn> arrangeColumns(const WideStrings& names,
                                           const std::vector<std::int32_t>& widths, LONG total) {
    LONG rest = total;
    for (std::size_t i = 0; i < std::min(widths.size(), names.size()); ++i)
        rest -= widths[i];
    std::vector<ListViewColumn> columns;
    for (std::size_t i = 0; i < names.size(); ++i) {
        const bool isFirst = i == 0;
        const LONG width = i < widths.size()
                               ? widths[i]
                               : std::max<LONG>(rest, 0) / LONG(names.size() - widths.size());
        columns.push_back({names[i], width, isFirst, isFirst});
    }
    return columns;
}

}  // namespace

std::shared_ptr<BuiltObject> TableFeatureBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement area = node.placement(node.height(0));
    const auto container = buildLabelledContainer(node, area);
    coordinator_ =
        retain(TableCoordinator::create(node.name, node.application(), node.window(),
                                        node.settings(), node.parameters.getTextOr(u"sort_mode"),
                                        node.parameters.getTextOr(u"filter_uri"), node.storage()));
    if (const auto ranges = node.parameters.getArray(u"value_range_columns")) {
        for (const std::u16string& column : ranges->valuesOfType<std::u16string>())
            coordinator_->addValueRangeColumn(column);
    }
    const auto described = node.parameters.getArray(u"columns");
    const auto widths = node.parameters.getArray(u"column_widths");
    const auto list = createControl<ListViewComponent>(
        node, area, coordinator_, node.storage(), DWORD{reportView}, node.context->isRightToLeft(),
        arrangeColumns(
            described ? described->valuesOfType<std::u16string>() : coordinator_->getColumns(),
            widths ? widths->valuesOfType<std::int32_t>() : std::vector<std::int32_t>(),
            area.width));
    container->addChild(list);
    coordinator_->attachListView(list);
    coordinator_->attachWholeGui(container);
    addBalloon(node, *container, area, 2, BalloonSubject::Item);
    addIcon(node, *container);
    return container;
}

void TableFeatureBuilder::link(const DI::Set::Hash& parameters) {
    if (!coordinator_)
        return;
    for (const WCHAR* role : {u"add", u"modify", u"delete", u"deleteall"}) {
        const auto button = parameters.getPayload<GuiComponent>(std::u16string(role) + u"_button",
                                                                u"Gui::PushButton::.*");
        if (button)
            coordinator_->addCommandButton(role, button);
    }
}
