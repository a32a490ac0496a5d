// The print spooler.
#pragma once

#include <windef.h>
#include <wingdi.h>

struct PRINTER_DEFAULTSW {
    LPWSTR pDatatype;
    LPDEVMODEW pDevMode;
    DWORD DesiredAccess;
};

struct PRINTER_INFO_2W {
    LPWSTR pServerName;
    LPWSTR pPrinterName;
    LPWSTR pShareName;
    LPWSTR pPortName;
    LPWSTR pDriverName;
    LPWSTR pComment;
    LPWSTR pLocation;
    LPDEVMODEW pDevMode;
    LPWSTR pSepFile;
    LPWSTR pPrintProcessor;
    LPWSTR pDatatype;
    LPWSTR pParameters;
    PVOID pSecurityDescriptor;
    DWORD Attributes;
    DWORD Priority;
    DWORD DefaultPriority;
    DWORD StartTime;
    DWORD UntilTime;
    DWORD Status;
    DWORD cJobs;
    DWORD AveragePPM;
};
struct PRINTER_INFO_4W {
    LPWSTR pPrinterName;
    LPWSTR pServerName;
    DWORD Attributes;
};
struct PRINTER_INFO_5W {
    LPWSTR pPrinterName;
    LPWSTR pPortName;
    DWORD Attributes;
    DWORD DeviceNotSelectedTimeout;
    DWORD TransmissionRetryTimeout;
};
struct PRINTER_INFO_7W {
    LPWSTR pszObjectGUID;
    DWORD dwAction;
};
// The printer's default DEVMODE, for every user.
struct PRINTER_INFO_8W {
    LPDEVMODEW pDevMode;
};
// The same for one user, who needs no right to the printer for it. It goes before the one for all.
struct PRINTER_INFO_9W {
    LPDEVMODEW pDevMode;
};

struct DRIVER_INFO_1W {
    LPWSTR pName;
};
struct DRIVER_INFO_2W {
    DWORD cVersion;
    LPWSTR pName;
    LPWSTR pEnvironment;
    LPWSTR pDriverPath;
    LPWSTR pDataFile;
    LPWSTR pConfigFile;
};
struct DRIVER_INFO_3W {
    DWORD cVersion;
    LPWSTR pName;
    LPWSTR pEnvironment;
    LPWSTR pDriverPath;
    LPWSTR pDataFile;
    LPWSTR pConfigFile;
    LPWSTR pHelpFile;
    LPWSTR pDependentFiles;  // each text ends with a zero, the list with another
    LPWSTR pMonitorName;
    LPWSTR pDefaultDataType;
};

struct JOB_INFO_1W {
    DWORD JobId;
    LPWSTR pPrinterName;
    LPWSTR pMachineName;
    LPWSTR pUserName;
    LPWSTR pDocument;
    LPWSTR pDatatype;
    LPWSTR pStatus;
    DWORD Status;
    DWORD Priority;
    DWORD Position;
    DWORD TotalPages;
    DWORD PagesPrinted;
    SYSTEMTIME Submitted;
};

using PRINTER_DEFAULTS = PRINTER_DEFAULTSW;
using PRINTER_INFO_2 = PRINTER_INFO_2W;
using PRINTER_INFO_4 = PRINTER_INFO_4W;
using PRINTER_INFO_7 = PRINTER_INFO_7W;
using PRINTER_INFO_8 = PRINTER_INFO_8W;
using DRIVER_INFO_1 = DRIVER_INFO_1W;
using DRIVER_INFO_2 = DRIVER_INFO_2W;
using DRIVER_INFO_3 = DRIVER_INFO_3W;
using JOB_INFO_1 = JOB_INFO_1W;

