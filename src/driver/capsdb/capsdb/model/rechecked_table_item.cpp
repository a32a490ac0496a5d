#include "model/rechecked_table_item.h"

#include <utility>

const std::u16string& RecheckedTableItem::currentValue() const {
    // Items are never made const; only those who read them see them so.
    const_cast<RecheckedTableItem*>(this)->recheckUnlessChecking();
    return currentValue_;
}

ItemDetail RecheckedTableItem::detail() {
    recheckUnlessChecking();
    return TableItem::detail();
}

void RecheckedTableItem::recheckUnlessChecking() {
    if (!checking_)
        recheck();
}

bool RecheckedTableItem::setValueWithMode(std::u16string_view text, int mode) {
    struct Check {
        bool& checking;
        const bool before = std::exchange(checking, true);
        ~Check() { checking = before; }
    } check{checking_};
    return acceptValue(text, mode);
}
