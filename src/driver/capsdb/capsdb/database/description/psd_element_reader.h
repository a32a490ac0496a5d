#pragma once

#include <memory>
#include <string>

class ItemTable;
class PrinterInfoAccessor;
class PsdReader;
class SpecFilter;

// Makes the items of one model from its description and the shared one. `user` must outlive the
// table. With a filter, the items that it lists get only the options that it lists.
std::unique_ptr<ItemTable> parsePsdDocument(const std::u16string& modelName, const PsdReader& model,
                                            const PsdReader& shared,
                                            const PrinterInfoAccessor* user, bool checkFileMismatch,
                                            const SpecFilter* filter);
