#pragma once

#include "foundation/system/basic_types.h"
#include "input/data_access.h"

// The host's named values. Every operation answers false when the host doesn't offer it.
class DataAccessAdapter {
public:
    // A copy of the table; null stands for a host that offers nothing.
    explicit DataAccessAdapter(const CDB_DataAccess_S* access = nullptr);

    bool canWrite() const { return access_.setValue != nullptr; }

    bool getBlob(const char* name, Bytes& bytes) const;
    // Answers the size that the value needs, 0 when it can't be read.
    DWORD getBuffer(const char* name, void* buffer, DWORD size) const;
    bool getDword(const char* name, DWORD* value) const;
    // Which of the driver's types the printer has; 0 without one.
    DWORD driverType() const;
    bool getString(const std::u16string& name, std::u16string* text) const;

    bool setBlob(const char* name, const void* data, DWORD size) const;
    bool setDword(const char* name, DWORD value) const;
    bool setString(const std::u16string& name, const std::u16string& text) const;

private:
    bool read(const std::u16string& name, void* buffer, DWORD size, DWORD& needed) const;

    CDB_DataAccess_S access_{};
};
