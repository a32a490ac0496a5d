/*
 * Checks how single capabilities are worked out from a model's options, ranges and values, with
 * fakes in place of the device data and the wordings. Each question builds a new handler, so
 * whatever a test changes in the factory's device shows in the next answer. The factory gives the
 * handler meta data that reads this shared device, and a validation that leaves the items alone.
 * Some answers depend on the printer's stored data instead, which tests write through the
 * printer's handle. When a test ends, the fixture checks that the device has got back everything
 * it lent.
 */
#include "entry/capabilities/device_capability_handler.h"

#include <gmock/gmock.h>
#include <libloaderapi.h>
#include <winreg.h>
#include <winspool.h>

#include <array>
#include <cstring>

#include "support/fake_caps_db.h"
#include "support/fake_meta_data.h"
#include "support/fake_wordings.h"
#include "support/platform_test.h"
#include "support/test_printer.h"

namespace {

using testing::ElementsAre;

// Names an option by itself, and a long one by a text that is too long for every field.
class Wordings : public FakeWordings {
public:
    // The result is a bare pointer, so it must point to text that outlives the call: either the
    // caller's own option or the member longText_.
    const WCHAR* getElementWording(const WCHAR*, const WCHAR* option, DWORD) override {
        return std::u16string_view(option) == u"long" ? longText_.c_str() : option;
    }
    bool removeEwzArchive() override { return true; }

private:
    // 80 characters don't fit the 64 of a paper name, so such a name has to be cut to 63 and a
    // terminating null.
    std::u16string longText_ = std::u16string(80, u'x');
};

// Leaves the items as the test has set them.
class NoValidation : public ValidationIF {
public:
    // Success is reported but the target stays as it was, so a test can't expect settings in it.
    bool convert(const DEVMODEW*, DrvDevmode_S*) override { return true; }
    bool deserialize(const DEVMODEW*, DrvDevmode_S*) override { return true; }
    bool serialize() override { return true; }
    bool serializeUpgrade() override { return true; }
    bool resetToDefault(DrvDevmode_S*) override { return true; }
    void useJobcodeStream() override {}
    void useRegistoryStream() override {}
    void beginChanges() override {}
    const DEVMODEW& publicFields() const override { return fields_; }
    void writeForEverybody() override {}
    void usePluginStream() override {}
    void skipJobcodeStream() override {}
    void skipRegistoryStream() override {}
    void skipPluginStream() override {}

private:
    DEVMODEW fields_{};
};

// Hands out the fakes and keeps the device and wordings they share. The meta data gets plain
// pointers to both, so the factory has to outlive it.
class Factory : public ComponentFactoryIF {
public:
    FakeCapsDB device;
    // While this is false createMetaData throws, and the handler has to manage with what it knows
    // without any settings.
    bool works = true;

    std::unique_ptr<MetaDataIF> createMetaData() override {
        if (!works)
            throw std::runtime_error("Bad Allocation : MetaDataIF.");
        return std::make_unique<FakeMetaData>(&device, &wordings_);
    }
    std::unique_ptr<GuiIF> createGui(MetaDataIF*, LiteDelegateIF*) override { return nullptr; }
    std::unique_ptr<ValidationIF> createValidation(MetaDataIF*, TraceLogger*) override {
        return std::make_unique<NoValidation>();
    }
    std::unique_ptr<PrivateInformationUIInterface> createPrivateInformationUI() override {
        return nullptr;
    }

private:
    Wordings wordings_;
};

class DeviceCapabilityHandlerTest : public PlatformTest {
protected:
    static constexpr DWORD noAnswer = MAXDWORD;

    DeviceCapabilityHandlerTest() {
        addTestPrinter(u"Office", u"Driver");
        // The printer has to exist before a handle to it can be created.
        printer_ = PrinterHandle::create(u"Office", 1, 0);
        // A paper has a name, its numbers and an optional mark. The four cover a plain paper, one
        // that the mark keeps out of the paper lists, one without a number and one without a name.
        factory_.device.options[u"documentsize"] = {
            {u"a4", {u"9"}}, {u"letter", {u"1"}, true}, {u"long", {}}, {u"", {u"13"}}};
        factory_.device.options[u"standardpages_inputtray"] = {{u"auto", {u"1"}},
                                                               {u"tray", {u"7"}}};
        factory_.device.options[u"standardpages_mediatype"] = {{u"plain", {u"2"}},
                                                               {u"thick", {u"5"}}};
    }
    // The body runs before the members are destroyed, so factory_ can still be read here. A count
    // other than 0 means that something borrowed from the device wasn't returned.
    ~DeviceCapabilityHandlerTest() override { EXPECT_EQ(factory_.device.lent, 0); }

