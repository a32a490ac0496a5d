#include "model/torvisk_items.h"

#include <algorithm>
#include <optional>

// The one thing that the model asks of the device: its address, when somebody first looks.
#include "database/device/device_address.h"
#include "input/printer_info_accessor.h"
#include "model/customization_rule.h"
#include "model/item_table.h"

namespace {

// Tells a fact of the device: whatever is set is accepted and changes nothing.
class DeviceFactItem : public CapsItem {
public:
    using CapsItem::CapsItem;

    std::u16string_view familyName() const override { return u"string"; }
    bool setCurrentValue(std::u16string_view, int) override { return true; }
    bool setRuleValue(std::u16string_view, int) override { return true; }
    bool setDefault(std::u16string_view) override { return true; }
    bool resetCurrentValue() override { return true; }
    bool evaluate() override { return true; }
    bool applyConstraints() override { return true; }
    bool applyRuleValue(const ItemSelector&) override { return true; }
    bool attachRule(std::unique_ptr<CustomizationRule>) override { return true; }
    bool valueChoices(std::u16string&, WideStrings&) const override { return true; }
    std::u16string dataValue(LONG) const override { return {}; }
    std::vector<DataItem> dataItems() const override { return {}; }
    ItemStaticInfo staticInfo() const override { return {}; }
    void serialize(ByteStream&) const override {}

    ItemDetail detail() override {
        ItemDetail detail;
        detail.name = name();
        detail.currentValue = currentValue();
        detail.constrained = constrained_;
        detail.hidden = isHidden();
        return detail;
    }
};

class TorviskPortNameItem : public DeviceFactItem {
public:
    explicit TorviskPortNameItem(const PrinterInfoAccessor& printer)
        : DeviceFactItem({.name = u"torviskportname", .category = u"feature", .priority = 300}),
          printer_(printer) {}

    const std::u16string& currentValue() const override {
        if (!address_) {
            address_ = findDeviceAddress(printer_.printerText2());
            // The zone of a link-local address means nothing to a browser.
            address_->resize(std::min(address_->size(), address_->rfind(u'%')));
        }
        return *address_;
    }
    const std::u16string& valueText() const override { return currentValue(); }

private:
    const PrinterInfoAccessor& printer_;
    mutable std::optional<std::u16string> address_;
};

class TorviskButtonItem : public DeviceFactItem {
public:
    using DeviceFactItem::DeviceFactItem;

    ItemDetail detail() override {
        CapsItem::applyConstraints();
        return DeviceFactItem::detail();
    }
};

}  // namespace

std::unique_ptr<CapsItem> createTorviskPortNameItem(const PrinterInfoAccessor& printer) {
    return std::make_unique<TorviskPortNameItem>(printer);
}

std::unique_ptr<CapsItem> createTorviskButtonItem(const ItemTable& table) {
    ItemData data{.name = u"btn_torvisk", .category = u"feature", .priority = 800};
    data.conditions.emplace_back(
        table, nullptr, XmlValue(), XmlValue(),
        std::vector{ItemReference(table, u"torviskportname", u"==", u"", false)});
    return std::make_unique<TorviskButtonItem>(std::move(data));
}
