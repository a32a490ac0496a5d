#pragma once

#include <memory>
#include <optional>
#include <string>

#include "devmode/capabilities/dummy_caps_db.h"
#include "devmode/databases/paper_db.h"
#include "devmode/wording/lang_db.h"
#include "input/data_access.h"
#include "services/driver_context.h"
#include "services/printer_environment.h"

// What lumbexui lends to one opened capabilities database: the values that it keeps in the
// printer's data, what it may know of the printer, and wordings and papers for its own loading.
class CapsDBHost {
public:
    CapsDBHost(const PrinterEnvironment& environment, const DriverContext* context)
        : environment_(environment), context_(context) {}
    CapsDBHost(const CapsDBHost&) = delete;
    CapsDBHost& operator=(const CapsDBHost&) = delete;

    // Both tables point to this object.
    CDB_DataAccess_S dataAccess();
    CDB_PrinterInfoAccess_S printerInfoAccess();
    // Only extensions need the wordings once the database is open.
    void dropWordings() { langDB_.reset(); }

private:
    struct Callbacks;
    struct Port {
        std::u16string name;
        DWORD attributes;
    };

    // The first model that is asked for decides; null when nothing can be made.
    LangDBIF* wordingsOf(const WCHAR* modelName);
    PaperDB* papersOf(const WCHAR* modelName, const CDB_ValueQuery_S* query);
    DummyCapsDB* capabilitiesOf(const WCHAR* modelName);
    const Port* port();
    bool portLacks(DWORD attribute);

    PrinterEnvironment environment_;
    const DriverContext* context_;
    std::optional<Port> port_;
    std::unique_ptr<DummyCapsDB> capabilities_;
    std::unique_ptr<LangDB> langDB_;
    std::unique_ptr<PaperDB> paperDB_;
};
