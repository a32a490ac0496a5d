/*
 * Prints what a printer driver answers to capability queries, as labelled lines and lists.
 * describeCapabilities asks for the lists first, then walks the table of numeric answers and ends
 * with the model data; showCapabilities runs it on the printer named in the arguments. An answer
 * that the driver doesn't give travels as an empty optional and prints as "not told", apart from
 * the controller platform, whose line is then left out. Lists that belong together, such as tray
 * names and tray numbers, are matched by position.
 */
#include <iomanip>
#include <iostream>
#include <sstream>

#include "commands.h"
#include "foundation/text/text_conversion.h"
#include "printer_capabilities.h"
#include "public_fields.h"

namespace {

// Characters in a fixed-size entry of the driver's text lists. A wrong width would shift the point
// where the later entries start.
constexpr std::size_t paperNameWidth = 64;
constexpr std::size_t binNameWidth = 24;
constexpr std::size_t languageWidth = 32;

// What this driver answers beside the DC_ indices.
constexpr WORD controllerPlatform = 0x80;
constexpr WORD extendedModel = 0x81;
constexpr WORD modelSelection = 0x82;

// The driver's answer is read as an array of this type, so it must stay two LONGs in this order.
// Resolutions use it too, with the horizontal one in width.
struct Extent {
    LONG width;
    LONG length;
};

// 2100 tenths give "210.0"; one decimal is as fine as the answer gets.
std::string millimetres(LONG tenths) {
    std::ostringstream text;
    text << std::fixed << std::setprecision(1) << tenths / 10.0;
    return text.str();
}

std::string paperExtent(LONG width, LONG length) {
    return millimetres(width) + " x " + millimetres(length) + " mm";
}

std::string number(DWORD value) {
    return std::to_string(value);
}
std::string yesOrNo(DWORD value) {
    return value ? "yes" : "no";
}
// The width is in the low word and the length in the high one, both in tenths of a millimetre:
// 0x0B9A0834 holds 0x0834 = 2100 and 0x0B9A = 2970, hence "210.0 x 297.0 mm".
std::string extentOfWords(DWORD value) {
    return paperExtent(static_cast<LONG>(value & 0xFFFF), static_cast<LONG>(value >> 16));
}
std::string degrees(DWORD value) {
    return std::to_string(value) + " degrees";
}
std::string kilobytes(DWORD value) {
    return std::to_string(value) + " KB";
}
std::string byteCount(DWORD value) {
    return std::to_string(value) + " bytes";
}
// The low byte is the minor number and the rest the major one: 0x0401 reads "4.1".
std::string version(DWORD value) {
    return std::to_string(value >> 8) + "." + std::to_string(value & 0xFF);
}
std::string rateUnit(DWORD value) {
    return value == PRINTRATEUNIT_PPM ? "pages a minute" : number(value);
}
// The answer is a set of bits: 3 holds DCTT_BITMAP (1) and DCTT_DOWNLOAD (2) and reads "as
// graphics, downloaded". With none of the three bits the text is empty.
std::string trueTypeWays(DWORD value) {
    std::string ways;
    for (const auto& [way, name] : {std::pair(DCTT_BITMAP, "as graphics"),
                                    {DCTT_DOWNLOAD, "downloaded"},
                                    {DCTT_SUBDEV, "replaced by fonts of the device"}}) {
        if (value & way)
            ways += (ways.empty() ? "" : ", ") + std::string(name);
    }
    return ways;
}

// Queries whose answer is a single number. The function in a row decides how that number is read,
// so it has to fit the index; the rows print in this order.
const struct {
    WORD index;
    const char* label;
    std::string (*describe)(DWORD answer);
} numbers[] = {
    {DC_DUPLEX, "Prints on both sides", yesOrNo},
    {DC_COLORDEVICE, "Prints in colour", yesOrNo},
    {DC_COLLATE, "Collates copies", yesOrNo},
    {DC_STAPLE, "Staples", yesOrNo},
    {DC_COPIES, "Most copies", number},
    {DC_NUP, "Most pages on a sheet", number},
    {DC_MINEXTENT, "Smallest own paper size", extentOfWords},
    {DC_MAXEXTENT, "Largest own paper size", extentOfWords},
    {DC_ORIENTATION, "Landscape pages turn by", degrees},
    {DC_PRINTRATEPPM, "Pages a minute", number},
    {DC_PRINTRATE, "Print rate", number},
    {DC_PRINTRATEUNIT, "Unit of the print rate", rateUnit},
    {DC_PRINTERMEM, "Memory", kilobytes},
    {DC_TRUETYPE, "TrueType fonts", trueTypeWays},
    {DC_FIELDS, "Settings for programs", listFields},
    {DC_DRIVER, "Driver version", version},
    {DC_VERSION, "Version of its settings", version},
    {DC_SIZE, "Their public part", byteCount},
    {DC_EXTRA, "Their private part", byteCount},
    {DC_FILEDEPENDENCIES, "Further driver files", number},
    {DC_BINADJUST, "Adjusts its trays", yesOrNo},
    {DC_EMF_COMPLIANT, "Takes metafiles", yesOrNo},
    {DC_DATATYPE_PRODUCED, "Data types it makes", number},
    {DC_MANUFACTURER, "Maker's colour profile", number},
    {DC_MODEL, "Model's colour profile", number},
};

void printLine(std::ostream& output, const std::string& label,
               const std::optional<std::string>& value) {
    // The width applies to the label and its colon as one string; a longer one is printed whole
    // and pushes its value to the right.
    output << std::left << std::setw(26) << label + ":" << value.value_or("not told") << "\n";
}

void printList(std::ostream& output, const std::string& label,
               const std::optional<std::vector<std::string>>& lines) {
    // No answer and an empty list differ: the first prints "not told", the second a heading with
    // (0).
    if (!lines)
        return printLine(output, label, std::nullopt);
    output << label << " (" << lines->size() << "):\n";
    for (const std::string& line : *lines)
        output << "    " << line << "\n";
}

// Each text with what `describe` tells of the element at its place.
template <class Describe>
std::optional<std::vector<std::string>> describeEach(
    const std::optional<std::vector<std::u16string>>& texts, Describe describe) {
    if (!texts)
        return std::nullopt;
    std::vector<std::string> lines;
    for (std::size_t i = 0; i < texts->size(); ++i)
        lines.push_back(wideToUtf8((*texts)[i]) + describe(i));
    return lines;
}

// The result refers to elements instead of copying them, so pass a variable that outlives it, not
// a temporary. Names and numbers come from separate queries; a name beyond the end of the numbers
// gets no suffix.
template <class Number>
auto appendNumber(const std::optional<std::vector<Number>>& elements) {
    return [&elements](std::size_t i) {
        return elements && i < elements->size() ? " (number " + std::to_string((*elements)[i]) + ")"
                                                : std::string();
    };
}

void printPapers(std::ostream& output, const PrinterDriver& driver) {
    const auto numbers = driver.capabilityList<WORD>(DC_PAPERS);
    const auto sizes = driver.capabilityList<Extent>(DC_PAPERSIZE);
    // The name, size and number at one position make a line, such as "A4, 210.0 x 297.0 mm (number
    // 9)".
    printList(
        output, "Papers",
        describeEach(driver.capabilityTexts<paperNameWidth>(DC_PAPERNAMES),
                     [&, number = appendNumber(numbers)](std::size_t i) {
                         return (sizes && i < sizes->size()
                                     ? ", " + paperExtent((*sizes)[i].width, (*sizes)[i].length)
                                     : "") +
                                number(i);
                     }));
}

void printResolutions(std::ostream& output, const PrinterDriver& driver) {
    const auto resolutions = driver.capabilityList<Extent>(DC_ENUMRESOLUTIONS);
    std::vector<std::string> lines;
    for (const auto& [x, y] : resolutions.value_or(std::vector<Extent>()))
        lines.push_back(std::to_string(x) + " x " + std::to_string(y) + " dots an inch");
    // lines is empty both without an answer and with an empty one, so resolutions decides which of
    // the two is printed.
    printList(output, "Resolutions", resolutions ? std::optional(lines) : std::nullopt);
}

// What tools that extend the printer models ask.
void printModelData(std::ostream& output, const PrinterDriver& driver) {
    if (const auto platform = driver.capabilityTexts<languageWidth>(controllerPlatform))
        printLine(output, "Controller platform", wideToUtf8(platform->front()));
    for (const auto& [index, label] :
         {std::pair(extendedModel, "Extension of the model"), {modelSelection, "Known models"}}) {
        const auto text = driver.capabilityList<char>(index);
        printLine(output, label, text ? std::optional<std::string>(text->data()) : std::nullopt);
    }
}

}  // namespace

