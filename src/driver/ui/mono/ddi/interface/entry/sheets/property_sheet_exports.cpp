/*
 * Answers the common property sheet for document settings and printer properties, and converts
 * DEVMODEs for applications that want no pages. At INIT a PropertySheets session is opened and its
 * pointer kept in the sheet's UserData; at DESTROY the pointer is taken back, the session
 * finishes, and its result goes to the sheet. Document calls without a sheet use a session in the
 * thread's cache, which is replaced when it can't go on with the caller's printer handle.
 */
#include <winddiui.h>
#include <winuser.h>

#include <utility>

#include "entry/export_frame.h"
#include "entry/sheets/property_sheets.h"

namespace {

constexpr LONG done = 1;
constexpr LONG failure = -1;

template <class Header>
Header* findHeader(const PROPSHEETUI_INFO* info, LPARAM parameter) {
    // A common property sheet hands the header over in lParamInit. Without a sheet, `parameter`
    // itself is the header's address.
    return reinterpret_cast<Header*>(info ? info->lParamInit : parameter);
}

std::unique_ptr<PropertySheets> makeSheets(HANDLE printer, const WCHAR* printerName,
                                           DWORD callFlags, PropertySheets::Kind kind) {
    const bool fullAccess = kind == PropertySheets::Kind::Device;
    return std::make_unique<PropertySheets>(
        std::make_unique<DriverCall>(usePrinterOfHeader(printer, printerName, fullAccess),
                                     callFlags | anyCall | spoolerQueryCall),
        kind);
}

// A sheet keeps its session at UserData. The lowest bit tells it from what the host put there: that
// stays when a sheet can't begin, and the host may end the sheet all the same.
constexpr ULONG_PTR sessionMark = 1;

void keepSheets(PROPSHEETUI_INFO& info, std::unique_ptr<PropertySheets> sheets) {
    // From here UserData owns the session, until closeSheets() takes it back. The object's
    // alignment leaves the lowest bit free: a session at 0x1000 is kept as 0x1001.
    info.UserData = reinterpret_cast<ULONG_PTR>(sheets.release()) | sessionMark;
}

LONG closeSheets(PROPSHEETUI_INFO& info) {
    // Without the mark the value is the host's own or 0, and must not be deleted as a session.
    if (!(info.UserData & sessionMark))
        return failure;
    // UserData is cleared before anything else happens, so a second DESTROY finds no mark and
    // can't end the session twice.
    const std::unique_ptr<PropertySheets> sheets(
        reinterpret_cast<PropertySheets*>(std::exchange(info.UserData, 0) & ~sessionMark));
    info.Result = static_cast<ULONG_PTR>(sheets->finish());
    if (info.pfnComPropSheet)
        info.pfnComPropSheet(info.hComPropSheet, CPSFUNC_SET_RESULT, 0,
                             static_cast<LPARAM>(info.Result));
    return done;
}

// What both kinds of sheet answer to each reason of the common property sheet.
template <class Open>
LONG handleReason(PROPSHEETUI_INFO& info, Open open) {
    switch (info.Reason) {
        case PROPSHEETUI_REASON_INIT: {
            std::unique_ptr<PropertySheets> sheets = open();
            if (!sheets)
                return failure;
            keepSheets(info, std::move(sheets));
            return done;
        }
        case PROPSHEETUI_REASON_GET_INFO_HEADER:
        case PROPSHEETUI_REASON_SET_RESULT:
        case PROPSHEETUI_REASON_GET_ICON:
            return done;
        case PROPSHEETUI_REASON_DESTROY:
            return closeSheets(info);
        default:
            return failure;
    }
}

// The thread's session serves the same printer again.
LONG processWithoutUi(const DOCUMENTPROPERTYHEADER& header) {
    ThreadCache* cache = moduleState().threadSlot().value();
    if (cache && cache->sheets && cache->sheets->attachPrinter(header.hPrinter))
        return cache->sheets->processWithoutUi(header);
    auto sheets =
        makeSheets(header.hPrinter, header.pszPrinterName, 0, PropertySheets::Kind::Document);
    // The session is cached whatever its result. It takes the place of one that couldn't attach
    // the handle; without a cache it ends with this call.
    const LONG result = sheets->processWithoutUi(header);
    if (!cache)
        cache = moduleState().threadSlot().valueOrNew();
    if (cache)
        cache->sheets = std::move(sheets);
    return result;
}

}  // namespace

LONG WINAPI DrvDocumentPropertySheets(PROPSHEETUI_INFO* info, LPARAM parameter) {
    ExportFrame frame(ApiKind::DrvDocumentPropertySheets, LogPhase::OutWithArguments, info,
                      parameter);
    prepareHandlerLogger();
    auto* const header = findHeader<DOCUMENTPROPERTYHEADER>(info, parameter);
    if (header)
        frame.logErrors(u"DrvDocumentPropertySheets", header->hPrinter);
    return frame.run(failure, [&]() -> LONG {
        if (!header)
            return failure;
        // Set before fMode is looked at. An fMode of 0 only asks for the size, which is answered
        // without opening a printer.
        header->cbOut = drvDevmodeSize;
        if (header->fMode == 0)
            return drvDevmodeSize;
        if (!info)
            return processWithoutUi(*header);
        // The thread's cached session remembers a default DEVMODE and conversions that a sheet's
        // changes may outdate, so it is dropped at each reason the sheet calls with.
        if (ThreadCache* const cache = moduleState().threadSlot().value())
            cache->sheets.reset();
        return handleReason(*info, [&] {
            DWORD callFlags = propertySheetCall | pluginCall;
            if (header->fMode & DM_USER_DEFAULT)
                callFlags |= userDefaultCall;
            auto sheets = makeSheets(header->hPrinter, header->pszPrinterName, callFlags,
                                     PropertySheets::Kind::Document);
            // On null the session ends here, and handleReason() answers failure with UserData left
            // as the host set it.
            return sheets->open(*info, header->pdmIn, header->pdmOut) ? std::move(sheets) : nullptr;
        });
    });
}

LONG WINAPI DrvDevicePropertySheets(PROPSHEETUI_INFO* info, LPARAM parameter) {
    ExportFrame frame(ApiKind::DrvDevicePropertySheets, LogPhase::OutBare, info, parameter);
    prepareHandlerLogger();
    const auto* const header = findHeader<DEVICEPROPERTYHEADER>(info, parameter);
    if (header)
        frame.logErrors(u"DrvDevicePropertySheets", header->hPrinter);
    return frame.run(failure, [&]() -> LONG {
        if (!header || !info)
            return failure;
        return handleReason(*info, [&] {
            auto sheets = makeSheets(header->hPrinter, header->pszPrinterName,
                                     propertySheetCall | pluginCall, PropertySheets::Kind::Device);
            return sheets->open(*info, nullptr, nullptr) ? std::move(sheets) : nullptr;
        });
    });
}
