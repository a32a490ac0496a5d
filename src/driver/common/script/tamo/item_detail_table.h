#pragma once

#include "foundation/capabilities/cdb_records.h"

struct lua_State;

// Leaves a table on the stack: the item's values and state, and what its kind allows.
void pushItemDetail(lua_State* state, const CDB_Item_S& item);
