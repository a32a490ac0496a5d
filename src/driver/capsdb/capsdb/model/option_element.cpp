#include "model/option_element.h"

#include "foundation/capabilities/paper_sizes.h"
#include "model/custom_option_element.h"
#include "model/record_context.h"

OptionElement::OptionElement(RecordContext& record) {
    ByteStream& stream = record.stream;
    const auto number = [&] { return stream.requireU32(); };
    const auto text = [&] { return stream.requireWString(); };
    data_.name = text();
    data_.selectors = record.readList([&] { return ItemSelector(record); });
    data_.dataValues = record.readList([&] {
        const LONG id = static_cast<LONG>(number());
        return ItemNameRef{id, text()};
    });
    displayText_ = text();
    data_.numbersA = record.readList(number);
    data_.numbersB = record.readList(number);
    data_.texts = record.readList(text);
    data_.textPairs = record.readList([&] {
        std::u16string feature = text();
        return std::pair(std::move(feature), text());
    });
}

void OptionElement::serialize(ByteStream& stream) const {
    stream.writeWString(u"poe");
    writeBody(stream);
}

void OptionElement::writeBody(ByteStream& stream) const {
    const auto writeCount = [&](const auto& list) {
        stream.writeU32(static_cast<DWORD>(list.size()));
    };
    stream.writeWString(data_.name);
    serializeSelectors(stream, data_.selectors);
    writeCount(data_.dataValues);
    for (const ItemNameRef& value : data_.dataValues) {
        stream.writeU32(static_cast<DWORD>(value.number));
        stream.writeWString(value.text);
    }
    stream.writeWString(displayText_);
    for (const auto* numbers : {&data_.numbersA, &data_.numbersB}) {
        writeCount(*numbers);
        for (DWORD number : *numbers)
            stream.writeU32(number);
    }
    writeCount(data_.texts);
    for (const std::u16string& text : data_.texts)
        stream.writeWString(text);
    writeCount(data_.textPairs);
    for (const auto& [feature, option] : data_.textPairs) {
        stream.writeWString(feature);
        stream.writeWString(option);
    }
}

std::u16string OptionElement::dataValueText(LONG number) const {
    for (const ItemNameRef& value : data_.dataValues) {
        if (value.number == number)
            return value.text;
    }
    return {};
}

void OptionElement::replaceDataValues(std::vector<ItemNameRef> values) {
    data_.dataValues = std::move(values);
}

bool OptionElement::isConstrained() {
    // All of them, as the details tell each one's last result.
    bool constrained = false;
    for (ItemSelector& selector : data_.selectors)
        constrained |= selector.evaluate();
    return constrained;
}

WideStrings OptionElement::dataValueTexts() const {
    WideStrings texts;
    texts.reserve(data_.dataValues.size());
    for (const ItemNameRef& value : data_.dataValues)
        texts.push_back(value.text);
    return texts;
}

std::optional<OptionDetail> OptionElement::detail() const {
    OptionDetail detail;
    detail.name = name();
    detail.displayText = displayText_;
    detail.values = dataValueTexts();
    for (const ItemSelector& selector : data_.selectors) {
        if (selector.lastResult())
            detail.rules.push_back(selector.activeRule());
    }
    detail.constrained = !detail.rules.empty();
    return detail;
}

OptionDetail OptionElement::detailAllRules() const {
    OptionDetail detail;
    detail.name = name();
    detail.displayText = displayText_;
    for (const ItemSelector& selector : data_.selectors)
        detail.rules.push_back(selector.declaredRule());
    return detail;
}

OptionSummary OptionElement::summary() const {
    return {name(), displayText_, dataValueTexts()};
}

std::unique_ptr<OptionElement> makeOptionElement(OptionData data) {
    if (isAnyCustomPaperSizeName(data.name) || data.name.starts_with(u'+'))
        return std::make_unique<CustomOptionElement>(std::move(data));
    return std::make_unique<OptionElement>(std::move(data));
}

std::unique_ptr<OptionElement> readOptionElement(RecordContext& record) {
    if (record.stream.requireWString() == u"ariaspoe")
        return std::make_unique<CustomOptionElement>(record);
    return std::make_unique<OptionElement>(record);
}
