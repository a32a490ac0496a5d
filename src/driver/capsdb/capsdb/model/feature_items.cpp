/*
 * Builds a hidden pick-one item whose value follows the options of device option items. Each use
 * yields both an option and a selector for it, so the selectors name only options that the item
 * has.
 */
#include "model/feature_items.h"

#include "foundation/text/strings.h"
#include "model/pick_one_item.h"

namespace {

PickOneItem::Options buildFeatureOptions(const std::vector<OptionAttributeUse>& uses) {
    PickOneItem::Options options;
    options.reserve(uses.size() + 1);
    // The default and the last selector refer to this option; unlike the others it carries no data
    // value.
    options.push_back(std::make_unique<OptionElement>(OptionData{.name = u"0"}));
    for (std::size_t i = 0; i < uses.size(); ++i) {
        // The data value is the position among the uses, from 0: the third use gets "2".
        options.push_back(std::make_unique<OptionElement>(
            OptionData{.name = uses[i].optionName, .dataValues = {{0, toWideNumber(i)}}}));
    }
    return options;
}

// Selects the use's option while the source item's value equals the source value.
ItemSelector buildRecordSelector(const ItemTable& table, const PrinterInfoAccessor* user,
                                 const OptionAttributeUse& use) {
    return {table,
            user,
            XmlValue(use.optionName),
            XmlValue(),
            {ItemReference(table, use.sourceItem, u"==", use.sourceValue, false)}};
}

}  // namespace

std::unique_ptr<CapsItem> createPickOneItems(const std::u16string& featureName,
                                             const std::vector<OptionAttributeUse>& uses,
                                             const ItemTable& table,
                                             const PrinterInfoAccessor* user) {
    ItemData data{.name = featureName,
                  .category = u"feature",
                  .defaultText = u"0",
                  .declaredHidden = true,
                  .priority = 600,
                  .dataInfos = {{0, -1, u"short", 1}}};
    // The first active selector decides; the last one, without conditions, is always active.
    for (const OptionAttributeUse& use : uses)
        data.conditions.push_back(buildRecordSelector(table, user, use));
    // Has to stay last: before a use, it would win over that use every time.
    data.conditions.emplace_back(table, user, XmlValue(u"0"), XmlValue(), ItemReferences());
    return std::make_unique<PickOneItem>(std::move(data), buildFeatureOptions(uses));
}