    DeviceCapabilityHandler::Answer ask(WORD index, bool withOutput = true) {
        const PrinterEnvironment environment{GetModuleHandleW(nullptr), nullptr, printer_.get()};
        return DeviceCapabilityHandler(environment, factory_, nullptr).query(index, withOutput);
    }
    // Turns a missing answer into noAnswer, so that a table of expected numbers can hold both
    // kinds.
    DWORD number(WORD index) {
        const auto answer = ask(index);
        return answer ? answer->result : noAnswer;
    }
    // The answer's list, which holds as many elements as the answer says.
    template <class Element>
    std::vector<Element> list(WORD index) {
        const auto answer = ask(index);
        if (!answer)
            return {};
        EXPECT_EQ(answer->list.size(), answer->result * sizeof(Element));
        std::vector<Element> elements(answer->result);
        std::memcpy(elements.data(), answer->list.data(), answer->list.size());
        return elements;
    }
    // Each name is read up to its first null, so this works only for lists whose fields are 64
    // characters wide and terminated.
    std::vector<std::u16string> papers(WORD index) {
        std::vector<std::u16string> names;
        for (const auto& field : list<std::array<WCHAR, 64>>(index))
            names.emplace_back(field.data());
        return names;
    }
    // The name joins scope and value with "::", and the size counts bytes, including the
    // terminating null of a string.
    void setPrinterData(const WCHAR* name, DWORD type, const void* data, std::size_t size) {
        SetPrinterDataW(printer_->getHandle(), name, type, static_cast<const BYTE*>(data),
                        static_cast<DWORD>(size));
    }

