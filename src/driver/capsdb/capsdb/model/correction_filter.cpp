#include "model/correction_filter.h"

#include "model/computed_names.h"

CorrectionEntry::CorrectionEntry(RecordContext& record)
    : value_(readXmlValue(record.stream)), conditions_(record) {}

void CorrectionEntry::serialize(ByteStream& stream) const {
    writeXmlValue(stream, value_);
    conditions_.serialize(stream);
}

std::u16string CorrectionEntry::correctedValue(const ItemTable& table) const {
    const WideStrings values = resolveComputedItemNames(&table, value_.text(), nullptr);
    return values.empty() ? std::u16string() : values.front();
}

bool CorrectionFilter::evaluate() {
    ActionCascade& cascade = table_.cascade();
    if (!cascade.isCorrecting()) {
        const ActionCascade::Correction correction(cascade);
        for (CorrectionEntry& entry : actions_) {
            if (entry.isApplicable())
                wrappedItem().setCurrentValue(entry.correctedValue(table_), SetNow);
        }
    }
    return FilterItem::evaluate();
}