// Job-level features that the spooler carries out itself or leaves to the driver. Each level
// extends the one before.
struct ATTRIBUTE_INFO_1 {
    DWORD dwJobNumberOfPagesPerSide;
    DWORD dwDrvNumberOfPagesPerSide;
    DWORD dwNupBorderFlags;
    DWORD dwJobPageOrderFlags;
    DWORD dwDrvPageOrderFlags;
    DWORD dwJobNumberOfCopies;
    DWORD dwDrvNumberOfCopies;
};
struct ATTRIBUTE_INFO_3 {
    DWORD dwJobNumberOfPagesPerSide;
    DWORD dwDrvNumberOfPagesPerSide;
    DWORD dwNupBorderFlags;
    DWORD dwJobPageOrderFlags;
    DWORD dwDrvPageOrderFlags;
    DWORD dwJobNumberOfCopies;
    DWORD dwDrvNumberOfCopies;
    DWORD dwColorOptimization;
    SHORT dmPrintQuality;
    SHORT dmYResolution;
};
struct ATTRIBUTE_INFO_4 {
    DWORD dwJobNumberOfPagesPerSide;
    DWORD dwDrvNumberOfPagesPerSide;
    DWORD dwNupBorderFlags;
    DWORD dwJobPageOrderFlags;
    DWORD dwDrvPageOrderFlags;
    DWORD dwJobNumberOfCopies;
    DWORD dwDrvNumberOfCopies;
    DWORD dwColorOptimization;
    SHORT dmPrintQuality;
    SHORT dmYResolution;
    DWORD dwDuplexFlags;
    DWORD dwNupDirection;
    DWORD dwBookletFlags;
    DWORD dwScalingPercentX;
    DWORD dwScalingPercentY;
};

enum PRINT_EXECUTION_CONTEXT {
    PRINT_EXECUTION_CONTEXT_APPLICATION = 0,
    PRINT_EXECUTION_CONTEXT_SPOOLER_SERVICE = 1,
    PRINT_EXECUTION_CONTEXT_SPOOLER_ISOLATION_HOST = 2,
    PRINT_EXECUTION_CONTEXT_FILTER_PIPELINE = 3,
    PRINT_EXECUTION_CONTEXT_WOW64 = 4,
};
struct PRINT_EXECUTION_DATA {
    PRINT_EXECUTION_CONTEXT context;
    DWORD clientAppPID;
};

// Rights of an opened printer or server.
inline constexpr DWORD SERVER_ACCESS_ADMINISTER = 0x1;
inline constexpr DWORD PRINTER_ACCESS_ADMINISTER = 0x4;
inline constexpr DWORD PRINTER_ACCESS_USE = 0x8;
inline constexpr DWORD PRINTER_ALL_ACCESS = 0xF000C;

inline constexpr DWORD PRINTER_ATTRIBUTE_DIRECT = 0x2;
inline constexpr DWORD PRINTER_ATTRIBUTE_NETWORK = 0x10;
inline constexpr DWORD PRINTER_ATTRIBUTE_LOCAL = 0x40;
inline constexpr DWORD PRINTER_ATTRIBUTE_RAW_ONLY = 0x1000;
inline constexpr DWORD PRINTER_ATTRIBUTE_PUBLISHED = 0x2000;

inline constexpr DWORD PRINTER_ENUM_LOCAL = 0x2;
inline constexpr DWORD PRINTER_ENUM_CONNECTIONS = 0x4;

// AddPrinterDriverExW
inline constexpr DWORD APD_COPY_ALL_FILES = 0x4;
inline constexpr DWORD APD_COPY_FROM_DIRECTORY = 0x10;
// DeletePrinterDriverExW
inline constexpr DWORD DPD_DELETE_UNUSED_FILES = 0x1;

// PRINTER_INFO_7: what happens to the printer's directory entry.
inline constexpr DWORD DSPRINT_PUBLISH = 0x1;
inline constexpr DWORD DSPRINT_UPDATE = 0x2;
inline constexpr DWORD DSPRINT_UNPUBLISH = 0x4;
inline constexpr DWORD DSPRINT_REPUBLISH = 0x8;

