#pragma once

#include "input/data_access.h"

// The query that the database lends to its host and to extensions. It never evaluates the rules.
CDB_ValueQuery_S makeValueQuery(CapsDatabase* database);