    std::unique_ptr<PrinterHandle> printer_;
    Factory factory_;
};

TEST_F(DeviceCapabilityHandlerTest, ListsBelongTogetherElementByElement) {
    // a4 gives 9, the paper without a number gives 0 and the nameless one 13. The names come in
    // the same order, so a program can pair the lists by position, and a gap in one must not shift
    // the others.
    EXPECT_THAT(list<WORD>(DC_PAPERS), ElementsAre(9, 0, 13));
    EXPECT_THAT(papers(DC_PAPERNAMES), ElementsAre(u"a4", std::u16string(63, u'x'), u""));
    factory_.device.options[u"documentsize"].push_back({u"roll", {u"9x"}});
    // "9x" isn't a whole number, and the question throws instead of taking the 9.
    EXPECT_THROW(ask(DC_PAPERS), std::exception);
}

TEST_F(DeviceCapabilityHandlerTest, MediaTypesCanBeBins) {
    EXPECT_THAT(list<WORD>(DC_BINS), ElementsAre(1, 7));
    EXPECT_FALSE(ask(DC_MEDIATYPES));
    factory_.device.values[u"devicecapabilities_mediatypeasbinsupport"] = u"on";
    // Next to trays the media types are told with 1000 added, so 2 becomes 1002 and can't be
    // mistaken for a tray's number.
    EXPECT_THAT(list<WORD>(DC_BINS), ElementsAre(1, 7, 1002, 1005));
    EXPECT_EQ(number(DC_BINNAMES), 4u);
    EXPECT_THAT(list<DWORD>(DC_MEDIATYPES), ElementsAre(2, 5));
    EXPECT_THAT(papers(DC_MEDIATYPENAMES), ElementsAre(u"plain", u"thick"));
    factory_.device.options.erase(u"standardpages_inputtray");
    // Without trays there is nothing to tell them apart from, and the media types keep their own
    // numbers.
    EXPECT_THAT(list<WORD>(DC_BINS), ElementsAre(2, 5));
}

TEST_F(DeviceCapabilityHandlerTest, PapersInTheTraysAreListedOnce) {
    // a4 is in two trays but listed once. The unspecified tray and the one without a paper add
    // nothing. letter is listed although its mark keeps it out of DC_PAPERS.
    factory_.device.values[u"papersettings_list"] =
        u"tray1:a4;tray2:a4;tray3:unspecified;tray4;tray5:letter;";
    EXPECT_THAT(papers(DC_MEDIAREADY), ElementsAre(u"a4", u"letter"));
}

TEST_F(DeviceCapabilityHandlerTest, ExtentsFitTheirWords) {
    factory_.device.ranges[u"custompapersize_width_mm"] = {0, 900, 40000, 1, 1};
    // One side alone makes no extent, so there is no answer until the length has a range too.
    EXPECT_FALSE(ask(DC_MAXEXTENT));
    factory_.device.ranges[u"custompapersize_length_mm"] = {0, 0x18000, 120, 1, 1};
    // The width is in the low word and the length in the high word. A greatest width of 40000 is
    // told as 32767, the most a signed word holds, while a length of 120 fits as it is.
    EXPECT_EQ(number(DC_MAXEXTENT), 120u << 16 | 32767);
    EXPECT_EQ(number(DC_MINEXTENT), 0x8000u << 16 | 900);
}

TEST_F(DeviceCapabilityHandlerTest, WithoutSettings) {
    factory_.works = false;
    // What rests on the settings has no answer, but duplex and collate are told as 0, which means
    // not supported. The size of the public DEVMODEW, 220, and other fixed numbers need no
    // settings.
    const std::pair<WORD, DWORD> answers[] = {
        {DC_FIELDS, noAnswer}, {DC_PAPERS, noAnswer},   {DC_PAPERSIZE, noAnswer},
        {DC_DRIVER, noAnswer}, {DC_COPIES, noAnswer},   {DC_PAPERNAMES, noAnswer},
        {DC_DUPLEX, 0},        {DC_COLLATE, 0},         {DC_COLORDEVICE, noAnswer},
        {DC_SIZE, 220},        {DC_EXTRA, 4620},        {DC_VERSION, 0x401},
        {DC_TRUETYPE, 2},      {DC_ORIENTATION, 90},    {DC_MEDIAREADY, noAnswer},
        {DC_NUP, noAnswer},    {DC_PRINTRATE, noAnswer}};
    for (const auto& [index, answer] : answers)
        EXPECT_EQ(number(index), answer) << index;
    factory_.works = true;
    // The failures above leave nothing behind, since the next handler asks the factory for new
    // meta data.
    EXPECT_EQ(number(DC_COLORDEVICE), 1u);
    EXPECT_EQ(number(0), noAnswer);
    EXPECT_EQ(number(36), noAnswer);
}

TEST_F(DeviceCapabilityHandlerTest, ModelDataForOutsideTools) {
    // Use this only for an index that has an answer, because it reads the list up to its null and
    // an empty list has none.
    const auto text = [&](WORD index) { return std::string(list<char>(index).data()); };
    const auto setLanguage = [&](std::u16string name) {
        // The size is in bytes with the null, so "RPCS" takes (4 + 1) * 2 = 10.
        setPrinterData(u"common_scope::PDL", REG_SZ, name.c_str(), (name.size() + 1) * 2);
    };
    const auto setDriverType = [&](DWORD type) {
        setPrinterData(u"common_scope::DriverType", REG_DWORD, &type, sizeof type);
    };
    // Two things decide here, the driver type and the language. Each of the first two questions
    // has just one of them wrong, so neither can hide behind the other.
    setDriverType(2);
    setLanguage(u"RPCS");
    EXPECT_FALSE(ask(DC_EXTENDEDMODEL));
    setLanguage(u"PCLXL");
    setDriverType(1);
    EXPECT_FALSE(ask(DC_EXTENDEDMODEL));
    setDriverType(2);
    setLanguage(u"PostScript");
    // In a raw string both backslashes are real characters, as JSON escapes each one in a path.
    // "Driver" is the driver name given to addTestPrinter.
    const std::string path = R"(C:\\ProgramData\\MORVA_DRV\\Driver\\_common\\extraw.)";
    EXPECT_EQ(text(DC_EXTENDEDMODEL), R"({ "ext_model_version" : "1.0", "ext_model_type" : "ps", )"
                                      R"("psd_version" : [ "1.2" ], "ext_model_input_extpsz" : ")" +
                                          path + R"(psz","ext_model_input_extcfz" : ")" + path +
                                          R"(cfz","ext_wording_input_extewz" : ")" + path +
                                          R"(ewz"})");

    factory_.device.model = u"A \"4\"";
    // "new" has no version and is left out of the result. The quotes in the model's name and the
    // slash in "b/w" have to come back escaped.
    factory_.device.options[u"core_modelselection"] = {
        {u"auto", {u"1.0"}}, {u"new", {}}, {u"b/w", {u"2.1"}}};
    EXPECT_EQ(text(DC_MODELSELECTION),
              R"({ "current_model" : "A \"4\"", "core_modelselection" : )"
              R"({ "auto" : { "psd_release_version" : "1.0" },)"
              R"( "b\/w" : { "psd_release_version" : "2.1" }}, "ext_modelselection" : {}})");

    // Only asked whether it could be done.
    EXPECT_EQ(ask(DC_INSTALLEXTENDEDWORDING, false)->list.size(), 0u);
    // With an output the list is filled: the result is 2, for two bytes, where the question before
    // gave an empty list.
    EXPECT_THAT(list<BYTE>(DC_INSTALLEXTENDEDWORDING), ElementsAre(1, 0));
    EXPECT_FALSE(ask(DC_INSTALLEXTENDEDMODEL));
}

}  // namespace
