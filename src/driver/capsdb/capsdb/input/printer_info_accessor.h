#pragma once

#include <string>

#include "input/data_access.h"

// What the host tells about the printer, with a fixed answer for everything that it doesn't offer.
class PrinterInfoAccessor {
public:
    // A copy of the table; null stands for a host that offers nothing.
    explicit PrinterInfoAccessor(const CDB_PrinterInfoAccess_S* access = nullptr,
                                 std::u16string loginName = {});

    std::u16string printerText1() const;  // the driver's name
    std::u16string printerText2() const;  // the printer's name
    std::u16string printerText3() const;  // the SNMP community of its port
    // The user for whom the host works.
    const std::u16string& loginName() const { return loginName_; }

    // "emf" or "raw".
    std::u16string spoolDataFormat() const;
    bool isQueued() const;
    // 0, 1 or 2.
    DWORD accessMode() const;

    // Texts of the host's components. They stay the host's: copy what is kept.
    const WCHAR* askComponent(const WCHAR* first, const WCHAR* second,
                              const std::u16string& component) const;
    const WCHAR* componentText(const std::u16string& component) const;
    void callComponent(const std::u16string& key) const;

    // Both lend the host a query for the item values of a database.
    void* registerValueQuery(const std::u16string& component, CapsDatabase* database) const;
    void connectExtension(const std::u16string& name, CapsDatabase* database,
                          CDB_ExtensionConnection_S* result) const;

private:
    std::u16string text(WCHAR* (*function)(void*)) const;

    CDB_PrinterInfoAccess_S access_{};
    std::u16string loginName_;
};
