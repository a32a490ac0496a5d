#pragma once

#include "input/xml_value.h"
#include "model/filter_item.h"

// A value that an item is held to while the conditions hold.
class CorrectionEntry {
public:
    static constexpr std::u16string_view filterKind = u"correctfileter";

    // The value may be a computed name; an absent one never applies.
    CorrectionEntry(XmlValue value, ItemReferences conditions)
        : value_(std::move(value)), conditions_(std::move(conditions)) {}
    explicit CorrectionEntry(RecordContext& record);

    bool isApplicable() { return allHold(conditions_) && value_.isPresent(); }
    std::u16string correctedValue(const ItemTable& table) const;
    void serialize(ByteStream& stream) const;

private:
    XmlValue value_;
    ItemReferences conditions_;
};

// Corrects its item's value whenever the item is evaluated. Of several corrections the last wins.
class CorrectionFilter : public ActionFilter<CorrectionEntry> {
public:
    using ActionFilter::ActionFilter;

    bool evaluate() override;
};
