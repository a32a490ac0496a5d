// What items tell of themselves: plain values that outlive the item.
#pragma once

#include <variant>

#include "foundation/system/basic_types.h"

// Where a part of an item's value stands in the driver's data blocks.
struct DataInfo {
    LONG id = 0;
    LONG offset = -1;
    std::u16string type;
    LONG size = -1;
};

// Such a part with its present value.
struct DataItem {
    LONG offset = -1;
    std::u16string type;
    LONG size = -1;
    std::u16string value;
};

// One condition of a rule.
struct OptionInfo {
    std::u16string itemName;
    std::u16string value;
    std::u16string operation;
    bool hidden = false;
};

struct ConstraintRule {
    bool inForce = false;
    std::vector<OptionInfo> conditions;
    std::u16string text;  // the value that the rule imposes
};

struct OptionDetail {
    std::u16string name;
    std::u16string displayText;
    bool constrained = false;
    bool locked = false;  // a customization rule excludes the option
    WideStrings values;
    std::vector<ConstraintRule> rules;
};

struct OptionSummary {
    std::u16string name;
    std::u16string displayText;
    WideStrings values;
};

struct RangeLimits {
    LONG min = 0;
    LONG max = 0;
    LONG step = 0;
    LONG magnification = 0;
};

// Lengths count bytes of the user interface's code page.
struct StringLimits {
    DWORD min = 0;
    DWORD max = 0;
    std::u16string chartype;
    bool firstFlag = false;  // only carried along
    bool required = false;
    bool aspossible = false;  // cut a value that is too long
};

struct TableLimits {
    DWORD minRows = 0;
    DWORD maxRows = 0;
    std::u16string columns;       // their names as one row of a table value
    bool definitionFlag = false;  // only carried along
};

using KindData =
    std::variant<std::monostate, std::vector<OptionDetail>, RangeLimits, StringLimits, TableLimits>;

// Without a name there is no such item.
struct ItemDetail {
    std::u16string name;
    std::u16string displayText;
    std::u16string currentValue;
    std::u16string resetValue;
    bool constrained = false;
    bool setByCondition = false;
    bool hidden = false;
    bool customizationFixed = false;
    std::u16string kindName;
    KindData kindData;
    DWORD optionCount = 0;
    std::vector<ConstraintRule> rules;
};

// Without a name there is no such item.
struct ItemStaticInfo {
    std::u16string name;
    std::u16string displayText;
    std::vector<DataInfo> dataInfos;
    std::u16string familyName;
    std::vector<OptionSummary> options;
};
