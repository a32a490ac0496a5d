#include "model/pick_one_item.h"

#include <algorithm>

#include "foundation/capabilities/paper_sizes.h"
#include "foundation/text/decimal_text.h"
#include "model/custom_option_element.h"
#include "model/customization_rule.h"
#include "model/record_context.h"

namespace {

CustomOptionElement* asCustomMediaType(const std::unique_ptr<OptionElement>& option) {
    return option->name().starts_with(u'+') ? dynamic_cast<CustomOptionElement*>(option.get())
                                            : nullptr;
}

}  // namespace

PickOneItem::PickOneItem(ItemData data, Options options)
    : CapsItem(std::move(data)),
      options_(std::move(options)),
      currentOption_(findOption(defaultValue_)) {}

PickOneItem::PickOneItem(RecordContext& record)
    : CapsItem(record),
      options_(record.readList([&] { return readOptionElement(record); })),
      currentOption_(findOption(defaultValue_)) {
    if (name().find(u"_mediatype") == std::u16string::npos)
        return;
    OptionElement* plain = findOption(u"plain");
    for (const auto& option : options_) {
        if (CustomOptionElement* custom = asCustomMediaType(option))
            custom->setCustomMediaType(plain);
    }
}

void PickOneItem::serialize(ByteStream& stream) const {
    writeRecord(stream, u"pickone");
}

void PickOneNoResetItem::serialize(ByteStream& stream) const {
    writeRecord(stream, u"pickonenoreset");
}

void PickOneItem::writeRecord(ByteStream& stream, std::u16string_view kindWord) const {
    stream.writeWString(kindWord);
    writeCommonItemRecord(stream);
    stream.writeU32(static_cast<DWORD>(options_.size()));
    for (const auto& option : options_)
        option->serialize(stream);
}

OptionElement* PickOneItem::findOption(std::u16string_view name) const {
    const auto found = std::find_if(options_.begin(), options_.end(),
                                    [name](const auto& option) { return option->name() == name; });
    return found == options_.end() ? nullptr : found->get();
}

const std::u16string& PickOneItem::valueText() const {
    static const std::u16string none;
    return currentOption_ ? currentOption_->matchName() : none;
}

bool PickOneItem::setCurrentValue(std::u16string_view value, int mode) {
    if (locked_ || (rule_ && !rule_->matchesName(value)))
        return false;
    return trySelect(value, mode);
}

bool PickOneItem::setRuleValue(std::u16string_view value, int mode) {
    return trySelect(value, mode);
}

bool PickOneItem::trySelect(std::u16string_view value, int mode) {
    OptionElement* option = findOption(value);
    if (!option || (mode != SetDeferred && option->isConstrained()) || !option->isWithinLimit())
        return false;
    const OptionElement* const before = currentOption_;
    currentValue_ = option->name();
    currentOption_ = option;
    return mode != SetNow || !applyConstraints() || currentOption_ != before;
}

bool PickOneItem::setDefault(std::u16string_view value) {
    OptionElement* option = findOption(value);
    if (!option)
        return false;
    defaultValue_ = option->name();
    currentValue_ = defaultValue_;
    currentOption_ = option;
    return true;
}

void PickOneItem::keepOpenedValue() {
    CapsItem::keepOpenedValue();
    openedOption_ = currentOption_;
}

void PickOneItem::restoreOpenedValue() {
    CapsItem::restoreOpenedValue();
    currentOption_ = openedOption_;
}

bool PickOneItem::evaluate() {
    const bool setByCondition = applyConstraints();
    if (!constrained_)
        settleValue();
    for (const auto& option : options_)
        option->isConstrained();
    return setByCondition;
}

// Keeps the value when it is still allowed, else finds one that is.
void PickOneItem::settleValue() {
    if (rule_ && rule_->applyToItem(*this))
        return;
    // The constraints have just been applied to the present value.
    if (!trySelect(currentValue_, SetFitting) && !trySelect(defaultValue_, SetNow))
        selectOtherAvailableOption();
}

void PickOneItem::selectOtherAvailableOption() {
    for (const auto& option : options_) {
        if (option->name() != currentValue_ && option->name() != defaultValue_ &&
            trySelect(option->name(), SetNow))
            return;
    }
}

bool PickOneItem::applyRuleValue(const ItemSelector& selector) {
    for (const std::u16string& value : selector.values()) {
        currentValue_ = value;
        if (OptionElement* option = findOption(value)) {
            currentOption_ = option;
            return true;
        }
    }
    return false;
}

bool PickOneItem::hasDataValues() const {
    return !options_.empty() && options_.front()->hasDataValues();
}

std::u16string PickOneItem::dataValue(LONG id) const {
    const OptionElement* option = findOption(currentValue_);
    return option ? option->dataValueText(id) : std::u16string();
}

