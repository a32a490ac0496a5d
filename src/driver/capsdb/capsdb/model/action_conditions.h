#pragma once

#include <vector>

#include "model/item_reference.h"

// The conditions of one action, which must all hold.
class ActionConditions {
public:
    explicit ActionConditions(std::vector<ItemReference> conditions)
        : conditions_(std::move(conditions)) {}
    explicit ActionConditions(RecordContext& record);

    bool hold();
    void serialize(ByteStream& stream) const;

private:
    std::vector<ItemReference> conditions_;
};
