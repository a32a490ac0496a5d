/*
 * Adds hidden on/off features that tell whether a model supports duplex, collating and stapling.
 * The item elements of the model are read once into a map by name; each switch then looks up its
 * feature there, finds out whether it is offered and turns suitable constraints into conditions
 * that set the switch to off. Switches that the table already has are left as they are.
 */
#include "model/support_switches.h"

#include <algorithm>
#include <map>

#include "input/psd_reader.h"
#include "model/described_conditions.h"
#include "model/item_table.h"
#include "model/pick_one_item.h"

namespace {

// The item elements of a model by their name.
using DescribedItems = std::multimap<std::u16string, XmlNodeRecord>;

// Several elements may share a name. The multimap keeps them in the order of the description,
// which the lookups below rely on.
DescribedItems readItems(const PsdReader& model, const std::u16string& modelName) {
    DescribedItems items;
    for (const XmlNodeRecord& item :
         model.select(u"/psd/model[@id=" + quoteXPathText(modelName) + u"]/item"))
        items.emplace(item.attributeText(u"name"), item);
    return items;
}

bool offersOption(const XmlNodeRecord& feature) {
    // A feature whose only option is off, or that has no options, doesn't count as offered.
    return std::ranges::any_of(feature.children(u"pickone"), [](const XmlNodeRecord& option) {
        return option.attributeText(u"name") != u"off";
    });
}

// Whether the constraint is about installed options alone, not about the user's settings.
bool dependsOnOptions(const XmlNodeRecord& constraint, const DescribedItems& items) {
    // A constraint without conditions passes too, as all_of is true for an empty list.
    return std::ranges::all_of(
        constraint.children(u"condition"), [&](const XmlNodeRecord& condition) {
            const std::u16string expression = condition.attributeText(u"expression");
            // The item's name is what precedes the first blank: "tray == on" asks for tray. An
            // expression without a blank can't be matched to an item and rules the constraint out.
            const std::size_t blank = expression.find(u' ');
            if (blank == expression.npos)
                return false;
            // Of several elements of one name the first counts.
            const auto item = items.lower_bound(expression.substr(0, blank));
            // For a missing name lower_bound gives the next larger one, or the end, so the name
            // must be compared before the category is read.
            return item != items.end() && item->first == expression.substr(0, blank) &&
                   item->second.attributeText(u"category") == u"option";
        });
}

ItemSelector fixTo(const ItemTable& table, const std::u16string& value, ItemReferences conditions) {
    return {table, nullptr, XmlValue(value), XmlValue(), std::move(conditions)};
}

// An offered feature gets the options on and off, with on as default. One that isn't offered gets
// off alone and no conditions. When forced, the switch is on without a look at the elements, and
// their constraints are ignored.
std::unique_ptr<CapsItem> createSupportSwitch(const ItemTable& table, const DescribedItems& items,
                                              const std::u16string& name,
                                              const std::u16string& featureName, bool isForced) {
    const auto [first, last] = items.equal_range(featureName);
    const bool isOffered =
        isForced || std::any_of(first, last, [](const auto& e) { return offersOption(e.second); });

    ItemData data{.name = name,
                  .category = u"feature",
                  .defaultText = isOffered ? u"on" : u"off",
                  .declaredHidden = true,
                  .priority = 200};
    PickOneItem::Options options;
    if (isOffered) {
        // Goes through all elements of the feature's name, so constraints of each one count even
        // if another offers the option.
        for (auto feature = first; feature != last && !isForced; ++feature) {
            for (const XmlNodeRecord& constraint : feature->second.children(u"constraint")) {
                // Only constraints that force the feature to off and rest on installed options are
                // taken over. One that involves a user setting is skipped, so the switch tells
                // what the device can do, not what is chosen at present.
                if (constraint.attributeText(u"fixvalue") == u"off" &&
                    dependsOnOptions(constraint, items))
                    data.conditions.push_back(fixTo(
                        table, u"off", readDescribedConditions(table, constraint, true, false)));
            }
        }
        // The entry without conditions goes behind the conditional ones for off.
        data.conditions.push_back(fixTo(table, u"on", {}));
        options.push_back(std::make_unique<OptionElement>(OptionData{.name = u"on"}));
    }
    options.push_back(std::make_unique<OptionElement>(OptionData{.name = u"off"}));
    return std::make_unique<PickOneItem>(std::move(data), std::move(options));
}

}  // namespace

void addSupportSwitches(ItemTable& table, const PsdReader& model, const std::u16string& modelName,
                        bool collatesAnyway) {
    const DescribedItems items = readItems(model, modelName);
    // Each row names the switch, the feature it reports on and whether it is forced. Only
    // collating can be forced, when the caller has added enablecollate itself.
    const struct {
        const char16_t *name, *feature;
        bool isForced;
    } switches[] = {{u"supportduplex", u"duplex", false},
                    {u"supportcollate", u"enablecollate", collatesAnyway},
                    {u"supportstaple", u"staple", false}};
    for (const auto& [name, feature, isForced] : switches) {
        // An existing item of that name takes precedence, and no switch is built for it.
        if (!table.find(name))
            table.add(createSupportSwitch(table, items, name, feature, isForced));
    }
}
