#include "model/special_passes.h"

void applyModelAttributeSwitches(ItemTable&, const PsdReader&, const PsdReader&,
                                 const std::u16string&) {}

void applyDriverTypeAdjustments(ItemTable&, const PrinterInfoAccessor&, const DataAccessAdapter&,
                                const std::u16string&, const std::set<std::u16string>&,
                                const std::map<std::u16string, std::u16string>&,
                                const std::map<std::u16string, std::u16string>&) {}

void runCustomPaperSizePass(ItemTable&, const PrinterInfoAccessor&, const std::u16string&) {}
