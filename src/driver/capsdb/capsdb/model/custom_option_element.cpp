/*
 * Extends an option with a custom kind, a registration and an optional base media type whose
 * constraints it shares. isConstrained gives the plain verdict, while detail gathers the rules
 * behind it or gives nothing for a paper size beyond the limit. The base has to be linked through
 * setCustomMediaType, which keeps the links free of loops.
 */
#include "model/custom_option_element.h"

#include "foundation/capabilities/paper_sizes.h"
#include "foundation/text/decimal_text.h"
#include "model/record_context.h"

namespace {

constexpr DWORD currentApoeVersion = 1;
constexpr std::u16string_view customWord = u"+custom";

}  // namespace

CustomOptionElement::CustomOptionElement(RecordContext& record)
    : OptionElement(record), customKind_(record.stream.requireWString()) {
    // Records of other versions carry no limit, so reading one would take bytes that belong to
    // what follows.
    if (record.formats.apoeVersion == currentApoeVersion)
        sizeLimit_ = record.stream.requireU32();
}

void CustomOptionElement::serialize(ByteStream& stream) const {
    stream.writeWString(u"ariaspoe");
    writeBody(stream);
    stream.writeWString(customKind_);
    stream.writeU32(sizeLimit_);
}

void CustomOptionElement::setCustomMediaType(OptionElement* option) {
    // Follows the bases of the new option. If they lead back here, or the option is this one, the
    // link becomes null; otherwise isConstrained and detail would call each other without end.
    for (const OptionElement* base = option; base;) {
        if (base == this) {
            option = nullptr;
            break;
        }
        const auto* custom = dynamic_cast<const CustomOptionElement*>(base);
        base = custom ? custom->customMediaType_ : nullptr;
    }
    customMediaType_ = option;
}

const std::u16string& CustomOptionElement::matchName() const {
    // The result is a reference, so the empty text has to outlive the call.
    static const std::u16string none;
    if (isAnyCustomPaperSizeName(name()))
        return name();
    return customMediaType_ ? customMediaType_->name() : none;
}

bool CustomOptionElement::isConstrained() {
    // Never short-circuited: every selector keeps its result for the details.
    const bool constrained = OptionElement::isConstrained();
    const bool baseConstrained = customMediaType_ && customMediaType_->isConstrained();
    return constrained || baseConstrained || isUnregistered();
}

// Nobody registers paper sizes: they are limited by their number alone.
bool CustomOptionElement::isUnregistered() const {
    return customKind_ == u"1" && !registered_ && !isAnyCustomPaperSizeName(name());
}

bool CustomOptionElement::isWithinLimit() const {
    if (!isCustomPaperSizeName(name()))
        return true;
    const std::u16string_view word = u"custompapersize";
    const std::u16string number = name().substr(name().find(word) + word.size());
    // With a limit of 5, custompapersize5 passes and custompapersize6 doesn't. The word without a
    // number passes too.
    return number.empty() || parseDouble(number, 0) <= static_cast<LONG>(sizeLimit_);
}

std::optional<OptionDetail> CustomOptionElement::detail() const {
    std::optional<OptionDetail> detail = OptionElement::detail();
    if (isUnregistered()) {
        // Hosts know the option as one that its own switch rules out.
        const std::u16string number = name().substr(std::min(customWord.size(), name().size()));
        // For "+custom3" the rule reads available_custommedia3 == off. The min above keeps substr
        // from throwing on a name shorter than the word.
        detail->rules.push_back(
            {true, {{u"available_custommedia" + number, u"off", u"==", false}}, {}});
        detail->constrained = true;
        return detail;
    }
    if (!isWithinLimit())
        return std::nullopt;
    if (customMediaType_) {
        // A base that gives no detail adds no rules. With a base, a single rule from either side
        // marks the option as constrained.
        if (auto base = customMediaType_->detail())
            std::move(base->rules.begin(), base->rules.end(), std::back_inserter(detail->rules));
        detail->constrained |= !detail->rules.empty();
    }
    return detail;
}
