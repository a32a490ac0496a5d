#include "services/log/call_dump.h"

#include <compstui.h>
#include <winddiui.h>

#include "foundation/system/environment.h"
#include "foundation/text/strings.h"
#include "services/log/devmode_dump.h"
#include "services/log/log_text.h"
#include "services/log/print_schema_dump.h"
#include "services/log/printer_dump.h"
#include "services/record/drv_devmode.h"

namespace {

template <class T>
T* pointerOf(LogArgument argument) {
    return reinterpret_cast<T*>(argument.value);
}

std::u16string dumpDevmode(const DEVMODEW* devmode) {
    return dumpPublicDevmode(devmode) + dumpPrivateDevmode(devmode);
}

// A buffer that was too short for its DEVMODE holds none.
std::u16string dumpDevmodeOutput(LogArgument buffer) {
    return buffer.size < drvDevmodeSize ? std::u16string()
                                        : dumpDevmode(pointerOf<const DEVMODEW>(buffer));
}

std::u16string dumpSystem(HANDLE printer) {
    return u"[System]\n" +
           logLine(u"-loginusername=", quotedText(maskedText(getEffectiveUserName()))) +
           dumpPrinterInfo2(printer);
}

std::u16string dumpSheetInfo(const PROPSHEETUI_INFO& info) {
    return logBlock(u"PPROPSHEETUI_INFO",
                    numberLine(u"-cbSize=", info.cbSize) + numberLine(u"-Version=", info.Version) +
                        numberLine(u"-Flags=", info.Flags) + numberLine(u"-Reason=", info.Reason) +
                        logLine(u"-hComPropSheet=0x", pointerText(info.hComPropSheet)) +
                        logLine(u"-pfnComPropSheet=0x",
                                pointerText(reinterpret_cast<ULONG_PTR>(info.pfnComPropSheet))) +
                        logLine(u"-lParamInit=0x", hexText(info.lParamInit)) +
                        logLine(u"-UserData=0x", hexText(info.UserData)) +
                        logLine(u"-Result=", hexText(info.Result)));
}

std::u16string dumpHeader(const DEVICEPROPERTYHEADER& header, bool) {
    return logBlock(
        u"DEVICEPROPERTYHEADER",
        numberLine(u"-cbSize=", header.cbSize) + numberLine(u"-Flags=", header.Flags) +
            logLine(u"-hPrinter=0x", pointerText(header.hPrinter)) +
            logLine(u"-pszPrinterName=", quotedText(maskedText(header.pszPrinterName))));
}

// The mode tells which of the buffers count.
std::u16string dumpHeader(const DOCUMENTPROPERTYHEADER& header, bool isWayOut) {
    const bool hasInput = header.fMode & DM_IN_BUFFER;
    const bool hasOutput = isWayOut && header.fMode & DM_OUT_BUFFER;
    return logBlock(
        u"DOCUMENTPROPERTYHEADER",
        numberLine(u"-cbSize=", header.cbSize) +
            logLine(u"-hPrinter=0x", pointerText(header.hPrinter)) +
            logLine(u"-pszPrinterName=", quotedText(maskedText(header.pszPrinterName))) +
            logLine(u"-pdmIn=0x", pointerText(header.pdmIn)) +
            dumpDevmode(hasInput ? header.pdmIn : nullptr) +
            logLine(u"-pdmOut=0x", pointerText(header.pdmOut)) +
            dumpDevmode(hasOutput ? header.pdmOut : nullptr) +
            numberLine(u"-cbOut=", header.cbOut) + numberLine(u"-fMode=", header.fMode));
}

// Sheets of documents are marked as those that show something and those that don't.
template <class Header>
std::u16string dumpSheetCall(LogArguments arguments, bool isWayOut, bool isMarked) {
    const auto* const info = pointerOf<const PROPSHEETUI_INFO>(arguments[0]);
    const ULONG_PTR parameter = arguments[1].value;
    std::u16string text = u"-pPSUIINFO=0x" + pointerText(info);
    if (isMarked)
        text += info ? u"(Prompt)" : u"(NoPrompt)";
    text += u"\n" + (info ? dumpSheetInfo(*info) : logLine(u"-lParam=0x", hexText(parameter)));
    const auto* const header = reinterpret_cast<const Header*>(info ? info->lParamInit : parameter);
    if (header)
        text += dumpHeader(*header, isWayOut);
    return text + dumpSystem(header ? header->hPrinter : nullptr);
}

std::u16string widened(const char* text) {
    std::u16string wide;
    for (; text && *text; ++text)
        wide += static_cast<BYTE>(*text);
    return wide;
}

std::u16string maskedNarrowText(const char* text) {
    return text ? maskedText(widened(text)) : maskedText(static_cast<const WCHAR*>(nullptr));
}

std::u16string dumpNamespaces(const BSTR* names) {
    return names ? u"[ppNamespaces_START]\n" + logLine(names[0] ? names[0] : u"", u"") +
                       u"[ppNamespaces_END]\n"
                 : std::u16string();
}

std::u16string dumpField(const LogField& field, LogArguments arguments, bool isWayOut) {
    if (field.argument >= arguments.size())
        return {};
    const LogArgument argument = arguments[field.argument];
    const bool hasOutput = isWayOut && argument.value;
    const auto output = [&]<class T>(T none) { return hasOutput ? *pointerOf<T>(argument) : none; };
    switch (field.form) {
        case LogForm::None:
            return {};
        case LogForm::Decimal:
            return numberLine(field.label, static_cast<DWORD>(argument.value));
        case LogForm::Signed:
            return logLine(field.label, toWideNumber(static_cast<LONG>(argument.value)));
        case LogForm::Hex:
            return logLine(field.label, hexText(argument.value));
        case LogForm::Pointer:
            return logLine(field.label, pointerText(argument.value));
        case LogForm::QuotedMask:
            return logLine(field.label, quotedText(maskedText(pointerOf<const WCHAR>(argument))));
        case LogForm::NarrowMask:
            return logLine(field.label, maskedNarrowText(pointerOf<const char>(argument)));
        case LogForm::NarrowText:
            return logLine(field.label, widened(pointerOf<const char>(argument)));
        case LogForm::SignedOutput:
            return logLine(field.label, hasOutput ? toWideNumber(*pointerOf<LONG>(argument)) : u"");
        case LogForm::HexOutput:
            return logLine(field.label, hasOutput ? hexText(*pointerOf<DWORD>(argument)) : u"");
        case LogForm::Devmode:
            return dumpDevmode(pointerOf<const DEVMODEW>(argument));
        case LogForm::PublicDevmode:
            return dumpPublicDevmode(pointerOf<const DEVMODEW>(argument));
        case LogForm::DevmodeOutput:
            return isWayOut ? dumpDevmodeOutput(argument) : std::u16string();
        case LogForm::DevmodePointerOutput:
            return dumpDevmode(output(static_cast<const DEVMODEW*>(nullptr)));
        case LogForm::PrivateDevmodeArea:
            // Its size is the argument before.
            return dumpPrivateDevmodeArea(pointerOf<const BYTE>(argument),
                                          static_cast<DWORD>(arguments[field.argument - 1].value));
        case LogForm::Document:
            return dumpPrintSchemaDocument(pointerOf<IXMLDOMDocument2>(argument));
        case LogForm::DocumentOutput:
            return dumpPrintSchemaDocument(output(static_cast<IXMLDOMDocument2*>(nullptr)));
        case LogForm::NamespacesOutput:
            return dumpNamespaces(output(static_cast<const BSTR*>(nullptr)));
        case LogForm::System:
            return dumpSystem(pointerOf<void>(argument));
        case LogForm::DeviceSheet:
            return dumpSheetCall<DEVICEPROPERTYHEADER>(arguments, isWayOut, false);
        case LogForm::DocumentSheet:
            return dumpSheetCall<DOCUMENTPROPERTYHEADER>(arguments, isWayOut, true);
    }
    return {};
}

}  // namespace

std::u16string dumpArguments(const LoggedCall& call, LogArguments arguments, bool isWayOut) {
    std::u16string text = u"[Argument]\n";
    for (const LogField& field : call.fields)
        text += dumpField(field, arguments, isWayOut);
    return text;
}

std::u16string dumpResult(const LoggedCall& call, LogArgument result) {
    return call.result == LogForm::None
               ? std::u16string()
               : u"[Return]\n" +
                     dumpField({u"-ReturnValue=", call.result, 0}, LogArguments(&result, 1), true);
}