void describeCapabilities(const PrinterDriver& driver, std::ostream& output) {
    const auto nothing = [](std::size_t) { return ""; };
    printPapers(output, driver);
    printList(output, "Papers in the trays",
              describeEach(driver.capabilityTexts<paperNameWidth>(DC_MEDIAREADY), nothing));
    const auto trays = driver.capabilityList<WORD>(DC_BINS);
    printList(output, "Trays",
              describeEach(driver.capabilityTexts<binNameWidth>(DC_BINNAMES), appendNumber(trays)));
    const auto mediaTypes = driver.capabilityList<DWORD>(DC_MEDIATYPES);
    printList(output, "Media types",
              describeEach(driver.capabilityTexts<paperNameWidth>(DC_MEDIATYPENAMES),
                           appendNumber(mediaTypes)));
    printResolutions(output, driver);
    printList(output, "Printer languages",
              describeEach(driver.capabilityTexts<languageWidth>(DC_PERSONALITY), nothing));
    for (const auto& [index, label, describe] : numbers) {
        const auto answer = driver.capability(index);
        // The test is for an answer, not for its value: a 0 still reaches describe, which may make
        // it "no".
        printLine(output, label, answer ? std::optional(describe(*answer)) : std::nullopt);
    }
    printModelData(output, driver);
}

void showCapabilities(Arguments& arguments) {
    const PrinterDriver driver(arguments.take("PRINTER"));
    arguments.finish();
    describeCapabilities(driver, std::cout);
}
