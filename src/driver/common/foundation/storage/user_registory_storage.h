#pragma once

#include <memory>

#include "foundation/system/basic_types.h"

// Small values of one user for one printer, in the user's registry hive; files of the printer's
// data folder stand in for missing ones.
class UserRegistoryStorage {
public:
    // Null when a name is empty.
    static std::unique_ptr<UserRegistoryStorage> create(const std::u16string& driverName,
                                                        const std::u16string& printerName,
                                                        const std::u16string& directoryName);

    bool getValue(const std::u16string& key, const std::u16string& name, Bytes& bytes,
                  const std::u16string& folder, const std::u16string& extension);
    // Leaves the value alone when there is none.
    bool getDwordValue(const std::u16string& key, const std::u16string& name, DWORD& value);
    // The system account's hive is never written.
    static bool isWritable();
    bool setValue(const std::u16string& key, const std::u16string& name, const Bytes& bytes);
    bool setDwordValue(const std::u16string& key, const std::u16string& name, DWORD value);
    bool deleteValue(const std::u16string& key, const std::u16string& name);
    // Files the printer's directory name under its name.
    bool registerPrinterCode();

private:
    UserRegistoryStorage() = default;
    bool prepareWriting();
    std::u16string valueKey(const std::u16string& key) const;

    bool codeRegistered_ = false;
    std::u16string driverName_;
    std::u16string printerName_;
    std::u16string directoryName_;
};
