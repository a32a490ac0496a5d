#include "model/caps_item.h"

#include "model/computed_names.h"
#include "model/customization_rule.h"
#include "model/record_context.h"

namespace {

// Empty when a computed name stands for nothing: one such item must not cost the whole model.
std::u16string resolveDefault(const std::u16string& text, const PrinterInfoAccessor* user) {
    const WideStrings values = resolveComputedItemNames(nullptr, text, user);
    return values.empty() ? std::u16string() : values.front();
}

DataInfo readDataInfo(ByteStream& stream) {
    DataInfo info;
    info.id = static_cast<LONG>(stream.requireU32());
    info.offset = static_cast<LONG>(stream.requireU32());
    info.type = stream.requireWString();
    info.size = static_cast<LONG>(stream.requireU32());
    return info;
}

}  // namespace

CapsItem::CapsItem(ItemData data)
    : name_(std::move(data.name)),
      defaultValue_(resolveDefault(data.defaultText, data.user)),
      priority_(data.priority),
      defaultText_(std::move(data.defaultText)),
      optionSource_(u"nooption"),
      category_(std::move(data.category)),
      dataInfos_(std::move(data.dataInfos)),
      conditions_(std::move(data.conditions)),
      hidden_(data.declaredHidden),
      declaredHidden_(data.declaredHidden),
      currentValue_(defaultValue_) {
    if (category_ == u"plugin") {
        optionSource_ = u"plugin";
        category_ = u"option";
    } else if (category_ == u"option") {
        optionSource_ = u"device";
    }
}

CapsItem::CapsItem(RecordContext& record) {
    ByteStream& stream = record.stream;
    priority_ = static_cast<LONG>(stream.requireU32());
    name_ = stream.requireWString();
    currentValue_ = stream.requireWString();
    constrained_ = stream.requireU8();
    setByCondition_ = stream.requireU8();
    defaultText_ = stream.requireWString();
    defaultValue_ = resolveDefault(defaultText_, record.user);
    // The stored value may be another user's or another country's.
    if (isComputedName(defaultText_))
        currentValue_ = defaultValue_;
    displayText_ = stream.requireWString();
    hidden_ = stream.requireU8();
    declaredHidden_ = stream.requireU8();
    optionSource_ = stream.requireWString();
    dataInfos_ = record.readList([&] { return readDataInfo(stream); });
    conditions_ = record.readList([&] { return ItemSelector(record); });
    category_ = stream.requireWString();
    extraWord_ = stream.requireU32();
}

CapsItem::~CapsItem() = default;

void CapsItem::writeCommonItemRecord(ByteStream& stream) const {
    stream.writeU32(static_cast<DWORD>(priority_));
    stream.writeWString(name_);
    stream.writeWString(currentValue_);
    stream.writeU8(constrained_);
    stream.writeU8(setByCondition_);
    stream.writeWString(defaultText_);
    stream.writeWString(displayText_);
    stream.writeU8(hidden_);
    stream.writeU8(declaredHidden_);
    stream.writeWString(optionSource_);
    stream.writeU32(static_cast<DWORD>(dataInfos_.size()));
    for (const DataInfo& info : dataInfos_) {
        stream.writeU32(static_cast<DWORD>(info.id));
        stream.writeU32(static_cast<DWORD>(info.offset));
        stream.writeWString(info.type);
        stream.writeU32(static_cast<DWORD>(info.size));
    }
    serializeSelectors(stream, conditions_);
    stream.writeWString(category_);
    stream.writeU32(extraWord_);
}

bool CapsItem::setRuleValue(std::u16string_view, int) {
    return false;
}

bool CapsItem::setDefault(std::u16string_view) {
    return false;
}

bool CapsItem::resetCurrentValue() {
    const std::u16string target = rule_ ? rule_->resetValue(defaultValue_) : defaultValue_;
    if (currentValue_ == target)
        return true;
    if (locked_)
        return false;
    return rule_ ? setRuleValue(target, SetDeferred) : setCurrentValue(target, SetDeferred);
}

bool CapsItem::applyConstraints() {
    constrained_ = false;
    setByCondition_ = false;
    hidden_ = declaredHidden_;
    for (ItemSelector& selector : conditions_) {
        if (!selector.evaluate())
            continue;
        // Only the first active selector may set the value, the last one decides on hiding.
        if (!constrained_ && selector.hasValue())
            setByCondition_ = applyRuleValue(selector);
        if (selector.hasHiddenText())
            hidden_ = selector.hiddenTextIsYes();
        constrained_ = true;
    }
    return setByCondition_;
}

bool CapsItem::applyRuleValue(const ItemSelector& selector) {
    const WideStrings values = selector.values();
    if (values.empty())
        return false;
    currentValue_ = values.front();
    return true;
}

std::vector<DataItem> CapsItem::dataItems() const {
    std::vector<DataItem> items;
    items.reserve(dataInfos_.size());
    for (const DataInfo& info : dataInfos_)
        items.push_back({-1, info.type, info.size, dataValue(info.id)});
    return items;
}

ItemDetail CapsItem::describe() const {
    ItemDetail detail;
    detail.name = name_;
    detail.currentValue = currentValue_;
    detail.resetValue = savedValue_.empty() ? defaultValue_ : savedValue_;
    detail.constrained = constrained_;
    detail.setByCondition = setByCondition_;
    detail.hidden = hidden_;
    return detail;
}

ItemDetail CapsItem::detail() {
    ItemDetail detail = describe();
    for (const ItemSelector& selector : conditions_) {
        if (selector.lastResult())
            detail.rules.push_back(selector.activeRule());
    }
    return detail;
}

ItemDetail CapsItem::detailNoEvaluate() {
    ItemDetail detail = describe();
    detail.rules.reserve(conditions_.size());
    for (const ItemSelector& selector : conditions_)
        detail.rules.push_back(selector.declaredRule());
    return detail;
}

ItemStaticInfo CapsItem::staticInfo() const {
    return {name_, displayText_, dataInfos_, std::u16string(familyName()), optionInfos()};
}

bool CapsItem::attachRule(std::unique_ptr<CustomizationRule> rule) {
    if (rule_)
        return false;
    rule_ = std::move(rule);
    return true;
}

void CapsItem::detachRule() {
    if (!rule_)
        return;
    // First, as the rule would refuse the default.
    rule_.reset();
    setCurrentValue(defaultValue_, SetDeferred);
}

bool CapsItem::valueChoices(std::u16string& fixedValue, WideStrings& options) const {
    fixedValue.clear();
    options.clear();
    return false;
}

bool CapsItem::setRequired(bool) {
    return false;
}

bool CapsItem::hasOption(std::u16string_view) const {
    return false;
}

std::u16string CapsItem::optionDisplayText(std::u16string_view) const {
    return {};
}

std::u16string CapsItem::optionValueName(std::u16string_view) const {
    return {};
}

void CapsItem::applyDeviceOptions(std::u16string_view, const std::vector<DWORD>&) {}

void CapsItem::applyPluginOptions(const WideStrings&) {}

bool CapsItem::enableCustomOption(std::u16string_view, std::u16string_view, std::u16string_view) {
    return true;
}
