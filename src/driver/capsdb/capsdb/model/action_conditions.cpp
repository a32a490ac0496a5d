#include "model/action_conditions.h"

#include "model/record_context.h"

ActionConditions::ActionConditions(RecordContext& record)
    : conditions_(record.readList([&] { return ItemReference(record); })) {}

bool ActionConditions::hold() {
    return std::all_of(conditions_.begin(), conditions_.end(),
                       [](ItemReference& condition) { return condition.evaluate(); });
}

void ActionConditions::serialize(ByteStream& stream) const {
    stream.writeU32(static_cast<DWORD>(conditions_.size()));
    for (const ItemReference& condition : conditions_)
        condition.serialize(stream);
}