ItemDetail PickOneItem::detail() {
    ItemDetail detail = CapsItem::detail();
    std::vector<OptionDetail> options;
    options.reserve(options_.size());
    for (const auto& option : options_) {
        if (auto optionDetail = option->detail())
            options.push_back(std::move(*optionDetail));
    }
    completeDetail(detail, std::move(options));
    return detail;
}

ItemDetail PickOneItem::detailNoEvaluate() {
    ItemDetail detail = CapsItem::detailNoEvaluate();
    std::vector<OptionDetail> options;
    options.reserve(options_.size());
    for (const auto& option : options_)
        options.push_back(option->detailAllRules());
    completeDetail(detail, std::move(options));
    return detail;
}

void PickOneItem::completeDetail(ItemDetail& detail, std::vector<OptionDetail> options) const {
    detail.kindName = familyName();
    detail.kindData = std::move(options);
    detail.optionCount = static_cast<DWORD>(options_.size());
    if (rule_)
        rule_->applyOptionAvailability(detail);
}

bool PickOneItem::valueChoices(std::u16string& fixedValue, WideStrings& options) const {
    WideStrings known;
    for (const auto& option : options_)
        known.insert(known.end(), std::count(options.begin(), options.end(), option->name()),
                     option->name());
    if (findOption(fixedValue))
        known.clear();
    else
        fixedValue.clear();
    options = std::move(known);
    return !fixedValue.empty() || !options.empty();
}

bool PickOneItem::hasOption(std::u16string_view option) const {
    return findOption(option) != nullptr;
}

std::u16string PickOneItem::optionDisplayText(std::u16string_view option) const {
    const OptionElement* found = findOption(option);
    return found ? found->displayText() : std::u16string();
}

std::u16string PickOneItem::optionValueName(std::u16string_view option) const {
    const OptionElement* found = findOption(option);
    return found ? found->matchName() : std::u16string();
}

std::vector<OptionSummary> PickOneItem::optionInfos() const {
    std::vector<OptionSummary> infos;
    infos.reserve(options_.size());
    for (const auto& option : options_)
        infos.push_back(option->summary());
    return infos;
}

// The last option that was reported wins; without one, the last that needs no report.
template <class IsReported, class NeedsNone>
void PickOneItem::selectReported(IsReported isReported, NeedsNone needsNone) {
    const OptionElement* fallback = nullptr;
    bool matched = false;
    // An item none of whose options can be reported isn't the reporter's to decide.
    bool reportable = false;
    for (const auto& option : options_) {
        if (needsNone(*option)) {
            fallback = option.get();
            continue;
        }
        reportable = true;
        if (isReported(*option)) {
            setCurrentValue(option->name(), SetDeferred);
            matched = true;
        }
    }
    if (reportable && !matched && fallback)
        setCurrentValue(fallback->name(), SetDeferred);
}

void PickOneItem::applyDeviceOptions(std::u16string_view kind, const std::vector<DWORD>& codes) {
    if (optionSource() != u"device" || (kind != u"option" && kind != u"localoption"))
        return;
    const auto numbers = [local = kind == u"localoption"](const OptionElement& option) -> auto& {
        return local ? option.numbersB() : option.numbersA();
    };
    selectReported(
        [&](const OptionElement& option) {
            const auto& own = numbers(option);
            return std::find_first_of(own.begin(), own.end(), codes.begin(), codes.end()) !=
                   own.end();
        },
        [&](const OptionElement& option) { return numbers(option).empty(); });
}

void PickOneItem::applyPluginOptions(const WideStrings& names) {
    if (optionSource() != u"plugin")
        return;
    selectReported(
        [&](const OptionElement& option) {
            std::size_t matches = 0;
            for (const std::u16string& required : option.texts())
                matches += std::count_if(names.begin(), names.end(), [&](const auto& name) {
                    return name.starts_with(required);
                });
            return matches == option.texts().size();
        },
        [](const OptionElement& option) { return option.texts().empty(); });
}

bool PickOneItem::enableCustomOption(std::u16string_view keyword, std::u16string_view baseKeyword,
                                     std::u16string_view displayName) {
    if (keyword.empty() || baseKeyword.empty() || displayName.empty())
        return false;
    auto* option = dynamic_cast<CustomOptionElement*>(findOption(keyword));
    if (!option)
        return false;
    option->setRegistered(true);
    option->setDisplayText(std::u16string(displayName));
    option->setCustomMediaType(findOption(baseKeyword));
    return true;
}

void PickOneItem::unregisterCustomOptions() {
    for (const auto& option : options_) {
        if (CustomOptionElement* custom = asCustomMediaType(option))
            custom->setRegistered(false);
    }
}

void PickOneItem::applyCustomPaperSize(const std::u16string& count) {
    const LONG limit = count.empty() ? 0 : parseDouble(count, 0);
    if (limit == 0)
        return;
    for (const auto& option : options_) {
        if (!isAnyCustomPaperSizeName(option->name()))
            continue;
        if (auto* custom = dynamic_cast<CustomOptionElement*>(option.get()))
            custom->setSizeLimit(static_cast<DWORD>(limit));
    }
}
