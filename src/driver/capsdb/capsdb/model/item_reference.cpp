/*
 * Evaluates one condition of a rule against the item table, and stores and parses such conditions.
 * Both constructors end in prepare(), which turns the operation text into a comparison, so that
 * evaluate() needn't read it again. evaluate() finds a plain name through a cached item pointer; a
 * computed name it expands, trying the results until one holds. The outcome stays in resolved_,
 * resolvedItem_ and resolvedValue_, so resolvedInfo() and serialize() tell of the last evaluation,
 * not of the table's present state.
 */
#include "model/item_reference.h"

#include <algorithm>

#include "model/computed_names.h"
#include "model/item_table.h"
#include "model/record_context.h"

ItemReference::ItemReference(const ItemTable& table, SharedText itemName, SharedText operation,
                             SharedText value, bool hidden)
    : table_(&table),
      hidden_(hidden),
      value_(std::move(value)),
      itemName_(std::move(itemName)),
      operation_(std::move(operation)) {
    prepare();
}

ItemReference::ItemReference(RecordContext& record) : table_(&record.table) {
    ByteStream& stream = record.stream;
    itemName_ = stream.requireWString();
    operation_ = stream.requireWString();
    value_ = stream.requireWString();
    resolvedItem_ = stream.requireWString();
    resolvedValue_ = stream.requireWString();
    hidden_ = stream.requireU8();
    // serialize() writes an empty resolved name for a condition that didn't hold, so the name
    // doubles as the flag.
    resolved_ = !resolvedItem_.text().empty();
    prepare();
}

// Needs the three texts to be set already. An unknown operation, or "is" with another value than
// "nothing", leaves None, which holds neither for a present item nor for a missing one.
void ItemReference::prepare() {
    nameIsComputed_ = isComputedName(itemName_);
    valueIsComputed_ = isComputedName(value_);
    if (operation_ == u"==")
        comparison_ = Comparison::Equal;
    else if (operation_ == u"!=")
        comparison_ = Comparison::Different;
    else if (operation_ == u"is" && value_ == u"nothing")
        comparison_ = Comparison::Missing;
}

void ItemReference::serialize(ByteStream& stream) const {
    stream.writeWString(itemName_);
    stream.writeWString(operation_);
    stream.writeWString(value_);
    const OptionInfo resolved = resolvedInfo();
    stream.writeWString(resolved.itemName);
    stream.writeWString(resolved.value);
    stream.writeU8(hidden_);
}

bool ItemReference::evaluate() {
    resolved_ = false;
    if (nameIsComputed_) {
        const WideStrings names = expandComputedItemNames(*table_, itemName_);
        // Stops at the first name that holds, so the resolved texts are those of that name. An
        // expanded name may itself be a computed one.
        resolved_ = std::ranges::any_of(names, [this](const std::u16string& name) {
            return isComputedName(name) ? evaluateComputed(name) : evaluateItem(name);
        });
        return resolved_;
    }
    // The table's revision starts at 1 and itemRevision_ at 0, so the first evaluation does look
    // the item up. Without this check the pointer would go stale once replace() puts a filter in
    // the item's place. A missing item is remembered as null in the same way.
    if (itemRevision_ != table_->revision()) {
        item_ = table_->find(itemName_);
        itemRevision_ = table_->revision();
    }
    resolved_ = holdsFor(item_);
    return resolved_;
}

OptionInfo ItemReference::resolvedInfo() const {
    if (!resolved_)
        return {{}, {}, operation_, hidden_};
    // evaluate() fills the resolved texts for computed names alone; a plain name stands for
    // itself.
    return nameIsComputed_ ? OptionInfo{resolvedItem_, resolvedValue_, operation_, hidden_}
                           : declaredInfo();
}

OptionInfo ItemReference::declaredInfo() const {
    return {itemName_, value_, operation_, hidden_};
}

bool ItemReference::test(std::u16string_view value) const {
    if (comparison_ != Comparison::Equal && comparison_ != Comparison::Different)
        return false;
    bool equal;
    if (valueIsComputed_) {
        // Where the expected value resolves to several texts the last one counts, and where it
        // resolves to none the empty text does.
        const WideStrings expected = resolveComputedItemNames(table_, value_, nullptr);
        equal = value == (expected.empty() ? std::u16string_view() : expected.back());
    } else {
        equal = value_ == value;
    }
    // With "!=" and the expected value "off", the value "on" gives equal = false, and false ==
    // false lets the condition hold.
    return equal == (comparison_ == Comparison::Equal);
}

// A missing item satisfies "is nothing" alone: even "!=" fails for it.
bool ItemReference::holdsFor(const CapsItem* item) const {
    return item ? test(item->valueText()) : comparison_ == Comparison::Missing;
}

bool ItemReference::evaluateItem(const std::u16string& name) {
    if (!holdsFor(table_->find(name)))
        return false;
    resolveTo(name, value_);
    return true;
}

bool ItemReference::evaluateComputed(const std::u16string& name) {
    const WideStrings values = resolveComputedItemNames(table_, name, nullptr);
    // A name that stands for itself is one that nothing can resolve: no setting has that value, and
    // "!=" must not hold for it either.
    if (values.size() == 1 && values.front() == name)
        return false;
    // One matching value is enough, for "!=" too: of the values "a" and "b", "b" satisfies != "a".
    // An empty list satisfies nothing.
    if (std::none_of(values.begin(), values.end(), [this](const auto& v) { return test(v); }))
        return false;

    if (name == u"@chapterpages_inputtray") {
        resolveTo(name.substr(1), value_);
    } else if (name.find(u"@base_pickoneelement") != std::u16string::npos) {
        const auto [item, option] = splitComputedArguments(name);
        // The item "x" with the option "y" and the expected value "z" is reported as "x_y" with
        // the value "x_z".
        resolveTo(item + u"_" + option, item + u"_" + value_.text());
    } else {
        resolveTo(name, value_);
    }
    return true;
}

void ItemReference::resolveTo(std::u16string_view item, std::u16string_view value) {
    resolvedItem_ = item;
    resolvedValue_ = value;
}

// An empty list holds. Conditions behind the first failing one aren't evaluated and keep the
// resolved state of an earlier run.
bool allHold(ItemReferences& conditions) {
    return std::ranges::all_of(conditions, &ItemReference::evaluate);
}

ItemReferences readItemReferences(RecordContext& record) {
    return record.readList([&] { return ItemReference(record); });
}

void serializeConditions(ByteStream& stream, const ItemReferences& conditions) {
    stream.writeU32(static_cast<DWORD>(conditions.size()));
    for (const ItemReference& condition : conditions)
        condition.serialize(stream);
}

std::optional<ItemReference> parseCondition(const ItemTable& table, std::u16string_view expression,
                                            bool hidden, bool valueHasBlanks) {
    const std::size_t first = expression.find(u' ');
    const std::size_t second =
        first == expression.npos ? expression.npos : expression.find(u' ', first + 1);
    if (second == expression.npos)
        return std::nullopt;
    // In "duplex == on more" the blanks stand at 6 and 9, so the value begins at 10: "on more" if
    // it may have blanks, else "on".
    std::u16string_view value = expression.substr(second + 1);
    if (!valueHasBlanks)
        value = value.substr(0, value.find(u' '));
    return ItemReference(table, expression.substr(0, first),
                         expression.substr(first + 1, second - first - 1), value, hidden);
}
