#pragma once

#include <windef.h>

// What a call of the printer interface is about; later layers decide by it.
enum CallFlag : DWORD {
    documentEventCall = 0x001,
    // Plug-ins of the driver package take part.
    pluginCall = 0x002,
    // The spooler may be asked about the printer.
    spoolerQueryCall = 0x004,
    anyCall = 0x008,
    propertySheetCall = 0x020,
    userDefaultCall = 0x040,
    // Dialogs come up above all other windows: the host process has none of its own.
    topmostDialogCall = 0x080,
    migrationCall = 0x100,
    printSchemaCall = 0x200,
    conversionCall = 0x400,
    // The settings become those of everybody: the present user's policies don't count.
    everybodyCall = 0x800,
};

// Made by the entry point of a call and lent to everything below it, plug-ins included.
class DriverContext {
public:
    explicit DriverContext(DWORD callFlags) : callFlags_(callFlags) {}
    virtual ~DriverContext() = default;

    DWORD callFlags() const { return callFlags_; }
    bool has(CallFlag flag) const { return (callFlags_ & flag) != 0; }

private:
    DWORD callFlags_;
};
