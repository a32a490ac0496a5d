/*
 * Drives the print ticket provider of the loaded module through its COM interface, turning
 * DEVMODEs into XML tickets and back and comparing the results. The fixture creates the provider
 * once its base has loaded the module. A test binds a printer before it converts, validates or
 * asks for capabilities, since these calls work on the bound printer. Conversion to a DEVMODE
 * starts from a base DEVMODE and leaves the ticket as it was, while validation may rewrite the
 * ticket in place. When a test ends, the provider has to be gone before the module is freed, and
 * the fixture's destructor checks that.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cstring>
#include <fstream>

#include "devmode/record/devmode_access.h"
#include "printer_interface_fixture.h"
#include "services/record/stream_access.h"
#include "ticket_provider.h"

namespace {

using testing::HasSubstr;
using testing::Not;

// Opens the root element and leaves it open, so a test appends its features and then the closing
// tag. The prefixes k and own differ from the psk and ns0000 that the provider writes, so a match
// on prefixes instead of namespaces would fail here.
constexpr char ticketStart[] =
    "<psf:PrintTicket version='1' "
    "xmlns:psf='http://schemas.microsoft.com/windows/2003/08/printing/printschemaframework' "
    "xmlns:k='http://schemas.microsoft.com/windows/2003/08/printing/printschemakeywords' "
    "xmlns:own='http://schemas.morva.com/2007/printing/keywords'>";

// The DEVMODE comes from the provider as COM task memory, so the unique_ptr that owns it must
// release it with CoTaskMemFree and not with delete.
struct TaskFree {
    void operator()(void* block) const { CoTaskMemFree(block); }
};

class PrintTicketTest : public PrinterInterfaceTest {
protected:
    // The base class has loaded module_ by the time this runs, and COM is initialized before the
    // first object is created.
    PrintTicketTest() {
        CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED);
        provider_ = createTicketProvider(module_);
    }
    // With provider_ alive the module must refuse to unload, and after the reset it must agree. A
    // reference that a test leaks therefore shows up here as S_FALSE. It also means that a test
    // which resets provider_ must create another before it ends. The base destructor frees the
    // module afterwards.
    ~PrintTicketTest() override {
        EXPECT_EQ(CALL(DllCanUnloadNow)(), S_FALSE);
        provider_.reset();
        EXPECT_EQ(CALL(DllCanUnloadNow)(), S_OK);
        CoUninitialize();
    }

    // Binding again replaces the printer, which a test uses to carry one ticket from one model to
    // another. Version 1 is the one that GetSupportedVersions reports.
    HRESULT bind(HANDLE printer, INT version = 1) {
        return bindPrinter(*provider_, printer, version);
    }
    XmlDocument ticketOf(const DrvDevmode_S& devmode) { return makeTicket(*provider_, devmode); }
    // What the ticket doesn't name keeps its value from base: a base with 5 copies and a ticket
    // silent about copies gives 5. The result is checked for its size, signature and checksums, so
    // each test that converts checks these too.
    DrvDevmode_S devmodeOf(IXMLDOMDocument2& ticket, const DrvDevmode_S& base) {
        // The interface takes a pointer to non-const, so it gets a copy and base stays untouched.
        DrvDevmode_S copy = base;
        ULONG size = 0;
        DEVMODEW* output = nullptr;
        EXPECT_EQ(provider_->ConvertPrintTicketToDevMode(&ticket, sizeof copy, &copy.dmPublic,
                                                         &size, &output),
                  S_OK);
        // Takes ownership before the checks that follow, so the memory is released when the
        // function returns.
        const std::unique_ptr<DEVMODEW, TaskFree> owner(output);
        EXPECT_EQ(size, drvDevmodeSize);
        DrvDevmode_S devmode;
        // Copies the whole driver structure, private part included, because tests compare complete
        // DEVMODEs byte for byte.
        std::memcpy(&devmode, output, sizeof devmode);
        EXPECT_TRUE(isSound(devmode));
        return devmode;
    }

    // What a program reads before it lays its pages out.
    std::string capabilitiesFor(IXMLDOMDocument2* ticket) {
        // A null ticket asks for the capabilities under the printer's default settings. If no
        // document is received the text is empty, and the searches for expected parts then fail.
        const auto capabilities = receive<IXMLDOMDocument2>([&](IXMLDOMDocument2** created) {
            return provider_->GetPrintCapabilities(ticket, created);
        });
        return capabilities ? textOf(*capabilities) : "";
    }

    using Items = std::vector<std::pair<std::u16string, std::u16string>>;
    // Works on a copy of the caller's DEVMODE. The private settings are edited as a byte vector,
    // which can change its length, and then written back. They must still fit into devmode.core,
    // as the copy has no limit of its own.
    static DrvDevmode_S withSettings(DrvDevmode_S devmode, const Items& items) {
        Bytes core(std::begin(devmode.core), std::end(devmode.core));
        for (const auto& [item, value] : items)
            EXPECT_TRUE(StreamAccess::create(core)->setValue(item, value));
        // The stream may have become shorter, so the bytes behind it are zeroed. Leftovers there
        // would make DEVMODEs with equal settings differ in a memcmp.
        std::ranges::fill(std::ranges::copy(core, devmode.core).out, std::end(devmode.core),
                          BYTE{0});
        // Signing comes last, after the core has its final bytes, since the checksums have to
        // match them.
        signDevmode(devmode);
        return devmode;
    }
    static std::u16string settingOf(const DrvDevmode_S& devmode, const std::u16string& item) {
        return DevmodeAccess::create(&devmode.dmPublic)->getValue(item);
    }

    // Points to code inside module_, so it must be released before the module is freed.
    ComPointer<IPrintTicketProvider> provider_;
};

TEST_F(PrintTicketTest, TheClassAnswersAsComAsks) {
    // Starts as a non-null pointer, so the later check for nullptr proves that the failed call
    // cleared it.
    void* object = this;
    const auto getClass = CALL(DllGetClassObject);
    EXPECT_EQ(getClass(CLSID_MonoPrintTicketProvider, IID_IClassFactory, nullptr), E_POINTER);
    // IID_IUnknown stands in the place of a class id here, and the module offers no class under
    // it.
    EXPECT_EQ(getClass(IID_IUnknown, IID_IClassFactory, &object), CLASS_E_CLASSNOTAVAILABLE);
    EXPECT_EQ(object, nullptr);
    const auto factory = getProviderClass(module_);
    EXPECT_EQ(factory->CreateInstance(nullptr, IID_IUnknown, nullptr), E_POINTER);
    // A non-null outer object asks for aggregation, which the class factory refuses.
    EXPECT_EQ(factory->CreateInstance(provider_.get(), IID_IUnknown, &object),
              CLASS_E_NOAGGREGATION);
    EXPECT_EQ(factory->CreateInstance(nullptr, IID_IClassFactory, &object), E_NOINTERFACE);
    EXPECT_EQ(provider_->QueryInterface(IID_IUnknown, nullptr), E_FAIL);

    provider_.reset();
    // No provider is left at this point, but the factory still is, and that alone has to keep the
    // module loaded.
    EXPECT_EQ(CALL(DllCanUnloadNow)(), S_FALSE);
    // The lock and its release must balance. A lock left over would make the destructor's last
    // DllCanUnloadNow answer S_FALSE.
    factory->LockServer(TRUE);
    factory->LockServer(FALSE);
    // The destructor expects a living provider, so the one released above is replaced.
    provider_ = createTicketProvider(module_);

    // The provider allocates the array and the caller frees it. The call gets no printer, so the
    // versions don't depend on one.
    INT* versions = nullptr;
    INT count = 0;
    ASSERT_EQ(provider_->GetSupportedVersions(nullptr, &versions, &count), S_OK);
    EXPECT_EQ(count, 1);
    EXPECT_EQ(versions[0], 1);
    CoTaskMemFree(versions);
}

TEST_F(PrintTicketTest, WrongArgumentsFail) {
    DrvDevmode_S devmode = defaultDevmode(printer_);
    const auto ticket = makeDocument();
    // A marker value: if it is still 7 after the failed conversions, they haven't written to the
    // output arguments.
    ULONG size = 7;
    DEVMODEW* output = nullptr;
    const auto toDevmode = [&](ULONG inputSize) {
        return provider_->ConvertPrintTicketToDevMode(ticket.get(), inputSize, &devmode.dmPublic,
                                                      &size, &output);
    };
    // The arguments are good, but no printer is bound yet. The same call succeeds at the end of
    // the test, once a printer is bound.
    EXPECT_EQ(
        provider_->ConvertDevModeToPrintTicket(sizeof devmode, &devmode.dmPublic, ticket.get()),
        E_FAIL);
    EXPECT_EQ(bind(nullptr), E_INVALIDARG);
    // The printer is bound in spite of the version.
    EXPECT_EQ(bind(printer_, 2), E_VERSION_NOT_SUPPORTED);
    // Each of these sizes must be refused in both directions, for the ticket that is read and for
    // the DEVMODE that is read.
    for (const ULONG wrong : {0u, 71u, 219u, 4839u}) {
        EXPECT_EQ(toDevmode(wrong), E_FAIL) << wrong;
        EXPECT_EQ(provider_->ConvertDevModeToPrintTicket(wrong, &devmode.dmPublic, ticket.get()),
                  E_FAIL);
    }
    EXPECT_EQ(size, 7u);
    EXPECT_EQ(output, nullptr);
    EXPECT_EQ(provider_->ConvertDevModeToPrintTicket(sizeof devmode, nullptr, ticket.get()),
              E_FAIL);
    EXPECT_EQ(provider_->GetPrintCapabilities(nullptr, nullptr), E_FAIL);
    EXPECT_EQ(provider_->ValidatePrintTicket(nullptr), E_FAIL);
    // The failed calls must not leave a half-written ticket behind.
    EXPECT_EQ(textOf(*ticket), "");
    EXPECT_EQ(
        provider_->ConvertDevModeToPrintTicket(sizeof devmode, &devmode.dmPublic, ticket.get()),
        S_OK);
}

TEST_F(PrintTicketTest, ATicketHoldsTheSettings) {
    ASSERT_EQ(bind(printer_), S_OK);
    DrvDevmode_S devmode = defaultDevmode(printer_);
    // The public fields are changed without signing the DEVMODE anew, and the ticket still has to
    // show them.
    devmode.dmPublic.dmCopies = 3;
    devmode.dmPublic.dmOrientation = DMORIENT_LANDSCAPE;
    const std::string ticket = textOf(*ticketOf(devmode));
    // Lengths in a ticket are in micrometres: 215900 is 215.9 mm or 8.5 inches, the width of the
    // default letter paper. The driver's own features appear under the prefix ns0000.
    for (const char* part : {
             "<?xml version=\"1.0\"?>",
             "<psf:Feature name=\"psk:PageOrientation\"><psf:Option name=\"psk:Landscape\"/>",
             "<psf:ParameterInit name=\"psk:JobCopiesAllDocuments\"><psf:Value "
             "xsi:type=\"xsd:integer\">3</psf:Value>",
             "<psf:ScoredProperty name=\"psk:MediaSizeWidth\"><psf:Value "
             "xsi:type=\"xsd:integer\">215900</psf:Value>",
             "<psf:Feature name=\"ns0000:tonersaving\"><psf:Option name=\"ns0000:off\"/>",
         })
        EXPECT_THAT(ticket, HasSubstr(part));
    // The names of these settings must be absent as well, not just their values.
    for (const char* secret : {"password", "usercode", "billingcode"})
        EXPECT_THAT(ticket, Not(HasSubstr(secret)));
}

TEST_F(PrintTicketTest, TicketsOfOthersChangeWhatTheyName) {
    ASSERT_EQ(bind(printer_), S_OK);
    DrvDevmode_S base = defaultDevmode(printer_);
    // The ticket below says nothing about copies, so this 5 has to come through the conversion.
    base.dmPublic.dmCopies = 5;
    // With prefixes of its own, and a paper that only its size tells.
    const auto ticket = makeDocument(ticketStart + std::string(R"(
        <psf:Feature name="k:PageMediaSize"><psf:Option name="k:Unheard">
          <psf:ScoredProperty name="k:MediaSizeWidth"><psf:Value>297000</psf:Value></psf:ScoredProperty>
          <psf:ScoredProperty name="k:MediaSizeHeight"><psf:Value>420000</psf:Value></psf:ScoredProperty>
        </psf:Option></psf:Feature>
        <psf:Feature name="k:JobDuplexAllDocumentsContiguously">
          <psf:Option name="k:TwoSidedShortEdge"/></psf:Feature>
        <psf:Feature name="k:Unknown'Feature"><psf:Option name="k:X"/></psf:Feature>
        </psf:PrintTicket>)"));
    // Converting to a DEVMODE must only read the ticket, so its text is compared again at the end.
    // The apostrophe in the unknown feature's name would end a quoted string in an XPath query,
    // and the conversion has to succeed in spite of it.
    const std::string before = textOf(*ticket);
    const DrvDevmode_S devmode = devmodeOf(*ticket, base);
    // The option's name is unknown, so the size decides: 297000 by 420000 micrometres is 297 by
    // 420 mm, which is A3.
    EXPECT_EQ(devmode.dmPublic.dmPaperSize, DMPAPER_A3);
    EXPECT_EQ(devmode.dmPublic.dmDuplex, DMDUP_HORIZONTAL);
    EXPECT_EQ(devmode.dmPublic.dmCopies, 5);
    EXPECT_EQ(textOf(*ticket), before);
}

// A sheet as programs tell it that know its size alone.
std::string sheet(int width, int height, const std::string& option = "<psf:Option>") {
    const auto side = [](const char* name, int length) {
        return "<psf:ScoredProperty name='k:MediaSize" + std::string(name) + "'><psf:Value>" +
               std::to_string(length) + "</psf:Value></psf:ScoredProperty>";
    };
    // The option argument is an opening tag, because the two lengths go inside it and the closing
    // tag is added here. A self-closing tag would make the document malformed.
    return "<psf:Feature name='k:PageMediaSize'>" + option + side("Width", width) +
           side("Height", height) + "</psf:Option></psf:Feature>";
}

std::string choice(const std::string& feature, const std::string& option) {
    return "<psf:Feature name='" + feature + "'><psf:Option name='" + option + "'/></psf:Feature>";
}

TEST_F(PrintTicketTest, TicketsOfOthersAreUnderstood) {
    const std::string custom = "<psf:Option name='k:CustomMediaSize'>";
    // The driver counts in tenths of a millimetre, so 123400 micrometres become 1234. Lengths are
    // rounded and not cut off: 234462 is 2344.62 tenths and has to give 2345, while 123437 is
    // 1234.37 and gives 1234.
    const Items ownSize = {{u"documentsize", u"custompapersize"},
                           {u"custompapersize_width_mm", u"1234"},
                           {u"custompapersize_length_mm", u"2345"}};
    // The driver keeps a reverse orientation as two settings, the plain orientation and a turn by
    // 180 degrees, so ReverseLandscape has to set both.
    const Items turned = {{u"orientation", u"landscape"}, {u"rotated", u"on"}};
    // Where a ticket contradicts itself, the cases fix which part wins. Lengths inside the option
    // beat a parameter, so 123400 stands against 200000. ReverseLandscape overrides the driver's
    // own rotated setting of off, but plain Landscape leaves a rotated setting of on in force. A
    // sheet of 5 by 5 metres falls back to the default letter and counts as a conflict.
    const struct {
        std::string ticket;
        Items settings;
        // Most cases leave this out, since a size that is slightly off or an unheard option name
        // is not a conflict.
        HRESULT validity = S_PT_NO_CONFLICT;
    } cases[] = {
        {sheet(210000, 297000), {{u"documentsize", u"a4"}}},
        // Worked out from pixels, and from inches.
        {sheet(210079, 297127), {{u"documentsize", u"a4"}}},
        {sheet(210058, 296926), {{u"documentsize", u"a4"}}},
        {sheet(297000, 420000, "<psf:Option name='k:Unheard'>"), {{u"documentsize", u"a3"}}},
        {sheet(210000, 297000, custom), {{u"documentsize", u"a4"}}},
        {sheet(123400, 234500), ownSize},
        {sheet(123437, 234462, custom), ownSize},
        {sheet(123400, 234500, custom) +
             "<psf:ParameterInit name='k:PageMediaSizeMediaSizeWidth'><psf:Value>200000"
             "</psf:Value></psf:ParameterInit>",
         ownSize},
        {sheet(5000000, 5000000), {{u"documentsize", u"letter"}}, S_PT_CONFLICT_RESOLVED},
        {choice("k:PageOrientation", "k:ReverseLandscape"), turned},
        {choice("own:rotated", "own:off") + choice("k:PageOrientation", "k:ReverseLandscape"),
         turned},
        {choice("k:PageOrientation", "k:Landscape") + choice("own:rotated", "own:on"), turned},
        {choice("k:PageOrientation", "k:ReversePortrait"),
         {{u"orientation", u"portrait"}, {u"rotated", u"on"}}},
    };
    ASSERT_EQ(bind(printer_), S_OK);
    const DrvDevmode_S base = defaultDevmode(printer_);
    for (const auto& [parts, settings, validity] : cases) {
        const auto ticket = makeDocument(ticketStart + parts + "</psf:PrintTicket>");
        // Converted before the validation below, which may rewrite the ticket, so the settings
        // come from the ticket as it was handed in.
        const DrvDevmode_S devmode = devmodeOf(*ticket, base);
        for (const auto& [item, value] : settings)
            EXPECT_EQ(settingOf(devmode, item), value) << parts;
        EXPECT_EQ(provider_->ValidatePrintTicket(ticket.get()), validity) << parts;
        // Validation resolves conflicts in the document itself, so a second run on the same ticket
        // must find nothing more.
        EXPECT_EQ(provider_->ValidatePrintTicket(ticket.get()), S_PT_NO_CONFLICT) << parts;
    }
}

TEST_F(PrintTicketTest, WhoCollatesMakesNoDifferenceToPrograms) {
    ASSERT_EQ(bind(printer_), S_OK);
    // Two settings decide about collation: the private one says who collates, and dmCollate says
    // whether the application wishes it. The wish is set before withSettings, which signs the
    // result.
    const auto collating = [&](const char16_t* collator, SHORT wish) {
        DrvDevmode_S devmode = defaultDevmode(printer_);
        devmode.dmPublic.dmCollate = wish;
        return withSettings(devmode, {{u"collate", collator}});
    };
    for (const auto& base :
         {collating(u"application", DMCOLLATE_TRUE), collating(u"application", DMCOLLATE_FALSE),
          collating(u"printer", DMCOLLATE_TRUE)}) {
        // A printer that collates gives collated output whatever dmCollate says. If it is the
        // application's task, dmCollate decides.
        const bool isCollated =
            settingOf(base, u"collate") == u"printer" || base.dmPublic.dmCollate == DMCOLLATE_TRUE;
        EXPECT_THAT(textOf(*ticketOf(base)),
                    HasSubstr(isCollated ? "\"psk:Collated\"" : "\"psk:Uncollated\""));
        for (const bool isWished : {false, true}) {
            const auto ticket =
                makeDocument(ticketStart +
                             choice("k:DocumentCollate", isWished ? "k:Collated" : "k:Uncollated") +
                             "</psf:PrintTicket>");
            const DrvDevmode_S devmode = devmodeOf(*ticket, base);
            EXPECT_EQ(devmode.dmPublic.dmCollate, isWished ? DMCOLLATE_TRUE : DMCOLLATE_FALSE);
            // A ticket that asks for collated copies leaves the collator as it was. One that asks
            // for uncollated copies must hand the task to the application, since with printer as
            // the collator the pages would come out collated all the same.
            EXPECT_EQ(settingOf(devmode, u"collate"),
                      isWished ? settingOf(base, u"collate") : u"application");
        }
        // Converted over the defaults instead of base, so both the wish and the collator have to
        // travel in the ticket.
        const DrvDevmode_S returned = devmodeOf(*ticketOf(base), defaultDevmode(printer_));
        EXPECT_EQ(returned.dmPublic.dmCollate, base.dmPublic.dmCollate);
        EXPECT_EQ(settingOf(returned, u"collate"), settingOf(base, u"collate"));
    }
    // Another driver's DEVMODE may not say it.
    DrvDevmode_S foreign{};
    // Just the public part is declared, with no driver data behind it, and dmFields leaves out
    // DM_COLLATE. The zero in dmCollate then means nothing, and the ticket has to say collated.
    foreign.dmPublic.dmSize = sizeof foreign.dmPublic;
    foreign.dmPublic.dmFields = DM_COPIES;
    foreign.dmPublic.dmCopies = 2;
    EXPECT_THAT(textOf(*ticketOf(foreign)), HasSubstr("\"psk:Collated\""));
}

TEST_F(PrintTicketTest, AProtectedPrintNeverBecomesAnOpenOne) {
    ASSERT_EQ(bind(printer_), S_OK);
    const DrvDevmode_S usual = defaultDevmode(printer_);
    for (const Items& protection :
         {Items{{u"jobtype", u"lockedprint"}, {u"password", u"1234"}},
          Items{{u"pdldataencrypt", u"on"}, {u"pdldataencrypt_password", u"secret"}}}) {
        // The first item of each pair switches the protection on, and the second is its password.
        const auto& [item, value] = protection.front();
        const auto& [passwordItem, password] = protection.back();
        const DrvDevmode_S base = withSettings(usual, protection);
        const auto ticket = ticketOf(base);
        const std::string text = textOf(*ticket);
        EXPECT_THAT(text, Not(HasSubstr(wideToUtf8(password))));
        // The password isn't in the ticket, so it has to come from the base DEVMODE.
        EXPECT_EQ(settingOf(devmodeOf(*ticket, base), passwordItem), password);
        // Here the base has no password to offer. The protection must stay switched on
        // nevertheless, because dropping it would turn the job into an open print.
        EXPECT_EQ(settingOf(devmodeOf(*ticket, usual), item), value);
        // The result tells the program that something is amiss, yet the ticket stays as it is: the
        // protection is kept and no password is written into it.
        EXPECT_EQ(provider_->ValidatePrintTicket(ticket.get()), S_PT_CONFLICT_RESOLVED);
        EXPECT_EQ(textOf(*ticket), text);

        // A model that can't protect it.
        setModel(otherPrinterName_, u"MORVA P 3100");
        // Opened after the model was changed, so that the handle belongs to a printer of the new
        // model.
        const HANDLE other = openPrinter(otherPrinterName_);
        ASSERT_EQ(bind(other), S_OK);
        DrvDevmode_S open = defaultDevmode(other);
        ULONG size = 0;
        DEVMODEW* output = nullptr;
        // A conversion can't tell the user that the protection is lost, so it fails instead of
        // returning an unprotected DEVMODE.
        EXPECT_EQ(provider_->ConvertPrintTicketToDevMode(ticket.get(), sizeof open, &open.dmPublic,
                                                         &size, &output),
                  E_FAIL);
        // The pointer is still null if the call failed as expected, and CoTaskMemFree accepts
        // that.
        CoTaskMemFree(output);
        // Validation may take the protection out, because its result reports the change. After
        // that the ticket has no conflict, and the conversion that failed above succeeds.
        EXPECT_EQ(provider_->ValidatePrintTicket(ticket.get()), S_PT_CONFLICT_RESOLVED);
        EXPECT_EQ(provider_->ValidatePrintTicket(ticket.get()), S_PT_NO_CONFLICT);
        devmodeOf(*ticket, open);
        // The provider goes back to the first printer before the other handle is closed, so it
        // isn't left bound to a closed one. The next protection also starts from this printer.
        ASSERT_EQ(bind(printer_), S_OK);
        ClosePrinter(other);
    }
}

TEST_F(PrintTicketTest, APaperOfOnesOwnHasItsSizeInTheTicket) {
    ASSERT_EQ(bind(printer_), S_OK);
    const auto ticket = makeDocument(ticketStart + std::string(R"(
        <psf:Feature name="k:PageMediaSize"><psf:Option name="k:CustomMediaSize"/></psf:Feature>
        <psf:Feature name="own:custompapersize_unit"><psf:Option name="own:mm"/></psf:Feature>
        <psf:ParameterInit name="k:PageMediaSizeMediaSizeWidth"><psf:Value>123400</psf:Value>
        </psf:ParameterInit>
        <psf:ParameterInit name="k:PageMediaSizeMediaSizeHeight"><psf:Value>234500</psf:Value>
        </psf:ParameterInit></psf:PrintTicket>)"));
    const DrvDevmode_S devmode = devmodeOf(*ticket, defaultDevmode(printer_));
    // DEVMODE lengths are in tenths of a millimetre, so 123400 micrometres give 1234, and the way
    // back must give 123400 again.
    EXPECT_EQ(devmode.dmPublic.dmPaperWidth, 1234);
    EXPECT_EQ(devmode.dmPublic.dmPaperLength, 2345);
    EXPECT_THAT(textOf(*ticketOf(devmode)),
                HasSubstr("<psf:ParameterInit name=\"psk:PageMediaSizeMediaSizeWidth\"><psf:Value "
                          "xsi:type=\"xsd:integer\">123400</psf:Value>"));
}

TEST_F(PrintTicketTest, AConflictIsResolvedAndTold) {
    ASSERT_EQ(bind(printer_), S_OK);
    const auto sound = ticketOf(defaultDevmode(printer_));
    const std::string before = textOf(*sound);
    EXPECT_EQ(provider_->ValidatePrintTicket(sound.get()), S_PT_NO_CONFLICT);
    EXPECT_EQ(textOf(*sound), before);

    // Labels have one printed side, and nobody prints as many.
    const auto ticket = makeDocument(ticketStart + std::string(R"(
        <psf:Feature name="k:PageMediaType"><psf:Option name="k:Label"/></psf:Feature>
        <psf:Feature name="k:JobDuplexAllDocumentsContiguously">
          <psf:Option name="k:TwoSidedLongEdge"/></psf:Feature>
        <psf:ParameterInit name="k:JobCopiesAllDocuments"><psf:Value>5000</psf:Value></psf:ParameterInit>
        </psf:PrintTicket>)"));
    // Both conflicts are resolved in one call: duplex on labels, and 5000 copies.
    EXPECT_EQ(provider_->ValidatePrintTicket(ticket.get()), S_PT_CONFLICT_RESOLVED);
    const std::string resolved = textOf(*ticket);
    EXPECT_THAT(resolved, HasSubstr("\"k:Label\""));
    // The paper is kept and the duplex setting gives way. The k prefix shows that the program's
    // own elements are changed in place and not replaced by newly named ones.
    EXPECT_THAT(resolved, HasSubstr("<psf:Option name=\"k:OneSided\"/>"));
    EXPECT_THAT(resolved, Not(HasSubstr("TwoSided")));
    EXPECT_THAT(resolved, Not(HasSubstr("5000")));
    // The ticket didn't name a paper size, so resolving the conflicts must not add one.
    EXPECT_THAT(resolved, Not(HasSubstr("PageMediaSize")));
    EXPECT_EQ(provider_->ValidatePrintTicket(ticket.get()), S_PT_NO_CONFLICT);
}

TEST_F(PrintTicketTest, WhatWasRemovedFromTheDeviceIsNoConflictWhileItIsNotInUse) {
    ASSERT_EQ(bind(printer_), S_OK);
    // A tray that isn't installed, for a cover that isn't printed.
    const auto ticket =
        ticketOf(withSettings(defaultDevmode(printer_), {{u"frontcover_inputtray", u"tray4"}}));
    // The setting has no effect while no front cover is printed, so it is left out of the ticket
    // and can't cause a conflict there.
    EXPECT_THAT(textOf(*ticket), Not(HasSubstr("tray4")));
    EXPECT_EQ(provider_->ValidatePrintTicket(ticket.get()), S_PT_NO_CONFLICT);
}

TEST_F(PrintTicketTest, AResolvedNumberStaysInTheTicketThatAllowsIt) {
    ASSERT_EQ(bind(printer_), S_OK);
    const auto ticket = makeDocument(ticketStart + std::string(R"(
        <psf:Feature name="own:reduceenlarge"><psf:Option name="own:zoom"/></psf:Feature>
        <psf:ParameterInit name="own:zoomvalue"><psf:Value>9999</psf:Value></psf:ParameterInit>
        </psf:PrintTicket>)"));
    EXPECT_EQ(provider_->ValidatePrintTicket(ticket.get()), S_PT_CONFLICT_RESOLVED);
    // The number out of range is replaced by 100 and not removed, and the zoom option that uses it
    // remains. The type attribute is new, since the value came without one.
    EXPECT_THAT(textOf(*ticket), HasSubstr("\"own:zoomvalue\"><psf:Value xsi:type=\"xsd:integer\">"
                                           "100</psf:Value>"));
}

TEST_F(PrintTicketTest, NamesOfOtherMakersKeepTheirMeaningBesideTheDriversOwn) {
    ASSERT_EQ(bind(printer_), S_OK);
    const DrvDevmode_S base = defaultDevmode(printer_);
    const auto saving = makeDocument(ticketStart + std::string(R"(
        <psf:Feature name="own:tonersaving"><psf:Option name="own:on"/></psf:Feature>
        </psf:PrintTicket>)"));
    // Toner saving is on here and off in the foreign ticket below, so the value read back shows
    // whose name was followed.
    DrvDevmode_S devmode = devmodeOf(*saving, base);
    const auto ticket = makeDocument(
        "<psf:PrintTicket version='1' xmlns:ns0000='http://other.example/keywords' "
        "xmlns:psf='http://schemas.microsoft.com/windows/2003/08/printing/printschemaframework'>"
        "<psf:Feature name='ns0000:tonersaving'><psf:Option name='ns0000:off'/></psf:Feature>"
        "</psf:PrintTicket>");
    // Writes into a document that already uses ns0000, the driver's usual prefix, for another
    // namespace. That binding has to survive, and the driver's names need a prefix that still
    // leads to their own namespace.
    ASSERT_EQ(
        provider_->ConvertDevModeToPrintTicket(sizeof devmode, &devmode.dmPublic, ticket.get()),
        S_OK);
    const std::string text = textOf(*ticket);
    EXPECT_THAT(text, HasSubstr("xmlns:ns0000=\"http://other.example/keywords\""));
    EXPECT_THAT(text, HasSubstr("\"http://schemas.morva.com/2007/printing/keywords\""));
    const DrvDevmode_S returned = devmodeOf(*ticket, base);
    // Makes sure that toner saving changes the DEVMODE at all. Without that difference the
    // comparison below would prove little.
    EXPECT_NE(std::memcmp(&returned, &base, sizeof base), 0);
    EXPECT_EQ(std::memcmp(&returned, &devmode, sizeof devmode), 0);
}

TEST_F(PrintTicketTest, NamesAreKnownByTheirNamespaces) {
    ASSERT_EQ(bind(printer_), S_OK);
    const DrvDevmode_S base = defaultDevmode(printer_);
    // Starts with the equals sign, so declare can put either a prefixed xmlns:a or the default
    // xmlns in front of it.
    constexpr char keywords[] =
        "='http://schemas.microsoft.com/windows/2003/08/printing/printschemakeywords'";
    const auto declare = [&](const std::string& name) { return " " + name + keywords; };
    const std::string other = " xmlns:a='http://other.example/keywords'";
    // A declaration on the feature hides one of the same prefix on the root. The prefix a is
    // therefore known in the fourth case, where the feature gives it the right namespace, and
    // unknown in the last, where the feature takes it away.
    const struct {
        std::string atRoot, atFeature, prefix;
        bool isKnown = true;
    } cases[] = {
        {declare("xmlns:psk") + declare("xmlns:a"), "", "psk:"},
        {declare("xmlns:psk") + declare("xmlns:a"), "", "a:"},
        {"", declare("xmlns:psk"), "psk:"},
        {other, declare("xmlns:a"), "a:"},
        {"", declare("xmlns"), ""},
        {declare("xmlns:a"), other, "a:", false},
    };
    for (const auto& [atRoot, atFeature, prefix, isKnown] : cases) {
        const auto ticket = makeDocument(
            "<f:PrintTicket version='1' "
            "xmlns:f='http://schemas.microsoft.com/windows/2003/08/printing/printschemaframework'" +
            atRoot + "><f:Feature name='" + prefix + "PageOrientation'" + atFeature +
            "><f:Option name='" + prefix + "Landscape'/></f:Feature><f:ParameterInit name='" +
            prefix + "JobCopiesAllDocuments'" + atFeature +
            "><f:Value>7</f:Value></f:ParameterInit></f:PrintTicket>");
        SCOPED_TRACE(textOf(*ticket));
        DrvDevmode_S devmode = devmodeOf(*ticket, base);
        // An unknown name is ignored and the defaults remain: portrait and one copy instead of
        // landscape and 7.
        EXPECT_EQ(devmode.dmPublic.dmOrientation, isKnown ? DMORIENT_LANDSCAPE : DMORIENT_PORTRAIT);
        EXPECT_EQ(devmode.dmPublic.dmCopies, isKnown ? 7 : 1);

        // What is written takes the place of what was there.
        devmode.dmPublic.dmOrientation = DMORIENT_PORTRAIT;
        ASSERT_EQ(
            provider_->ConvertDevModeToPrintTicket(sizeof devmode, &devmode.dmPublic, ticket.get()),
            S_OK);
        const std::string written = textOf(*ticket);
        const std::size_t first = written.find("PageOrientation\"");
        // The closing quote in the search keeps longer names out, and any prefix matches. A known
        // feature is replaced, so the name occurs once. An unknown one belongs to somebody else
        // and stays beside the driver's own, so it occurs twice.
        EXPECT_EQ(written.find("PageOrientation\"", first + 1) == written.npos, isKnown);
        EXPECT_EQ(devmodeOf(*ticket, base).dmPublic.dmOrientation, DMORIENT_PORTRAIT);
    }

    // As an earlier release left it, which had written the last one.
    const auto twice =
        makeDocument(ticketStart + choice("k:PageOrientation", "k:Portrait") +
                     choice("k:PageOrientation", "k:Landscape") + "</psf:PrintTicket>");
    // If a feature stands in the ticket twice, the later one counts: portrait followed by
    // landscape gives landscape.
    EXPECT_EQ(devmodeOf(*twice, base).dmPublic.dmOrientation, DMORIENT_LANDSCAPE);
}

TEST_F(PrintTicketTest, AUsedTicketHoldsTheNewSettingsAlone) {
    ASSERT_EQ(bind(printer_), S_OK);
    const DrvDevmode_S base = defaultDevmode(printer_);
    const auto settingsOf = [&](const std::string& parts) {
        return devmodeOf(*makeDocument(ticketStart + parts + "</psf:PrintTicket>"), base);
    };
    // The three sets share little, so remains of one are noticed in another: the defaults, a
    // custom paper with free texts, and four pages per sheet with a nested direction.
    const DrvDevmode_S settings[] = {base, settingsOf(R"(
            <psf:Feature name="k:PageMediaSize"><psf:Option name="k:CustomMediaSize"/></psf:Feature>
            <psf:ParameterInit name="k:PageMediaSizeMediaSizeWidth"><psf:Value>123400</psf:Value>
            </psf:ParameterInit>
            <psf:Feature name="own:preventioncopypattern"><psf:Option name="own:on"/></psf:Feature>
            <psf:Feature name="own:chapterpages"><psf:Option name="own:on"/></psf:Feature>
            <psf:ParameterInit name="own:chapterpages_setting">
            <psf:Value>3:leadchapterpage:;</psf:Value></psf:ParameterInit>
            <psf:ParameterInit name="own:drvpreventioncopypattern_text">
            <psf:Value> Jörg &amp; "S'山" </psf:Value></psf:ParameterInit>)"),
                                     settingsOf(R"(
            <psf:Feature name="k:JobNUpAllDocumentsContiguously"><psf:Option>
            <psf:ScoredProperty name="k:PagesPerSheet"><psf:Value>4</psf:Value></psf:ScoredProperty>
            </psf:Option><psf:Feature name="k:PresentationDirection"><psf:Option name="k:BottomLeft"/>
            </psf:Feature></psf:Feature>)")};
    // The blanks at both ends belong to the text and must survive, as must the characters outside
    // ASCII.
    EXPECT_THAT(textOf(*ticketOf(settings[1])), HasSubstr("> Jörg &amp; \"S'山\" <"));
    EXPECT_THAT(textOf(*ticketOf(settings[1])), HasSubstr(">3:leadchapterpage:;<"));
    const auto used = makeDocument();
    // This order passes through each of the six changes between two different sets, such as 1 to 0
    // and 2 to 0. An element that one set leaves behind would alter the next DEVMODE read back.
    for (const std::size_t index : {0, 1, 2, 1, 0, 2, 0}) {
        DrvDevmode_S devmode = settings[index];
        ASSERT_EQ(
            provider_->ConvertDevModeToPrintTicket(sizeof devmode, &devmode.dmPublic, used.get()),
            S_OK);
        const DrvDevmode_S returned = devmodeOf(*used, base);
        EXPECT_EQ(std::memcmp(&returned, &devmode, sizeof devmode), 0) << index;
    }
}

TEST_F(PrintTicketTest, CapabilitiesListWhatTheModelAllows) {
    ASSERT_EQ(bind(printer_), S_OK);
    const std::string text = capabilitiesFor(nullptr);
    EXPECT_THAT(text, HasSubstr("<psf:PrintCapabilities "));
    // The copies appear as a ParameterDef because capabilities describe the number, where a ticket
    // gives its value in a ParameterInit.
    for (const char* present : {"psk:ISOA3", "psk:CustomMediaSize", "ns0000:tray2",
                                "psk:TwoSidedLongEdge", "psk:Collated", "psk:PageImageableSize",
                                "<psf:ParameterDef name=\"psk:JobCopiesAllDocuments\">"})
        EXPECT_THAT(text, HasSubstr(present));
    // Neither what isn't installed nor what belongs to the driver itself.
    for (const char* absent : {"ns0000:tray4", "psk:StapleTopLeft", "emfspool", "password"})
        EXPECT_THAT(text, Not(HasSubstr(absent)));
}

TEST_F(PrintTicketTest, CapabilitiesAreThoseOfTheTicket) {
    ASSERT_EQ(bind(printer_), S_OK);
    const auto ticket = makeDocument(ticketStart + choice("k:PageMediaSize", "k:ISOA4") +
                                     choice("k:PageOrientation", "k:Landscape") +
                                     choice("k:PageMediaType", "k:Label") + "</psf:PrintTicket>");
    const std::string text = capabilitiesFor(ticket.get());
    // Width and height are joined into one string, so the search also demands that the height
    // directly follows the width.
    const auto lengths = [](const char* name, int width, int height) {
        const auto property = [&](const char* side, int length) {
            return "<psf:Property name=\"psk:" + std::string(name) + side +
                   "\"><psf:Value xsi:type=\"xsd:integer\">" + std::to_string(length) +
                   "</psf:Value></psf:Property>";
        };
        return property("Width", width) + property("Height", height);
    };
    // A4 is 210 by 297 mm, and landscape swaps the two lengths. The printable extent is 8400
    // micrometres smaller each way: 297000 gives 288600 and 210000 gives 201600.
    EXPECT_THAT(text, HasSubstr(lengths("ImageableSize", 297000, 210000)));
    EXPECT_THAT(text, HasSubstr(lengths("Extent", 288600, 201600)));
    // Labels have one printed side.
    EXPECT_THAT(text, HasSubstr("<psf:Option name=\"psk:OneSided\">"));
    // What the ticket's other settings rule out stays in the list and is marked as constrained. A
    // tray that isn't installed is absent altogether.
    EXPECT_THAT(text, HasSubstr("<psf:Option name=\"psk:TwoSidedLongEdge\" "
                                "constrained=\"psk:PrintTicketSettings\">"));
    EXPECT_THAT(text, Not(HasSubstr("ns0000:tray4")));
    // The custom size refers to its lengths before anybody chooses it.
    for (const char* side : {"Width", "Height"}) {
        const std::size_t definition =
            text.find("<psf:ParameterDef name=\"psk:PageMediaSizeMediaSize" + std::string(side));
        ASSERT_NE(definition, text.npos);
        // The word has to stand inside this very definition. If it is missing, find returns npos,
        // which is not less than the position of the closing tag, so the check fails.
        EXPECT_LT(text.find("psk:Conditional", definition),
                  text.find("</psf:ParameterDef>", definition));
    }
}

TEST_F(PrintTicketTest, TheModuleGoesAlsoAfterScripts) {
    ASSERT_EQ(bind(printer_), S_OK);
    // Makes the module do real work first, so that whatever it loads or keeps for a conversion is
    // there when it has to go.
    ticketOf(defaultDevmode(printer_));
    provider_.reset();
    // Undoes the single LoadLibraryW of the fixture. The module leaves the process if nothing else
    // holds a reference to it.
    FreeLibrary(module_);
    // Lists the files mapped into the process, so the module's name is missing from it once the
    // module is really unloaded.
    std::ifstream maps("/proc/self/maps");
    EXPECT_THAT((std::string{std::istreambuf_iterator<char>(maps), {}}),
                Not(HasSubstr("lumbexui.dll")));
    // The destructors still call into module_ and free it, and they expect a provider, so both are
    // restored.
    module_ = LoadLibraryW((getModuleFolder(nullptr) + u"lumbexui.dll").c_str());
    provider_ = createTicketProvider(module_);
}

// A ticket that asks for the option of that number of every feature, or its last one, and for the
// largest numbers.
std::string wishFor(const std::string& capabilities, std::size_t number) {
    std::string ticket;
    // Returns the next quoted text after the position, which is the value of the name attribute
    // when the position is that of a tag.
    const auto attributeAfter = [&](std::size_t position) {
        const std::size_t start = capabilities.find('"', position) + 1;
        return capabilities.substr(start, capabilities.find('"', start) - start);
    };
    constexpr std::string_view feature = "<psf:Feature name=";
    constexpr std::string_view option = "<psf:Option name=";
    for (std::size_t at = 0; (at = capabilities.find(feature, at)) != std::string::npos; ++at) {
        const std::size_t end = capabilities.find("</psf:Feature>", at);
        std::string wished;
        std::size_t next = at;
        // Stops at the end of the feature and keeps the last option found. With three options,
        // number 0 takes the first, and number 5 takes the third.
        for (std::size_t count = 0; count <= number; ++count) {
            next = capabilities.find(option, next + 1);
            if (next > end)
                break;
            wished = attributeAfter(next);
        }
        if (!wished.empty())
            ticket += "<psf:Feature name='" + attributeAfter(at) + "'><psf:Option name='" + wished +
                      "'/></psf:Feature>";
    }
    // Takes over the namespace declarations of the capabilities, since the copied names use their
    // prefixes and would mean nothing without them.
    return "<psf:PrintTicket version='1'" +
           capabilities.substr(
               capabilities.find(" xmlns:psf"),
               capabilities.find(" version=\"1\">") - capabilities.find(" xmlns:psf")) +
           ">" + ticket +
           "<psf:ParameterInit name='psk:JobCopiesAllDocuments'><psf:Value>99</psf:Value>"
           "</psf:ParameterInit></psf:PrintTicket>";
}

TEST_F(PrintTicketTest, EveryFeatureComesBackFromATicket) {
    for (const char16_t* model : {u"MORVA M 4520MF", u"MORVA P 3100", u"MORVA Sample"}) {
        setModel(printerName_, model);
        // Opened anew for each model, after the model has been set.
        const HANDLE printer = openPrinter(printerName_);
        ASSERT_EQ(bind(printer), S_OK);
        const DrvDevmode_S base = defaultDevmode(printer);
        const std::string capabilities = capabilitiesFor(nullptr);
        // The small numbers vary the short lists, and the large ones reach far into the long lists
        // while short ones stay at their last option.
        for (const std::size_t number : {0, 1, 2, 3, 5, 8, 13, 18}) {
            const std::string wish = wishFor(capabilities, number);
            const DrvDevmode_S wished = devmodeOf(*makeDocument(wish), base);
            EXPECT_NE(std::memcmp(&wished, &base, sizeof base), 0);
            const auto ticket = ticketOf(wished);
            // Starts from base again, so each difference between wished and base must have been
            // carried by the ticket.
            const DrvDevmode_S returned = devmodeOf(*ticket, base);
            EXPECT_EQ(std::memcmp(&returned, &wished, sizeof wished), 0)
                << wideToUtf8(model) << number << textOf(*ticket) << textOf(*ticketOf(returned));
            // Only passwords are never there.
            const std::string text = textOf(*ticket);
            // The wishes can switch a protection on but bring no password, so validation reports
            // such a ticket and still leaves its text unchanged.
            const bool isProtected =
                text.find("\"ns0000:lockedprint\"") != text.npos ||
                text.find("pdldataencrypt\"><psf:Option name=\"ns0000:on") != text.npos;
            EXPECT_EQ(provider_->ValidatePrintTicket(ticket.get()),
                      isProtected ? S_PT_CONFLICT_RESOLVED : S_PT_NO_CONFLICT);
            EXPECT_EQ(textOf(*ticket), text);
        }
        ClosePrinter(printer);
    }
}

}  // namespace
