/*
 * Implements an item that is declared hidden and holds one text, without options or limits.
 * Setting it replaces the current value unless the item is locked, and storing it needs only the
 * common record.
 */
#include "model/storage_item.h"

#include "input/byte_stream.h"

StorageItem::StorageItem(std::u16string name, std::u16string category, std::u16string value,
                         const PrinterInfoAccessor* user)
    : CapsItem({.name = std::move(name),
                .category = std::move(category),
                .defaultText = std::move(value),
                .declaredHidden = true,
                .priority = 0,
                .user = user}) {}

// The mode makes no difference, as there is nothing to check the text against.
bool StorageItem::setCurrentValue(std::u16string_view value, int) {
    if (locked_)
        return false;
    currentValue_ = value;
    return true;
}

ItemDetail StorageItem::detail() {
    ItemDetail detail = CapsItem::detail();
    detail.kindName = familyName();
    return detail;
}

void StorageItem::serialize(ByteStream& stream) const {
    // The kind comes first, ahead of the common record.
    stream.writeWString(u"storage");
    writeCommonItemRecord(stream);
}