PLATFORM_API BOOL WINAPI OpenPrinterW(LPCWSTR printerName, HANDLE* printer,
                                      const PRINTER_DEFAULTSW* defaults);
PLATFORM_API BOOL WINAPI ClosePrinter(HANDLE printer);
PLATFORM_API HANDLE WINAPI AddPrinterW(LPCWSTR server, DWORD level, const BYTE* info);
PLATFORM_API BOOL WINAPI DeletePrinter(HANDLE printer);
PLATFORM_API BOOL WINAPI AddPrinterConnectionW(LPCWSTR printerName);
PLATFORM_API BOOL WINAPI GetPrinterW(HANDLE printer, DWORD level, BYTE* info, DWORD size,
                                     DWORD* needed);
// Of level 5, the port is taken; levels 7 and 8 publish the printer and set its default DEVMODE.
PLATFORM_API BOOL WINAPI SetPrinterW(HANDLE printer, DWORD level, const BYTE* info, DWORD command);
PLATFORM_API BOOL WINAPI EnumPrintersW(DWORD flags, LPCWSTR server, DWORD level, BYTE* info,
                                       DWORD size, DWORD* needed, DWORD* returned);

// Copies the files that `info` names by their full paths to the driver directory, over older ones.
PLATFORM_API BOOL WINAPI AddPrinterDriverExW(LPCWSTR server, DWORD level, const BYTE* info,
                                             DWORD flags);
PLATFORM_API BOOL WINAPI DeletePrinterDriverExW(LPCWSTR server, LPCWSTR environment, LPCWSTR driver,
                                                DWORD flags, DWORD version);
PLATFORM_API BOOL WINAPI GetPrinterDriverW(HANDLE printer, LPCWSTR environment, DWORD level,
                                           BYTE* info, DWORD size, DWORD* needed);
PLATFORM_API BOOL WINAPI EnumPrinterDriversW(LPCWSTR server, LPCWSTR environment, DWORD level,
                                             BYTE* info, DWORD size, DWORD* needed,
                                             DWORD* returned);
PLATFORM_API BOOL WINAPI GetPrinterDriverDirectoryW(LPCWSTR server, LPCWSTR environment,
                                                    DWORD level, BYTE* directory, DWORD size,
                                                    DWORD* needed);

// The data calls answer an error code and leave the thread's last error alone.
PLATFORM_API DWORD WINAPI GetPrinterDataW(HANDLE printer, LPCWSTR valueName, DWORD* type,
                                          BYTE* data, DWORD size, DWORD* needed);
PLATFORM_API DWORD WINAPI GetPrinterDataExW(HANDLE printer, LPCWSTR keyName, LPCWSTR valueName,
                                            DWORD* type, BYTE* data, DWORD size, DWORD* needed);
PLATFORM_API DWORD WINAPI SetPrinterDataW(HANDLE printer, LPCWSTR valueName, DWORD type,
                                          const BYTE* data, DWORD size);
PLATFORM_API DWORD WINAPI SetPrinterDataExW(HANDLE printer, LPCWSTR keyName, LPCWSTR valueName,
                                            DWORD type, const BYTE* data, DWORD size);
PLATFORM_API DWORD WINAPI DeletePrinterDataExW(HANDLE printer, LPCWSTR keyName, LPCWSTR valueName);

// Talks to the monitor behind a channel, which OpenPrinterW opens as ",XcvPort <port>" or
// ",XcvMonitor <monitor>"; <tcpxcv.h> has the records of standard TCP/IP ports. The call answers
// whether the monitor was reached, `status` what it made of the request.
PLATFORM_API BOOL WINAPI XcvDataW(HANDLE channel, LPCWSTR dataName, const BYTE* input,
                                  DWORD inputSize, BYTE* output, DWORD outputSize, DWORD* needed,
                                  DWORD* status);

// For whom the process prints. Looked up by name in "winspool.drv".
PLATFORM_API BOOL WINAPI GetPrintExecutionData(PRINT_EXECUTION_DATA* data);
