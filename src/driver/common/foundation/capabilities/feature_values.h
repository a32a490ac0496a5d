// Reading the capability items behind a CapsDBIF, which may be null everywhere.
#pragma once

#include <memory>
#include <optional>

#include "foundation/capabilities/caps_db_if.h"
#include "foundation/capabilities/paper_sizes.h"
#include "foundation/system/basic_types.h"

struct CapsRelease {
    CapsDBIF* capsDB = nullptr;
    template <class Node>
    void operator()(Node* node) const {
        capsDB->ReleaseList(node);
    }
};
using CapsItem = std::unique_ptr<CDB_Item_S, CapsRelease>;
using CapsItemStaticInfo = std::unique_ptr<CDB_ItemStaticInfo_S, CapsRelease>;

CapsItem getCapsItem(CapsDBIF* capsDB, const WCHAR* itemName);
CapsItemStaticInfo getCapsItemStaticInfo(CapsDBIF* capsDB, const WCHAR* itemName);

std::optional<std::u16string> findItemCurrentValue(CapsDBIF* capsDB, const WCHAR* itemName);
// Empty for an item without a value, too.
std::u16string getItemCurrentValueString(CapsDBIF* capsDB, const WCHAR* itemName);

// `kind` as a node has it; null is no kind.
bool isItemKind(const WCHAR* kind, std::u16string_view expected);
// The options of an item of the kind "pickone"; none for any other.
WideStrings getPickOneElementNames(const CDB_Item_S* item, bool skipDisabled);

// Gives a paper from the roll the longest length that the device cuts, where the user set no limit.
// False when the device has no such setting.
bool getSynchrocutMaxCutSize(PaperExtent& size, CapsDBIF* capsDB, PaperUnit unit);
