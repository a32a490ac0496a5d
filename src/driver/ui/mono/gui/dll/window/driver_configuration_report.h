#pragma once

#include <memory>
#include <string>

#include "foundation/system/basic_types.h"

class Application;
class CriticalSection;
class DriverInfo;
class LocalStorage;
class MetaDataIF;
class PrinterHandle;
struct CDB_Item_S;

// What support staff ask for first: the system, the driver's files and all settings, as a text
// file. Private items are left out, and secrets masked.
class DriverConfigurationReport {
public:
    DriverConfigurationReport(PrinterHandle* printer, MetaDataIF* settings, CriticalSection* lock,
                              std::shared_ptr<DriverInfo> driverInfo,
                              std::shared_ptr<Application> application,
                              std::shared_ptr<LocalStorage> storage);

    // False when the file can't be written.
    bool write(const std::u16string& path);

private:
    std::u16string describeDriver() const;
    std::u16string describeItems(const WideStrings& names) const;
    std::u16string describeValue(const CDB_Item_S& item, const std::u16string& name) const;
    std::u16string describeRow(const WideStrings& columns, const WideStrings& row) const;
    std::u16string describeCell(const std::u16string& column, const std::u16string& value) const;
    std::u16string wordingOf(const std::u16string& key) const;

    PrinterHandle* printer_;
    MetaDataIF* settings_;
    CriticalSection* lock_;
    std::shared_ptr<DriverInfo> driverInfo_;
    std::shared_ptr<Application> application_;
    std::shared_ptr<LocalStorage> storage_;
};
