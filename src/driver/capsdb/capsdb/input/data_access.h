// What the database asks of its host: tables of plain functions that the host fills and the
// database copies. Texts end with a zero character; a null function is not offered.
#pragma once

#include <windef.h>

// The database object behind a handle; opaque to hosts.
class CapsDatabase;

// Named values that the host keeps for the printer.
struct CDB_DataAccess_S {
    void* context;
    // Answers 1 when the value was stored; null when the host's data can't be written.
    DWORD (*setValue)(void* context, const WCHAR* name, const void* data, DWORD size);
    // Answers 1 when the value was read. `needed` receives its size in bytes in any case; a null
    // buffer with size 0 only asks for that.
    DWORD (*getValue)(void* context, const WCHAR* name, void* buffer, DWORD size, DWORD* needed);
};

// Under this name the database keeps the media types that the device's owner named. A model that
// was opened before they changed doesn't know them.
inline constexpr WCHAR customMediaTypesValue[] = u"CDB_CUSTOM_MEDIA_TYPE";

// Lets the host's components ask for item values.
struct CDB_ValueQuery_S {
    CapsDatabase* handle;
    // Null for an unknown item; the text goes back through `release`.
    WCHAR* (*query)(CapsDatabase* handle, const WCHAR* itemName);
    void (*release)(void* text);
};

// Filled by connectExtension; the database hands it on without reading it.
struct CDB_ExtensionConnection_S {
    void* reserved;
    void* wordingDatabase;
    void* paperDatabase;
};

// The printer and the host's components. Texts of the first group are the caller's and go back
// through freeText; texts of components stay the host's.
struct CDB_PrinterInfoAccess_S {
    void* context;
    WCHAR* (*printerText1)(void* context);  // the driver's name
    WCHAR* (*printerText2)(void* context);  // the printer's name
    WCHAR* (*printerText3)(void* context);  // the SNMP community of its port
    void* reserved;
    void* (*registerValueQuery)(void* context, const WCHAR* component,
                                const CDB_ValueQuery_S* query);
    BOOL (*isEmfSpoolAllowed)(void* context);
    BOOL (*isQueued)(void* context);
    WCHAR* (*getPortName)(void* context);
    void (*freeText)(WCHAR* text);
    DWORD (*getAccessMode)(void* context);
    const WCHAR* (*askComponent)(void* context, const WCHAR* first, const WCHAR* second,
                                 const WCHAR* component);
    void (*callComponent)(void* context, const WCHAR* key);
    void (*connectExtension)(void* context, const WCHAR* name, const CDB_ValueQuery_S* query,
                             CDB_ExtensionConnection_S* result);
    const WCHAR* (*componentText)(void* context, const WCHAR* component);
};
