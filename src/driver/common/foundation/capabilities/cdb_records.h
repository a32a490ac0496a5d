// The answers of the capabilities database, as they cross from module to module. Texts are UTF-16
// and end with a zero character.
#pragma once

#include <windef.h>

// Every node of an answer begins with a tag of four letters.
constexpr DWORD cdbTag(const char (&letters)[5]) {
    return DWORD(letters[0]) | DWORD(letters[1]) << 8 | DWORD(letters[2]) << 16 |
           DWORD(letters[3]) << 24;
}

// "NAME"
struct CDB_Name_S {
    DWORD tag;
    CDB_Name_S* next;
    WCHAR* name;
};

// "DTVL"
struct CDB_DataValue_S {
    DWORD tag;
    CDB_DataValue_S* next;
    WCHAR* value;
};

// "DTIT": one part of an item's value as it stands in the driver's data blocks.
struct CDB_DataItem_S {
    DWORD tag;
    CDB_DataItem_S* next;
    LONG number;
    WCHAR* type;
    DWORD size;
    WCHAR* value;
};

// "DTIN": where such a part stands.
struct CDB_DataItemInfo_S {
    DWORD tag;
    CDB_DataItemInfo_S* next;
    LONG offset;
    WCHAR* type;
    DWORD size;
};

// "CNDL"
struct CDB_Condition_S {
    DWORD tag;
    CDB_Condition_S* next;
    WCHAR* itemName;
    WCHAR* operation;
    WCHAR* value;
    DWORD hidden;
};

// "CSRL"
struct CDB_ConstraintRule_S {
    DWORD tag;
    CDB_ConstraintRule_S* next;
    DWORD inForce;
    CDB_Condition_S* conditions;
    WCHAR* text;  // the value that the rule fixes, or null
};

// "PICK": an option with its present state.
struct CDB_PickOneElement_S {
    DWORD tag;
    CDB_PickOneElement_S* next;
    WCHAR* name;
    WCHAR* displayText;
    DWORD constrained;
    DWORD locked;
    DWORD reserved;
    CDB_DataValue_S* dataValues;
    CDB_ConstraintRule_S* constraints;
};

// "POEI": an option as the model declares it.
struct CDB_PickOneElementInfo_S {
    DWORD tag;
    CDB_PickOneElementInfo_S* next;
    WCHAR* name;
    WCHAR* displayText;
    CDB_DataValue_S* dataValues;
};

// "RANG"
struct CDB_RangeInfo_S {
    DWORD tag;
    LONG minimum;
    LONG maximum;
    LONG step;
    LONG magnification;
};

// "STRN"
struct CDB_StringInfo_S {
    DWORD tag;
    LONG minimumLength;
    LONG maximumLength;
    WCHAR* characterType;
    DWORD reserved;
    DWORD required;
    DWORD asPossible;
};

// "TABL"
struct CDB_TableInfo_S {
    DWORD tag;
    WCHAR* columns;
    DWORD minimumRows;
    DWORD maximumRows;
    DWORD flag;
};

// "ITEM"
struct CDB_Item_S {
    DWORD tag;
    WCHAR* name;
    WCHAR* displayText;
    WCHAR* currentValue;
    WCHAR* resetValue;  // the value last saved, else the default
    DWORD constrained;
    DWORD fixed;
    DWORD hidden;
    WCHAR* kind;  // "pickone", "range", "string", "table", or the type of a plain value
    // A list of CDB_PickOneElement_S, or a CDB_RangeInfo_S, CDB_StringInfo_S or CDB_TableInfo_S.
    // Null for plain values, and while the item's rules leave it no valid value.
    void* kindData;
    DWORD optionCount;
    DWORD customizationFixed;
    CDB_ConstraintRule_S* constraints;  // those in force
};

// "ITIN"
struct CDB_ItemStaticInfo_S {
    DWORD tag;
    WCHAR* name;
    WCHAR* displayText;
    CDB_DataItemInfo_S* dataItems;
    WCHAR* kind;
    CDB_PickOneElementInfo_S* options;  // of the kind "pickone"
};
