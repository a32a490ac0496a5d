/*
 * Holds one option of a pick-one item with its rules and data values, and reads, writes and
 * describes it. isConstrained() evaluates the selectors and detail() then reports their last
 * results, so the order of these calls matters. Seldom used data sits in a separate Extras, which
 * isn't allocated while all of it is empty. writeBody() and the reading constructor must keep the
 * same order of fields.
 */
#include "model/option_element.h"

#include "foundation/capabilities/paper_sizes.h"
#include "model/custom_option_element.h"
#include "model/record_context.h"

OptionElement::OptionElement(OptionData data)
    : selectors_(std::move(data.selectors)),
      name_(std::move(data.name)),
      dataValues_(std::move(data.dataValues)) {
    // The last member is the display text, which a description doesn't give; setDisplayText() adds
    // it later.
    setExtras({std::move(data.numbersA),
               std::move(data.numbersB),
               std::move(data.texts),
               std::move(data.textPairs),
               {}});
}

OptionElement::OptionElement(RecordContext& record) {
    ByteStream& stream = record.stream;
    const auto number = [&] { return stream.requireU32(); };
    const auto text = [&] { return stream.requireWString(); };
    // readOptionElement() has already taken the word that tells the class, so the record goes on
    // with the name.
    name_ = text();
    selectors_ = record.readList([&] { return ItemSelector(record); });
    dataValues_ = record.readList([&] {
        const LONG id = static_cast<LONG>(number());
        return ItemNameRef{id, text()};
    });
    Extras extras;
    extras.displayText = text();
    extras.numbersA = record.readList(number);
    extras.numbersB = record.readList(number);
    extras.texts = record.readList(text);
    extras.textPairs = record.readList([&] {
        // Read into a variable first: the order in which function arguments are evaluated isn't
        // fixed, and two reads in one call could swap feature and option.
        std::u16string feature = text();
        return std::pair(std::move(feature), text());
    });
    setExtras(std::move(extras));
}

// The shared empty object lets the accessors return references even where no Extras was allocated.
const OptionElement::Extras& OptionElement::extras() const {
    static const Extras none;
    return extras_ ? *extras_ : none;
}

void OptionElement::setExtras(Extras extras) {
    if (!(extras == Extras()))
        extras_ = std::make_unique<Extras>(std::move(extras));
}

void OptionElement::setDisplayText(std::u16string text) {
    if (!extras_)
        extras_ = std::make_unique<Extras>();
    extras_->displayText = std::move(text);
}

void OptionElement::serialize(ByteStream& stream) const {
    // The word must come first, as readOptionElement() chooses the class by it.
    stream.writeWString(u"poe");
    writeBody(stream);
}

void OptionElement::writeBody(ByteStream& stream) const {
    const auto writeCount = [&](const auto& list) {
        stream.writeU32(static_cast<DWORD>(list.size()));
    };
    stream.writeWString(name_);
    serializeSelectors(stream, selectors_);
    writeCount(dataValues_);
    for (const ItemNameRef& value : dataValues_) {
        // Stored unsigned and cast back on reading, so a negative number survives: -1 goes out as
        // 0xFFFFFFFF and returns as -1.
        stream.writeU32(static_cast<DWORD>(value.number));
        stream.writeWString(value.text);
    }
    stream.writeWString(displayText());
    // List A goes before list B, each with its own count, just as the constructor reads them.
    for (const auto* numbers : {&numbersA(), &numbersB()}) {
        writeCount(*numbers);
        for (DWORD number : *numbers)
            stream.writeU32(number);
    }
    writeCount(texts());
    for (const std::u16string& text : texts())
        stream.writeWString(text);
    writeCount(textPairs());
    for (const auto& [feature, option] : textPairs()) {
        stream.writeWString(feature);
        stream.writeWString(option);
    }
}

// The first value with that number wins. An unknown number gives an empty text, which can't be
// told from a value that is empty.
std::u16string OptionElement::dataValueText(LONG number) const {
    for (const ItemNameRef& value : dataValues_) {
        if (value.number == number)
            return value.text;
    }
    return {};
}

void OptionElement::replaceDataValues(std::vector<ItemNameRef> values) {
    dataValues_ = std::move(values);
}

bool OptionElement::isConstrained() {
    // All of them, as the details tell each one's last result.
    bool constrained = false;
    // "|=" calls evaluate() even when the result is already true, where "||" would skip the rest
    // and leave old results behind.
    for (ItemSelector& selector : selectors_)
        constrained |= selector.evaluate();
    return constrained;
}

WideStrings OptionElement::dataValueTexts() const {
    WideStrings texts;
    texts.reserve(dataValues_.size());
    for (const ItemNameRef& value : dataValues_)
        texts.push_back(value.text);
    return texts;
}

std::optional<OptionDetail> OptionElement::detail() const {
    OptionDetail detail;
    detail.name = name();
    detail.displayText = displayText();
    detail.values = dataValueTexts();
    // With last results of false, true and false, one rule is reported and the option counts as
    // constrained.
    for (const ItemSelector& selector : selectors_) {
        if (selector.lastResult())
            detail.rules.push_back(selector.activeRule());
    }
    detail.constrained = !detail.rules.empty();
    return detail;
}

// Lists rules that aren't in force as well; each tells by inForce whether it is. The values and
// the constrained flag stay at their defaults.
OptionDetail OptionElement::detailAllRules() const {
    OptionDetail detail;
    detail.name = name();
    detail.displayText = displayText();
    for (const ItemSelector& selector : selectors_)
        detail.rules.push_back(selector.declaredRule());
    return detail;
}

OptionSummary OptionElement::summary() const {
    return {name(), displayText(), dataValueTexts()};
}

std::unique_ptr<OptionElement> makeOptionElement(OptionData data) {
    if (isAnyCustomPaperSizeName(data.name) || data.name.text().starts_with(u'+'))
        return std::make_unique<CustomOptionElement>(std::move(data));
    return std::make_unique<OptionElement>(std::move(data));
}

std::unique_ptr<OptionElement> readOptionElement(RecordContext& record) {
    // Consumes the word in either case. Any word but "ariaspoe" is read as a plain option.
    if (record.stream.requireWString() == u"ariaspoe")
        return std::make_unique<CustomOptionElement>(record);
    return std::make_unique<OptionElement>(record);
}
