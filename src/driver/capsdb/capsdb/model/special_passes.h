// The points at which a model gets the items that no description declares.
#pragma once

#include <map>
#include <set>
#include <string>

class DataAccessAdapter;
class DeviceInformation;
class ItemTable;
class PrinterInfoAccessor;
class PsdReader;

// While a description is read; what it adds is stored with the model.
void applyModelAttributeSwitches(ItemTable& table, const PsdReader& model, const PsdReader& shared,
                                 const std::u16string& modelName);

// After every load. The maps give the release versions of the models that the driver's archive and
// the extension archive hold.
void applyDriverTypeAdjustments(ItemTable& table, const PrinterInfoAccessor& printer,
                                const DataAccessAdapter& data, const std::u16string& modelName,
                                const std::set<std::u16string>& modelNames,
                                const std::map<std::u16string, std::u16string>& coreVersions,
                                const std::map<std::u16string, std::u16string>& extensionVersions);

// Before the paper size lists are fitted to the number of custom sizes.
void runCustomPaperSizePass(ItemTable& table, const PrinterInfoAccessor& printer,
                            const std::u16string& modelName);

// Writes what the device answered into the items that tell it; null when it wasn't asked.
void runPaperSettingsPass(ItemTable& table, DeviceInformation* device);
