#include "services/log/printer_dump.h"

#include <winspool.h>

#include "foundation/printer/win_spool.h"
#include "services/log/log_text.h"

std::u16string dumpPrinterInfo2(HANDLE handle) {
    PrinterHandle printer(handle, 0, 0);
    Bytes block;
    if (!handle || !WinSpool::create(&printer, nullptr)->getPrinter(2, block))
        return {};
    const auto& info = *reinterpret_cast<const PRINTER_INFO_2W*>(block.data());
    std::u16string lines;
    const auto addMasked = [&](std::u16string_view label, const WCHAR* text) {
        lines += logLine(label, quotedText(maskedText(text)));
    };
    const auto addNumber = [&](std::u16string_view label, DWORD value) {
        lines += numberLine(label, value);
    };
    addMasked(u"-pServerName=", info.pServerName);
    addMasked(u"-pPrinterName=", info.pPrinterName);
    addMasked(u"-pShareName=", info.pShareName);
    addMasked(u"-pPortName=", info.pPortName);
    lines += logLine(u"-pDriverName=", quotedText(info.pDriverName));
    addMasked(u"-pComment=", info.pComment);
    addMasked(u"-pLocation=", info.pLocation);
    lines += logLine(u"-pDevMode=0x", pointerText(info.pDevMode));
    addMasked(u"-pSepFile=", info.pSepFile);
    lines += logLine(u"-pPrintProcessor=", quotedText(info.pPrintProcessor));
    lines += logLine(u"-pParameters=", quotedText(info.pParameters));
    addNumber(u"-Attributes=", info.Attributes);
    addNumber(u"-Priority=", info.Priority);
    addNumber(u"-DefaultPriority=", info.DefaultPriority);
    addNumber(u"-StartTime=", info.StartTime);
    addNumber(u"-UntilTime=", info.UntilTime);
    addNumber(u"-Status=", info.Status);
    addNumber(u"-cJobs=", info.cJobs);
    addNumber(u"-AveragePPM=", info.AveragePPM);
    return logBlock(u"PRINTER_INFO2", lines);
}
