#include "model/item_reference.h"

#include "model/computed_names.h"
#include "model/item_table.h"
#include "model/record_context.h"

ItemReference::ItemReference(const ItemTable& table, std::u16string itemName,
                             std::u16string operation, std::u16string value, bool hidden)
    : itemName_(std::move(itemName)),
      operation_(std::move(operation)),
      value_(std::move(value)),
      hidden_(hidden),
      table_(&table) {}

ItemReference::ItemReference(RecordContext& record)
    : itemName_(record.stream.requireWString()),
      operation_(record.stream.requireWString()),
      value_(record.stream.requireWString()),
      resolvedItem_(record.stream.requireWString()),
      resolvedValue_(record.stream.requireWString()),
      hidden_(record.stream.requireU8()),
      table_(&record.table) {}

void ItemReference::serialize(ByteStream& stream) const {
    stream.writeWString(itemName_);
    stream.writeWString(operation_);
    stream.writeWString(value_);
    stream.writeWString(resolvedItem_);
    stream.writeWString(resolvedValue_);
    stream.writeU8(hidden_);
}

bool ItemReference::evaluate() {
    resolvedItem_.clear();
    resolvedValue_.clear();
    if (!isComputedName(itemName_))
        return evaluateItem(itemName_, namedItem());

    for (const std::u16string& name : expandComputedItemNames(*table_, itemName_)) {
        if (isComputedName(name) ? evaluateComputed(name) : evaluateItem(name, table_->find(name)))
            return true;
    }
    return false;
}

OptionInfo ItemReference::resolvedInfo() const {
    return {resolvedItem_, resolvedValue_, operation_, hidden_};
}

OptionInfo ItemReference::declaredInfo() const {
    return {itemName_, value_, operation_, hidden_};
}

const CapsItem* ItemReference::namedItem() {
    if (itemRevision_ != table_->revision()) {
        item_ = table_->find(itemName_);
        itemRevision_ = table_->revision();
    }
    return item_;
}

bool ItemReference::test(std::u16string_view value) const {
    bool equal;
    if (isComputedName(value_)) {
        const WideStrings expected = resolveComputedItemNames(table_, value_, nullptr);
        equal = value == (expected.empty() ? std::u16string_view() : expected.back());
    } else {
        equal = value == value_;
    }
    return operation_ == (equal ? u"==" : u"!=");
}

bool ItemReference::evaluateItem(const std::u16string& name, const CapsItem* item) {
    const bool holds = item ? test(item->valueText()) : operation_ == u"is" && value_ == u"nothing";
    if (holds) {
        resolvedItem_ = name;
        resolvedValue_ = value_;
    }
    return holds;
}

bool ItemReference::evaluateComputed(const std::u16string& name) {
    const WideStrings values = resolveComputedItemNames(table_, name, nullptr);
    // A name that stands for itself is one that nothing can resolve: no setting has that value, and
    // "!=" must not hold for it either.
    if (values.size() == 1 && values.front() == name)
        return false;
    if (std::none_of(values.begin(), values.end(), [this](const auto& v) { return test(v); }))
        return false;

    resolvedItem_ = name;
    resolvedValue_ = value_;
    if (name == u"@chapterpages_inputtray") {
        resolvedItem_.erase(0, 1);
    } else if (name.find(u"@base_pickoneelement") != std::u16string::npos) {
        const auto [item, option] = splitComputedArguments(name);
        resolvedItem_ = item + u"_" + option;
        resolvedValue_ = item + u"_" + value_;
    }
    return true;
}
