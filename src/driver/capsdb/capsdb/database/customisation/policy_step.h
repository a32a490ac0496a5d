#pragma once

#include <string>

class CapsDatabase;
class ItemTable;

// Brings a newly loaded model in line with the customisation file, the group policies and the
// extensions. `printTime`: a document is being printed.
void applyPolicies(CapsDatabase& database, const std::u16string& modelName, ItemTable& table,
                   bool printTime);
