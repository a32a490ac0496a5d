#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "model/item_detail.h"
#include "model/shared_text.h"

class ByteStream;
class CapsItem;
class ItemTable;
struct RecordContext;

// One condition on the current value of another item. The names may be computed ones, with "@".
class ItemReference {
public:
    // Operations are "==", "!=" and "is", the last with the value "nothing" for a missing item.
    ItemReference(const ItemTable& table, SharedText itemName, SharedText operation,
                  SharedText value, bool hidden);
    explicit ItemReference(RecordContext& record);

    bool evaluate();
    // Whether the condition would hold if its item had that value.
    bool test(std::u16string_view value) const;
    // The condition as it was last found to hold, and as it was declared.
    OptionInfo resolvedInfo() const;
    OptionInfo declaredInfo() const;
    void serialize(ByteStream& stream) const;

private:
    bool holdsFor(const CapsItem* item) const;
    bool evaluateItem(const std::u16string& name);
    bool evaluateComputed(const std::u16string& name);
    void resolveTo(std::u16string_view item, std::u16string_view value);

    enum class Comparison : BYTE { Equal, Different, Missing, None };

    void prepare();

    // Large models are evaluated as fast as memory is read: what every evaluation needs comes
    // first.
    const ItemTable* table_;
    // The item of itemName_ as the table held it at that revision.
    const CapsItem* item_ = nullptr;
    unsigned itemRevision_ = 0;
    Comparison comparison_ = Comparison::None;
    bool nameIsComputed_ = false;
    bool valueIsComputed_ = false;
    bool resolved_ = false;
    bool hidden_ = false;
    SharedText value_;
    SharedText itemName_;
    SharedText operation_;
    // What a computed name was found to stand for.
    SharedText resolvedItem_;
    SharedText resolvedValue_;
};

using ItemReferences = std::vector<ItemReference>;

// Stops at the first one that doesn't hold.
bool allHold(ItemReferences& conditions);
ItemReferences readItemReferences(RecordContext& record);
void serializeConditions(ByteStream& stream, const ItemReferences& conditions);

// Reads "duplex == on": three words with one blank between them. None when one is missing; more
// words count only where the value may have blanks.
std::optional<ItemReference> parseCondition(const ItemTable& table, std::u16string_view expression,
                                            bool hidden, bool valueHasBlanks);
