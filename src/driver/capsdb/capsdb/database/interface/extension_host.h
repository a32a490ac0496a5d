// The contract with the modules that add items of their own to the capabilities database and keep
// those items' values. The creator of a database hands over the host, which reaches each module by
// its name.
#pragma once

#include "database/interface/cdb.h"

// What a module may ask of the database, even while it is itself being asked: neither query
// evaluates the rules.
struct CapsExtensionCallbacks_S {
    CDB_ValueQuery_S values;
    CDB_Item_S* (*getItem)(CapsDatabase* handle, const WCHAR* itemName);
    void (*releaseList)(void* list);
};

// Nodes belong to the module and go back to it. Null texts count as empty, and flags are set by
// exactly 1. The database leaves the reserved fields alone.

struct ExtensionName_S {
    const WCHAR* name;
    ExtensionName_S* next;
};

struct ExtensionItemDefinition_S {
    DWORD reserved1;
    ExtensionItemDefinition_S* next;
    const WCHAR* name;
    const WCHAR* reserved2;
    const WCHAR* defaultValue;
    DWORD hidden;
    LONG order;
    const WCHAR* kind;  // "pickone", "string", "range" or "table"
    DWORD resettable;
};

struct ExtensionCondition_S {
    DWORD reserved;
    ExtensionCondition_S* next;
    const WCHAR* itemName;
    const WCHAR* value;
    const WCHAR* operation;
    DWORD hidden;
};

struct ExtensionRule_S {
    DWORD reserved;
    ExtensionRule_S* next;
    DWORD inForce;
    ExtensionCondition_S* conditions;
};

struct ExtensionOption_S {
    DWORD reserved;
    ExtensionOption_S* next;
    const WCHAR* name;
    const WCHAR* displayText;
    DWORD constrained;
    CDB_DataValue_S* values;
    ExtensionRule_S* rules;
};

struct ExtensionItem_S {
    DWORD reserved1;
    const WCHAR* reserved2;
    const WCHAR* currentValue;
    DWORD constrained;
    DWORD hidden;
    const WCHAR* kind;
    // By the kind: an ExtensionOption_S list, CDB_StringInfo_S, CDB_RangeInfo_S or CDB_TableInfo_S.
    const void* kindData;
    DWORD optionCount;
    ExtensionRule_S* rules;
};

// Every operation but the first two takes the name of a module.
class CapsExtensionHost {
public:
    virtual ~CapsExtensionHost() = default;
    virtual ExtensionName_S* extensionNames() = 0;
    virtual void releaseNames(ExtensionName_S* names) = 0;
    virtual void open(const WCHAR* module, const CapsExtensionCallbacks_S* callbacks) = 0;
    virtual void close(const WCHAR* module) = 0;
    virtual ExtensionItemDefinition_S* itemDefinitions(const WCHAR* module) = 0;
    // 1 when the module takes the value.
    virtual DWORD setItemValue(const WCHAR* module, const WCHAR* itemName, const WCHAR* value) = 0;
    virtual ExtensionItem_S* itemDetail(const WCHAR* module, const WCHAR* itemName) = 0;
    // Sets `changed` to 1 when the item's value changed.
    virtual void evaluateItem(const WCHAR* module, const WCHAR* itemName, DWORD* changed) = 0;
    virtual void notify(const WCHAR* module, DWORD argument) = 0;
    // For what itemDefinitions and itemDetail returned.
    virtual void releaseNode(const WCHAR* module, void* node) = 0;
};
