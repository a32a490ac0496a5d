/*
 * Checks the texts that the logs show for printer settings, print-schema documents and printers.
 * Each dump is compared with what may be shown: field names and harmless values stay readable,
 * while names and the user's texts become stars of the same length. Null input gives no text,
 * whereas damaged input still gives the frame of its block or nothing.
 */
#include <gmock/gmock.h>
#include <winspool.h>

#include "foundation/system/com_pointer.h"
#include "foundation/text/text_conversion.h"
#include "printer_fixture.h"
#include "services/log/devmode_dump.h"
#include "services/log/print_schema_dump.h"
#include "services/log/printer_dump.h"
#include "services/record/drv_devmode.h"

namespace {

using testing::HasSubstr;
using testing::Not;

TEST(DevmodeDump, ShowsPublicFieldsAsNumbersWithoutSign) {
    DEVMODEW devmode{};
    // Fills the name to its last character, without a terminator. 31 stars show that reading stops
    // one short of the 32.
    std::fill_n(devmode.dmDeviceName, CCHDEVICENAME, u'n');
    std::u16string(u"A4").copy(devmode.dmFormName, CCHFORMNAME);
    devmode.dmSize = sizeof devmode;
    // The field is a signed short; widened to 32 bits and shown without sign, -4 is 4294967296 - 4
    // = 4294967292.
    devmode.dmPrintQuality = -4;
    const std::string text = wideToUtf8(dumpPublicDevmode(&devmode));
    EXPECT_THAT(text, testing::StartsWith(">>DEVMODE:Public\n{\n-dmDeviceName=\"" +
                                          std::string(31, '*') + "\"\n-dmSpecVersion=0\n"));
    EXPECT_THAT(text, HasSubstr("\n-dmPrintQuality=4294967292\n"));
    EXPECT_THAT(text, HasSubstr("\n-dmFormName=\"A4\"\n"));
    EXPECT_THAT(text, testing::EndsWith("\n-dmPanningHeight=0\n}\n"));
    EXPECT_EQ(dumpPrivateDevmode(&devmode), u"");

    // One byte less than the 220 of a full DEVMODEW.
    devmode.dmSize = 219;
    EXPECT_EQ(dumpPublicDevmode(&devmode), u">>DEVMODE:Public\n{\ndmSize is small.\n}\n");
    EXPECT_EQ(dumpPublicDevmode(nullptr), u"");
}

TEST(DevmodeDump, ShowsNothingOfDamagedSettings) {
    DrvDevmode_S devmode{};
    devmode.dmPublic.dmSize = sizeof(DEVMODEW);
    devmode.dmPublic.dmDriverExtra = drvDevmodeExtra;
    EXPECT_EQ(dumpPrivateDevmode(&devmode.dmPublic), u"");
    // Only a signed record gets a private part in the dump. The core is spoiled after signing, so
    // the dump gets as far as unpacking it and shows it empty.
    signDevmode(devmode);
    std::fill(std::begin(devmode.core), std::end(devmode.core), 0xFF);
    EXPECT_EQ(dumpPrivateDevmode(&devmode.dmPublic),
              u">>DEVMODE:Private\n{\n-Core=\n-Plugin=Unable\n}\n");
}

std::string dump(std::string_view xml) {
    CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED);
    const auto document = receive<IXMLDOMDocument2>([](IXMLDOMDocument2** created) {
        return CoCreateInstance(CLSID_DOMDocument60, nullptr, CLSCTX_ALL, IID_IXMLDOMDocument2,
                                reinterpret_cast<LPVOID*>(created));
    });
    const BSTR text = SysAllocString(utf8ToWide(xml).c_str());
    // Must come before loading, because the parser drops the blanks while it reads. Text that does
    // not parse leaves an empty document, of which only the frame is logged.
    document->put_preserveWhiteSpace(VARIANT_TRUE);
    document->loadXML(text, nullptr);
    SysFreeString(text);
    CoUninitialize();
    return wideToUtf8(dumpPrintSchemaDocument(document.get()));
}

std::string bracketed(const std::string& lines) {
    return "[PT/PC_START]\n" + lines + "[PT/PC_END]\n";
}

// Stars count UTF-8 bytes: "abc" and an accented e, which takes two, give five. Names are compared
// after parsing, so a P written as &#80; hides the password all the same, and so do nested
// elements and comments.
TEST(PrintSchemaDump, ShowsTheDocumentWithoutTheUsersTexts) {
    const struct {
        const char* xml;
        const char* logged;
    } cases[] = {
        {"<p:A xmlns:p='u' xmlns='d' p:x='1' y='2'><B/></p:A>",
         "<p:A xmlns:p=\"u\" p:x=\"1\"><B  /></p:A>\n"},
        {"<I name='ns0000:CustomText'><V t='s'>abc\xC3\xA9</V></I>",
         "<I name=\"ns0000:CustomText\"><V t=\"s\">*****</V></I>\n"},
        {"<I name='ns0001:LoginPassword'><V>abc</V></I>",
         "<I name=\"ns0001:LoginPassword\"><V >***</V></I>\n"},
        {"<I name='ns0000:username'><V>abc</V></I>",
         "<I name=\"ns0000:username\"><V >***</V></I>\n"},
        {"<I name='ns0000:Copies'><V>abc</V></I>", "<I name=\"ns0000:Copies\"><V >abc</V></I>\n"},
        // Neither blanks between the elements nor another attribute in front let a password out.
        {"<I id='1' name='ns0000:LoginPassword'>\n <V>\n  <![CDATA[abc]]></V>\n</I>",
         "<I id=\"1\">\n <V >\n  ***</V>\n</I>\n"},
        {"<I name='ns0000:Login&#80;assword'><V><W>abc</W><!--abc--></V></I>",
         "<I name=\"ns0000:LoginPassword\"><V ><W >***</W>***</V></I>\n"},
        {"<I>", ""},
        {"", ""},
    };
    for (const auto& [xml, logged] : cases)
        EXPECT_EQ(dump(xml), bracketed(logged)) << xml;
    EXPECT_EQ(dumpPrintSchemaDocument(nullptr), u"");
}

class PrinterDumpTest : public PrinterTest {};

TEST_F(PrinterDumpTest, ShowsThePrinterWithoutNames) {
    const std::string text = wideToUtf8(dumpPrinterInfo2(printer_->getHandle()));
    EXPECT_THAT(text, testing::StartsWith(">>PRINTER_INFO2\n{\n-pServerName=\""));
    // Seven stars stand for "Printer", while the driver's name below stays readable.
    EXPECT_THAT(text, HasSubstr("\n-pPrinterName=\"*******\"\n"));
    EXPECT_THAT(text, HasSubstr("\n-pPortName=\"*****\"\n-pDriverName=\"Driver\"\n"));
    EXPECT_THAT(text, Not(HasSubstr("LPT1")));
    EXPECT_EQ(dumpPrinterInfo2(nullptr), u"");
}

}  // namespace
