#include "model/correction_filter.h"

#include <utility>

#include "model/computed_names.h"

CorrectionEntry::CorrectionEntry(RecordContext& record)
    : value_(readXmlValue(record.stream)), conditions_(readItemReferences(record)) {}

void CorrectionEntry::serialize(ByteStream& stream) const {
    writeXmlValue(stream, value_);
    serializeConditions(stream, conditions_);
}

std::u16string CorrectionEntry::correctedValue(const ItemTable& table) const {
    const WideStrings values = resolveComputedItemNames(&table, value_.text(), nullptr);
    return values.empty() ? std::u16string() : values.front();
}

bool CorrectionFilter::evaluate() {
    bool corrects = false;
    std::u16string before;
    for (CorrectionEntry& entry : actions_) {
        if (!entry.isApplicable())
            continue;
        if (!std::exchange(corrects, true))
            before = currentValue();
        // Also where the value is there already: what its chains led to may have been changed.
        wrappedItem().setCurrentValue(entry.correctedValue(table_), SetNow);
    }
    const bool setByCondition = FilterItem::evaluate();
    // Items that were evaluated earlier don't know the new value.
    if (corrects && currentValue() != before)
        table_.cascade().markOutdated();
    return setByCondition;
}
