#include "support/fake_device.h"

#include <algorithm>

#include "foundation/json/json_text.h"
#include "foundation/text/text_conversion.h"

namespace {

Json::Value parse(const WCHAR* text) {
    Json::Value document;
    std::u16string messages;
    parseJsonText(wideToUtf8(text), document, messages);
    return document;
}

}  // namespace

const CDB_Name_S* FakeDevice::GetFeatureNameList() {
    featureNames_.clear();
    for (const auto& [name, item] : items)
        featureNames_.push_back(name);
    return list(featureNames_, listedFeatures_);
}

const CDB_Name_S* FakeDevice::list(WideStrings& names, std::list<CDB_Name_S>& nodes) {
    nodes.clear();
    for (auto name = names.rbegin(); name != names.rend(); ++name)
        nodes.push_front({cdbTag("NAME"), nodes.empty() ? nullptr : &nodes.front(), name->data()});
    return nodes.empty() ? nullptr : &nodes.front();
}

CDB_Item_S* FakeDevice::GetItem(const WCHAR* itemName) {
    const auto found = items.find(itemName);
    if (found == items.end())
        return nullptr;
    ++lent;
    auto* item = new LentItem{};
    Item& source = item->source = found->second;
    item->kind = source.kind.data();
    item->currentValue = source.value.data();
    item->resetValue = source.resetValue.data();
    item->constrained = source.constrained;
    item->fixed = source.fixed;
    item->hidden = source.hidden;
    item->customizationFixed = source.locked;
    item->optionCount = static_cast<DWORD>(source.options.size());
    item->constraints = source.constraints;
    if (source.kind == u"range")
        item->kindData = &source.range;
    if (source.kind == u"string")
        item->kindData = &source.text;
    if (source.kind == u"table") {
        item->table = {cdbTag("TABL"), source.columns.data(), source.minimumRows,
                       source.maximumRows, 0};
        item->kindData = &item->table;
    }
    for (auto option = source.options.rbegin(); option != source.options.rend(); ++option) {
        CDB_PickOneElement_S& node = item->nodes.emplace_back();
        node.next = static_cast<CDB_PickOneElement_S*>(item->kindData);
        node.name = option->name.data();
        node.constrained = option->constrained;
        node.locked = option->locked;
        node.constraints = option->constraints.empty() ? nullptr : option->constraints.data();
        item->kindData = &node;
    }
    return item;
}

bool FakeDevice::take(const std::u16string& name, const std::u16string& value) {
    const auto item = items.find(name);
    if (item == items.end() || item->second.constrained)
        return false;
    const std::vector<Option>& options = item->second.options;
    if (!options.empty() && std::ranges::none_of(options, [&](const Option& option) {
            return option.name == value && !option.constrained;
        }))
        return false;
    item->second.value = value;
    return true;
}

void FakeDevice::SetMultiItemCurrentValue(const WCHAR* values) {
    const Json::Value pairs = parse(values);
    for (const std::string& name :
         pairs.isObject() ? pairs.getMemberNames() : Json::Value::Members())
        take(utf8ToWide(name), utf8ToWide(pairs[name].asString()));
    rules();
}

void FakeDevice::ResetMultiItemCurrentValue(const WCHAR* names) {
    for (const Json::Value& name : parse(names))
        ResetItemCurrentValue(utf8ToWide(name.asString()).c_str());
    rules();
}
