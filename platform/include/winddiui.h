// The contract between the spooler, applications and the user-interface half of a printer driver.
#pragma once

#include <compstui.h>
#include <windef.h>
#include <wingdi.h>
#include <winspool.h>

struct DOCUMENTPROPERTYHEADER {
    WORD cbSize;
    WORD Reserved;
    HANDLE hPrinter;
    LPWSTR pszPrinterName;
    PDEVMODEW pdmIn;
    PDEVMODEW pdmOut;
    DWORD cbOut;
    DWORD fMode;
};
// fMode: the settings become the user's defaults for the printer.
inline constexpr DWORD DM_USER_DEFAULT = 0x40;

struct DEVICEPROPERTYHEADER {
    WORD cbSize;
    WORD Flags;
    HANDLE hPrinter;
    LPWSTR pszPrinterName;
};

inline constexpr DWORD CDM_CONVERT = 1;
inline constexpr DWORD CDM_CONVERT351 = 2;
inline constexpr DWORD CDM_DRIVER_DEFAULT = 4;

inline constexpr INT PRINTER_EVENT_ADD_CONNECTION = 1;
inline constexpr INT PRINTER_EVENT_DELETE_CONNECTION = 2;
inline constexpr INT PRINTER_EVENT_INITIALIZE = 3;
inline constexpr INT PRINTER_EVENT_DELETE = 4;
inline constexpr INT PRINTER_EVENT_CACHE_REFRESH = 5;
inline constexpr INT PRINTER_EVENT_CACHE_DELETE = 6;
inline constexpr INT PRINTER_EVENT_ATTRIBUTES_CHANGED = 7;
inline constexpr DWORD PRINTER_EVENT_FLAG_NO_UI = 1;

inline constexpr DWORD DRIVER_EVENT_INITIALIZE = 1;
inline constexpr DWORD DRIVER_EVENT_DELETE = 2;

struct DRIVER_UPGRADE_INFO_1W {
    LPWSTR pPrinterName;
    LPWSTR pOldDriverDirectory;
};
struct DRIVER_UPGRADE_INFO_2W {
    LPWSTR pPrinterName;
    LPWSTR pOldDriverDirectory;
    DWORD cVersion;
    LPWSTR pName;
    LPWSTR pEnvironment;
    LPWSTR pDriverPath;
    LPWSTR pDataFile;
    LPWSTR pConfigFile;
    LPWSTR pHelpFile;
    LPWSTR pDependentFiles;
    LPWSTR pMonitorName;
    LPWSTR pDefaultDataType;
    LPWSTR pszzPreviousNames;
    FILETIME ftDriverDate;
    DWORDLONG dwlDriverVersion;
    LPWSTR pszMfgName;
    LPWSTR pszOEMUrl;
    LPWSTR pszHardwareID;
    LPWSTR pszProvider;
};
using DRIVER_UPGRADE_INFO_1 = DRIVER_UPGRADE_INFO_1W;
using DRIVER_UPGRADE_INFO_2 = DRIVER_UPGRADE_INFO_2W;

inline constexpr INT DOCUMENTEVENT_CREATEDCPRE = 1;
inline constexpr INT DOCUMENTEVENT_CREATEDCPOST = 2;
inline constexpr INT DOCUMENTEVENT_RESETDCPRE = 3;
inline constexpr INT DOCUMENTEVENT_RESETDCPOST = 4;
inline constexpr INT DOCUMENTEVENT_STARTDOCPRE = 5;
inline constexpr INT DOCUMENTEVENT_STARTPAGE = 6;
inline constexpr INT DOCUMENTEVENT_ENDPAGE = 7;
inline constexpr INT DOCUMENTEVENT_ENDDOCPRE = 8;
inline constexpr INT DOCUMENTEVENT_ABORTDOC = 9;
inline constexpr INT DOCUMENTEVENT_DELETEDC = 10;
inline constexpr INT DOCUMENTEVENT_ESCAPE = 11;
inline constexpr INT DOCUMENTEVENT_ENDDOCPOST = 12;
inline constexpr INT DOCUMENTEVENT_STARTDOCPOST = 13;
inline constexpr INT DOCUMENTEVENT_QUERYFILTER = 14;
// Older names of the events before a document's start and end.
inline constexpr INT DOCUMENTEVENT_STARTDOC = DOCUMENTEVENT_STARTDOCPRE;
inline constexpr INT DOCUMENTEVENT_ENDDOC = DOCUMENTEVENT_ENDDOCPRE;

inline constexpr INT DOCUMENTEVENT_SUCCESS = 1;
inline constexpr INT DOCUMENTEVENT_UNSUPPORTED = 0;
inline constexpr INT DOCUMENTEVENT_FAILURE = -1;

struct DOCEVENT_FILTER {
    UINT cbSize;
    UINT cElementsAllocated;
    UINT cElementsNeeded;
    UINT cElementsReturned;
    DWORD aDocEventCall[1];  // cElementsAllocated of them
};
struct DOCEVENT_CREATEDCPRE {
    PWSTR pszDriver;
    PWSTR pszDevice;
    PDEVMODEW pdm;
    BOOL bIC;
};

// What the driver's module exports.
MODULE_EXPORT BOOL WINAPI DrvPrinterEvent(LPWSTR printerName, INT event, DWORD flags,
                                          LPARAM parameter);
MODULE_EXPORT BOOL WINAPI DrvUpgradePrinter(DWORD level, LPBYTE upgradeInfo);
MODULE_EXPORT BOOL WINAPI DrvDriverEvent(DWORD event, DWORD level, LPBYTE driverInfo,
                                         LPARAM parameter);
MODULE_EXPORT BOOL WINAPI DrvConvertDevMode(LPWSTR printerName, PDEVMODEW input, PDEVMODEW output,
                                            LONG* size, DWORD mode);
MODULE_EXPORT DWORD WINAPI DrvDeviceCapabilities(HANDLE printer, LPWSTR deviceName, WORD capability,
                                                 PVOID output, PDEVMODEW devmode);
MODULE_EXPORT LONG WINAPI DrvDocumentPropertySheets(PROPSHEETUI_INFO* info, LPARAM parameter);
MODULE_EXPORT LONG WINAPI DrvDevicePropertySheets(PROPSHEETUI_INFO* info, LPARAM parameter);
MODULE_EXPORT INT WINAPI DrvDocumentEvent(HANDLE printer, HDC deviceContext, INT event,
                                          ULONG inputSize, PVOID input, ULONG outputSize,
                                          PVOID output);
MODULE_EXPORT BOOL WINAPI DrvQueryJobAttributes(HANDLE printer, PDEVMODEW devmode, DWORD level,
                                                LPBYTE attributeInfo);
