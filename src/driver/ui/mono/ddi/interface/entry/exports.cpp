/*
 * The functions through which Windows calls the driver's user interface module. Apart from a size
 * query in DrvConvertDevMode, each call sets up an ExportFrame and does its work in a lambda given
 * to run, which turns an exception into the answer named there. Where a DriverCall is needed, it
 * is made inside that lambda, because its constructor can throw. The answer after an exception
 * differs: DrvDocumentEvent and DrvQueryJobAttributes still report success, the others failure.
 */
#include <errhandlingapi.h>
#include <winddiui.h>
#include <winerror.h>

#include "entry/capabilities/device_capability_proxy.h"
#include "entry/convert_devmode.h"
#include "entry/document/document_event.h"
#include "entry/export_frame.h"
#include "entry/installation/driver_event.h"
#include "entry/job_attributes.h"
#include "entry/printer_event.h"

BOOL WINAPI DrvPrinterEvent(LPWSTR printerName, INT event, DWORD flags, LPARAM parameter) {
    ExportFrame frame(ApiKind::DrvPrinterEvent, LogPhase::OutBare, printerName, event, flags,
                      parameter);
    return frame.run(FALSE, [&] { return BOOL{handlePrinterEvent(printerName, event)}; });
}

// Treats an upgrade like the initialization of the printer named in the upgrade data. Other levels
// than 1 and 2, null data and a null name give FALSE.
BOOL WINAPI DrvUpgradePrinter(DWORD level, LPBYTE upgradeInfo) {
    ExportFrame frame(ApiKind::DrvUpgradePrinter, LogPhase::OutBare, level, upgradeInfo);
    return frame.run(FALSE, [&] {
        if (!upgradeInfo || level < 1 || level > 2)
            return FALSE;
        // Both levels begin alike.
        const LPWSTR printerName =
            reinterpret_cast<const DRIVER_UPGRADE_INFO_1W*>(upgradeInfo)->pPrinterName;
        // This is a whole export with a frame of its own: its records are written between the two
        // of this call, and an exception in its work arrives here as FALSE.
        return printerName ? DrvPrinterEvent(printerName, PRINTER_EVENT_INITIALIZE, 0, 0) : FALSE;
    });
}

BOOL WINAPI DrvDriverEvent(DWORD event, DWORD level, LPBYTE driverInfo, LPARAM parameter) {
    ExportFrame frame(ApiKind::DrvDriverEvent, LogPhase::OutBare, event, level, driverInfo,
                      parameter);
    // The handler's work yields no result, so FALSE means that it was ended by an exception.
    return frame.run(FALSE, [&] {
        handleDriverEvent(event, level, driverInfo);
        return TRUE;
    });
}

BOOL WINAPI DrvConvertDevMode(LPWSTR printerName, PDEVMODEW input, PDEVMODEW output, LONG* size,
                              DWORD mode) {
    // A caller that doesn't know the size asks with a null output. It gets the number of bytes in
    // size, with FALSE and ERROR_INSUFFICIENT_BUFFER as the sign to call again with a buffer. No
    // printer is opened for this and nothing is logged.
    if (!output && mode == CDM_DRIVER_DEFAULT && size) {
        *size = drvDevmodeSize;
        SetLastError(ERROR_INSUFFICIENT_BUFFER);
        return FALSE;
    }
    // The buffer's length is taken on entry, 0 when size is null. The frame keeps it for the
    // record on the way out as well, even if the work changes the value behind size.
    ExportFrame frame(ApiKind::DrvConvertDevMode, LogPhase::OutWithArguments, printerName, input,
                      LogBuffer{output, size ? static_cast<DWORD>(*size) : 0}, size, mode);
    prepareHandlerLogger();
    const auto convert = [&]() -> DWORD {
        constexpr DWORD flags = conversionCall | anyCall | spoolerQueryCall | pluginCall;
        // This is made before the mode is looked at, so a printer that can't be opened gives FALSE
        // for unknown modes too, which otherwise count as success.
        const DriverCall call(PrinterHandle::create(printerName, 0, 0),
                              mode == CDM_DRIVER_DEFAULT ? flags | everybodyCall : flags);
        switch (mode) {
            case CDM_CONVERT:
                return convertDevmode(call, input, output, size);
            case CDM_DRIVER_DEFAULT:
                return getDriverDefault(call, output, size);
            default:
                return ERROR_SUCCESS;
        }
    };
    return frame.run(FALSE, [&] {
        // The handlers answer with a Windows error code, while the caller expects a BOOL and the
        // last error. ERROR_INSUFFICIENT_BUFFER, for example, becomes FALSE with that code set. An
        // exception skips these lines, so no code is set here then.
        const DWORD error = convert();
        if (error != ERROR_SUCCESS)
            SetLastError(error);
        return BOOL{error == ERROR_SUCCESS};
    });
}

DWORD WINAPI DrvDeviceCapabilities(HANDLE printer, LPWSTR deviceName, WORD capability, PVOID output,
                                   PDEVMODEW devmode) {
    // As a DWORD this is 0xFFFFFFFF, which a caller reading the result as a signed number sees as
    // -1.
    constexpr DWORD failure = static_cast<DWORD>(-1);
    ExportFrame frame(ApiKind::DrvDeviceCapabilities, LogPhase::OutWithResult, printer, deviceName,
                      capability, output, devmode);
    frame.logErrors(u"DrvDeviceCapabilities", printer);
    return frame.run(failure, [&] {
        const DriverCall call(usePrinterHandle(printer), anyCall | spoolerQueryCall);
        DWORD result = 0;
        // Success and value are kept apart, so that 0 remains a valid answer and isn't taken for a
        // failure.
        return DeviceCapabilityProxy(call, deviceName, devmode).query(capability, output, result)
                   ? result
                   : failure;
    });
}

// After an exception, printing goes on.
INT WINAPI DrvDocumentEvent(HANDLE printer, HDC deviceContext, INT event, ULONG inputSize,
                            PVOID input, ULONG outputSize, PVOID output) {
    ExportFrame frame(ApiKind::DrvDocumentEvent, LogPhase::OutBare, printer, deviceContext, event,
                      inputSize, input, outputSize, output);
    frame.logErrors(u"DrvDocumentEvent", printer);
    return frame.run(DOCUMENTEVENT_SUCCESS, [&] {
        // This object lives for one event only. What a later event needs is kept in the module's
        // documentJobs, under the device context.
        DocumentEvent document(moduleState().documentJobs());
        switch (document.dispatch(printer, deviceContext, event, inputSize, input, outputSize,
                                  output)) {
            case DocumentEventResult::Handled:
                return DOCUMENTEVENT_SUCCESS;
            case DocumentEventResult::Failed:
                return DOCUMENTEVENT_FAILURE;
            default:
                return DOCUMENTEVENT_UNSUPPORTED;
        }
    });
}

BOOL WINAPI DrvQueryJobAttributes(HANDLE printer, PDEVMODEW devmode, DWORD level,
                                  LPBYTE attributeInfo) {
    ExportFrame frame(ApiKind::DrvQueryJobAttributes, LogPhase::OutBare, printer, devmode, level,
                      attributeInfo);
    frame.logErrors(u"DrvQueryJobAttributes", printer);
    return frame.run(TRUE, [&] {
        // With a null printer this throws, so attributeInfo stays as the caller passed it and the
        // answer is still TRUE.
        const DriverCall call(usePrinterHandle(printer), anyCall | spoolerQueryCall);
        if (devmode && attributeInfo)
            fillJobAttributes(*devmode, level, attributeInfo);
        return TRUE;
    });
}
