// A model of a few items, made by hand.
#pragma once

#include <initializer_list>

#include "foundation/text/strings.h"
#include "model/item_table.h"
#include "model/pick_one_item.h"

// The table owns the items, and the functions return references into it. Conditions and selectors
// look items up in this table, so the model must outlive them.
struct SmallModel {
    ItemTable table;

    // "duplex == on"
    ItemReference condition(const std::u16string& expression) {
        // The three words must be separated by single spaces. With fewer words at() throws, and
        // words after the third are ignored.
        const WideStrings words = splitString(expression, u" ");
        return {table, words.at(0), words.at(1), words.at(2), false};
    }

    // Without expressions the selector is in force at any time. A default XmlValue means that the
    // selector says nothing about the value or about hiding.
    ItemSelector when(std::initializer_list<std::u16string> expressions, XmlValue value = {},
                      XmlValue hidden = {}) {
        ItemReferences conditions;
        for (const auto& expression : expressions)
            conditions.push_back(condition(expression));
        return {table, nullptr, std::move(value), std::move(hidden), std::move(conditions)};
    }

    template <class Item>
    Item& add(std::unique_ptr<Item> item) {
        // Taken before the move, which empties the pointer. The item itself stays where it is in
        // memory.
        Item& added = *item;
        table.add(std::move(item));
        return added;
    }

    // The first option is the default.
    template <class Item = PickOneItem>
    Item& pickOne(const std::u16string& name, const WideStrings& options,
                  ItemSelectors conditions = {}, const std::u16string& category = u"feature") {
        PickOneItem::Options elements;
        for (const auto& option : options)
            elements.push_back(makeOptionElement({.name = option}));
        // The list of options must not be empty, because at(0) throws then.
        return add(std::make_unique<Item>(ItemData{.name = name,
                                                   .category = category,
                                                   .defaultText = options.at(0),
                                                   .conditions = std::move(conditions)},
                                          std::move(elements)));
    }
};

// Works only for items whose detail holds a list of options, as std::get throws for any other
// kind. The result is a copy, so it has to be fetched again after a change.
inline std::vector<OptionDetail> optionsOf(CapsItem& item) {
    return std::get<std::vector<OptionDetail>>(item.detail().kindData);
}
