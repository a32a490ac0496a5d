/*
 * Calls the driver's exports to learn capabilities and to get or merge settings, with Devmode as
 * the buffer for the settings. A PrinterDriver opens the printer and loads its module once; ask
 * and the longer documentProperties then look up their export at each call and hand it the open
 * printer.
 */
#include "printer_driver.h"


namespace {

// The bytes up to the end of dmFields, 76 in all, include dmSize and dmDriverExtra, which the
// constructor of Devmode reads.
constexpr std::size_t smallestDevmode = offsetof(DEVMODEW, dmFields) + sizeof(DWORD);

}  // namespace

Devmode::Devmode(std::vector<BYTE> bytes) : bytes_(std::move(bytes)) {
    // The length is tested first because the other tests read the header that it proves to be
    // there.
    if (bytes_.size() < smallestDevmode || (**this).dmSize < smallestDevmode ||
        bytes_.size() < std::size_t{(**this).dmSize} + (**this).dmDriverExtra)
        throw std::runtime_error("the file holds no settings of a printer");
    // Programs look at all public fields, also at those that an old DEVMODE lacks.
    if (bytes_.size() < sizeof(DEVMODEW))
        bytes_.resize(sizeof(DEVMODEW));
}

// The module's path comes from the open printer, so printer_ has to be initialised before module_.
PrinterDriver::PrinterDriver(const std::u16string& printerName, DWORD access)
    : name_(printerName), printer_(printerName, access), module_(printer_.driverModule()) {}

std::optional<DWORD> PrinterDriver::capability(WORD index) const {
    return ask(index, nullptr);
}

std::optional<DWORD> PrinterDriver::ask(WORD index, void* output) const {
    constexpr DWORD noAnswer = static_cast<DWORD>(-1);
    auto* const capabilities =
        module_.get<decltype(DrvDeviceCapabilities)>("DrvDeviceCapabilities");
    std::u16string name = name_;
    const DWORD answer = capabilities(printer_.handle(), name.data(), index, output, nullptr);
    // Zero is a valid answer; -1 alone means none.
    return answer == noAnswer ? std::nullopt : std::optional(answer);
}

Devmode PrinterDriver::defaultSettings() const {
    return documentProperties(nullptr);
}

Devmode PrinterDriver::merge(Devmode settings) const {
    return documentProperties(settings.get());
}

Devmode PrinterDriver::documentProperties(DEVMODEW* input) const {
    // With no buffers and mode 0 the driver returns the size it needs, private part included. A
    // failure is negative, and the signed comparison catches it along with sizes that are too
    // small.
    const LONG size = documentProperties(nullptr, nullptr, 0);
    if (size < static_cast<LONG>(sizeof(DEVMODEW)))
        throw std::runtime_error("the driver doesn't tell the size of its settings");
    Devmode output(static_cast<std::size_t>(size));
    if (documentProperties(input, output.get(), DM_OUT_BUFFER | (input ? DM_IN_BUFFER : 0)) < 0)
        throw std::runtime_error("the driver failed in DrvDocumentPropertySheets");
    return output;
}

LONG PrinterDriver::documentProperties(DEVMODEW* input, DEVMODEW* output, DWORD mode) const {
    auto* const propertySheets =
        module_.get<decltype(DrvDocumentPropertySheets)>("DrvDocumentPropertySheets");
    std::u16string name = name_;
    DOCUMENTPROPERTYHEADER header{};
    header.cbSize = sizeof header;
    header.hPrinter = printer_.handle();
    header.pszPrinterName = name.data();
    header.pdmIn = input;
    header.pdmOut = output;
    header.fMode = mode;
    // With a null first argument the export takes the header from the second and builds no
    // property sheets.
    return propertySheets(nullptr, reinterpret_cast<LPARAM>(&header));
}
