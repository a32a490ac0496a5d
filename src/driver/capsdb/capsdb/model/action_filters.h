#pragma once

#include <string>

class DataAccessAdapter;
class ItemTable;
class PrinterInfoAccessor;

// Puts the filters in front of the items of a loaded model that the archive's action description
// asks for. The host keeps a copy of them, which serves as long as the archives' state is the same.
// False when there is no description.
bool loadActionFilters(const PrinterInfoAccessor& printer, ItemTable& table,
                       const DataAccessAdapter& data, const std::u16string& modelName,
                       const std::u16string& archivePath, const std::u16string& archivesState);
