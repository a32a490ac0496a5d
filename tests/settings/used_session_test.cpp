// A thread's session serves one DEVMODE after the other. None may show in the answer to the next.
#include <gmock/gmock.h>
#include <platform/control.h>

#include <cstring>
#include <thread>

#include "devmode/record/devmode_access.h"
#include "devmode/record/installed_settings.h"
#include "foundation/storage/compressed_blob.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/text/text_conversion.h"
#include "random_user.h"
#include "services/record/stream_access.h"
#include "settings_fixture.h"

namespace {

class UsedSessionTest : public SettingsTest {
protected:
    struct Answer {
        LONG result;
        DrvDevmode_S devmode;
    };

    Answer ask(const DEVMODEW* input) {
        Answer answer{};
        answer.result = documentProperties(printer_, input, &answer.devmode,
                                           input ? DM_IN_BUFFER | DM_OUT_BUFFER : DM_OUT_BUFFER);
        return answer;
    }
    Answer askInFreshThread(const DEVMODEW* input) {
        Answer answer;
        std::thread([&] { answer = ask(input); }).join();
        return answer;
    }

    // Names the first difference, as the bytes tell nobody anything.
    void expectSameAnswer(const DEVMODEW* input) {
        const Answer used = ask(input);
        const Answer fresh = askInFreshThread(input);
        EXPECT_EQ(used.result, fresh.result);
        EXPECT_EQ(fresh.result, IDOK);
        if (std::memcmp(&used.devmode, &fresh.devmode, drvDevmodeSize) == 0)
            return;
        OpenedSettings one = open(), other = open();
        one.validation().deserialize(&used.devmode.dmPublic, nullptr);
        other.validation().deserialize(&fresh.devmode.dmPublic, nullptr);
        for (const std::u16string& item : one.devmodeItems())
            EXPECT_EQ(one.value(item.c_str()), other.value(item.c_str())) << wideToUtf8(item);
        ADD_FAILURE() << "a used session answers another DEVMODE";
    }

    // As the printer's properties store it, for all programs.
    void installOption(RandomUser& user) {
        OpenedSettings settings = open();
        settings.validation().useRegistoryStream();
        settings.validation().deserialize(nullptr, nullptr);
        user.changeSome(settings, {u"acc_tray3", u"acc_bridgeunit", u"finisher"});
        EXPECT_TRUE(settings.validation().serialize());
    }
};

// A document as a user of the driver leaves it.
DrvDevmode_S makeDocument(RandomUser& user, OpenedSettings& settings) {
    DrvDevmode_S devmode;
    settings.validation().resetToDefault(&devmode);
    user.changeSome(settings, settings.devmodeItems());
    settings.validation().serialize();
    return devmode;
}

// The same, from a program that keeps a few settings only.
DrvDevmode_S keepSomeItems(RandomUser& user, OpenedSettings& settings, DrvDevmode_S devmode) {
    Bytes stream;
    compressBuffer({'{', '}'}, stream);
    {
        const auto document = StreamAccess::create(stream);
        for (const std::u16string& item : settings.devmodeItems()) {
            if (user.pick(4) == 0)
                document->setValue(item, settings.value(item.c_str()));
        }
    }
    std::ranges::fill(devmode.core, BYTE(0));
    std::ranges::copy(stream, devmode.core);
    signDevmode(devmode);
    return devmode;
}

// What another driver's application knows.
DEVMODEW makeForeign(RandomUser& user, const DrvDevmode_S& devmode) {
    DEVMODEW foreign = devmode.dmPublic;
    foreign.dmDriverExtra = 0;
    foreign.dmFields = static_cast<DWORD>(user.pick(0x10000));
    return foreign;
}

}  // namespace

TEST_F(UsedSessionTest, AnswersLikeAFreshOne) {
    for (unsigned seed = 1; seed <= 40 && !HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        RandomUser user(seed);
        OpenedSettings settings = open();
        const DrvDevmode_S document = makeDocument(user, settings);
        expectSameAnswer(&document.dmPublic);
        expectSameAnswer(nullptr);
        const DrvDevmode_S partly = keepSomeItems(user, settings, document);
        expectSameAnswer(&partly.dmPublic);
        const DEVMODEW foreign = makeForeign(user, document);
        expectSameAnswer(&foreign);
        if (user.pick(4) == 0)
            installOption(user);
        if (user.pick(8) == 0)
            setPrinterDevmode(printerName_, makeDocument(user, settings).dmPublic);
        if (user.pick(8) == 0)
            setModel(printerName_, user.pick(2) ? u"MORVA M 4520MF" : u"MORVA Sample");
    }
}

// The spooler's threads work for one user after the other.
TEST_F(UsedSessionTest, TheAdministratorsRulesHoldForEachUser) {
    ask(nullptr);
    constexpr std::string_view customisation =
        R"(<rcf version="1.0"><featurelock><item name="username" fixvalue="@loginname"/>)"
        R"(</featurelock></rcf>)";
    PrinterDataStore(PrinterHandle::create(printerName_.c_str(), 1, 0).get(), nullptr)
        .setBytes(u"UI_Customize", {customisation.begin(), customisation.end()}, u"capsdb_scope");
    for (const char16_t* const user : {u"anna", u"bert"}) {
        platform::setProcessUser(user);
        expectSameAnswer(nullptr);
    }
}

TEST_F(UsedSessionTest, TheAdministratorsLocksHoldForDocumentsMadeBefore) {
    const DrvDevmode_S document = defaultDevmode(printer_);
    constexpr std::string_view customisation =
        R"(<rcf version="1.0"><featurelock><item name="watermark" fixvalue="confidential"/>)"
        R"(</featurelock></rcf>)";
    PrinterDataStore(PrinterHandle::create(printerName_.c_str(), 1, 0).get(), nullptr)
        .setBytes(u"UI_Customize", {customisation.begin(), customisation.end()}, u"capsdb_scope");
    setDirectory(printerName_, u"office");
    ASSERT_TRUE(addInstalledSettings(open().environment(), *Encrypt::create(module_),
                                     {{u"username", u"Karl"}}));
    EXPECT_EQ(ask(nullptr).result, IDOK);
    const Answer answer = ask(&document.dmPublic);
    ASSERT_EQ(answer.result, IDOK);
    EXPECT_EQ(DevmodeAccess::create(&answer.devmode.dmPublic)->getValue(u"watermark"),
              u"confidential");
}

// A database of an earlier release can't restore its values: the model is opened anew.
TEST_F(UsedSessionTest, EarlierDatabasesKeepNothingEither) {
    CriticalSection lock;
    lock.initialize();
    const auto printer = PrinterHandle::create(printerName_.c_str(), 1, 0);
    const DriverContext context(conversionCall);
    const auto binding = CapsDBDll::create(module_);
    binding->CDB_RestoreOpenedValues = nullptr;
    {
        const auto capsDB =
            CapsDB::create({module_, &lock, printer.get()}, binding.get(), &context, nullptr);
        ASSERT_TRUE(capsDB->SetItemCurrentValue(u"copies", u"7", 0));
        capsDB->RestoreOpenedValues();
        EXPECT_EQ(getItemCurrentValueString(capsDB.get(), u"copies"), u"1");
    }
    lock.destroy();
}
