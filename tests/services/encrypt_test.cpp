#include "services/job_codes/encrypt.h"

#include <libloaderapi.h>

#include <algorithm>

#include "foundation/files/locked_files.h"
#include "job_code_stand_in.h"
#include "support/platform_test.h"

namespace {

struct TestBuffer : StreamBuffer {
    explicit TestBuffer(std::string_view text = "")
        : StreamBuffer([](DWORD count) { return new BYTE[count]; },
                       [](BYTE* block) { delete[] block; }) {
        if (text.empty())
            return;
        resize(static_cast<DWORD>(text.size()));
        std::copy(text.begin(), text.end(), data());
    }
    std::string text() const { return {data(), data() + size()}; }
};

std::string turned(std::string text) {
    std::transform(text.begin(), text.end(), text.begin(), JobCodeStandIn::turned);
    return text;
}

constexpr DWORD newestInterface = 0x184;
constexpr DWORD noInterface = 0;

class EncryptTest : public PlatformTest {
protected:
    EncryptTest() {
        platform::setProgramPath(u"C:\\lumbexui.dll");
        writeIni("JobCode_StorageKey=AAECAwQFBgcICQoLDA0O\r\n");
    }
    static void writeIni(const std::string& values) {
        const std::string text = "[common_scope]\r\n" + values;
        writeFileLocked(u"C:\\lumbexcl.ini", Bytes(text.begin(), text.end()));
    }

    const std::u16string modulePath_ = u"C:\\lumbecjc.dll";
    std::unique_ptr<Encrypt> encrypt_ = Encrypt::create(GetModuleHandleW(nullptr));
    TestBuffer output_{"before"};
};

struct Operation {
    const char* name;
    std::function<bool(Encrypt&, StreamBuffer& output)> run;
    // 0 where the older modules have none.
    DWORD kind, exportsKind;
    DWORD infoType, exportsInfoType;
    // What is left in an output when there is no result.
    const char* afterFailure = "";
};

const TestBuffer input("code");
const TestBuffer key("key");
const TestBuffer value("value");
const std::string partOne = "12345678";
const std::string partTwo = "1234567";

const BYTE* bytes(const std::string& text) {
    return reinterpret_cast<const BYTE*>(text.data());
}

const Operation operations[] = {
    {"translateText", [](auto& e, auto& o) { return e.translateText("code", o); }, 4, 2, 0, 0,
     "before"},
    {"translateTextPlain", [](auto& e, auto& o) { return e.translateTextPlain("code", o); }, 6, 0,
     0, 0, "before"},
    {"translateWithUserKey",
     [](auto& e, auto& o) { return e.translateWithUserKey(u"user", "code", u"key", o); }, 2, 1,
     0x100, 2, "before"},
    {"translateWithUserKeyAes",
     [](auto& e, auto& o) { return e.translateWithUserKeyAes(u"user", "code", u"key", o); }, 8, 0,
     0x103, 0, "before"},
    {"translateWithUserKeyBytes",
     [](auto& e, auto& o) {
         return e.translateWithUserKeyBytes(bytes(partOne), 8, "code", bytes(partTwo), 7, o);
     },
     8, 0, 0x104, 0, "before"},
    {"encodeWithKey",
     [](auto& e, auto& o) {
         e.encodeWithKey(input, bytes(partOne), bytes(partTwo), o);
         return o.size() != 0;
     },
     3, 3, 0x101, 3},
    {"decodeWithKey",
     [](auto& e, auto& o) {
         e.decodeWithKey(input, bytes(partOne), bytes(partTwo), o);
         return o.size() != 0;
     },
     0x103, 0x103, 0x101, 3},
    {"encodeFixed",
     [](auto& e, auto& o) {
         e.encodeFixed(input, o);
         return o.size() != 0;
     },
     3, 3, 0x101, 3},
    {"decodeFixed",
     [](auto& e, auto& o) {
         e.decodeFixed(input, o);
         return o.size() != 0;
     },
     0x103, 0x103, 0x101, 3},
    {"translateWithKeys",
     [](auto& e, auto& o) {
         e.translateWithKeys(input, key, value, o);
         return o.size() != 0;
     },
     7, 0, 0x102, 0},
};

TEST_F(EncryptTest, TheModuleIsAskedInItsOwnTerms) {
    for (const DWORD interfaceId : {newestInterface, noInterface})
        for (const Operation& operation : operations) {
            SCOPED_TRACE(std::string(operation.name) + (interfaceId ? "" : " by exports"));
            JobCodeStandIn module(modulePath_, interfaceId);
            const DWORD kind = interfaceId ? operation.kind : operation.exportsKind;
            const bool isKnown = kind != 0;
            EXPECT_EQ(operation.run(*encrypt_, output_), isKnown);
            EXPECT_EQ(module.kinds, isKnown ? std::vector{kind} : std::vector<DWORD>());
            EXPECT_EQ(module.infoType,
                      interfaceId ? operation.infoType : operation.exportsInfoType);
            EXPECT_EQ(module.translators, 0);
            EXPECT_TRUE(!isKnown || output_.text() == turned("code"));
            encrypt_ = Encrypt::create(GetModuleHandleW(nullptr));
            EXPECT_EQ(module.interfaces, 0);
        }
}

TEST_F(EncryptTest, AFailureLeavesNoHalfResult) {
    for (const Operation& operation : operations) {
        SCOPED_TRACE(operation.name);
        const auto expectFailure = [&](const std::string& expected) {
            TestBuffer output("before");
            EXPECT_FALSE(operation.run(*encrypt_, output));
            EXPECT_EQ(output.text(), expected);
        };
        expectFailure(operation.afterFailure);  // no module
        JobCodeStandIn module(modulePath_, newestInterface);
        for (const int step : {JobCodeStandIn::Create, JobCodeStandIn::SetInfo,
                               JobCodeStandIn::FirstTranslate, JobCodeStandIn::SecondTranslate}) {
            module.failingStep = step;
            if (step == JobCodeStandIn::SetInfo && operation.infoType == 0)
                continue;
            expectFailure(step == JobCodeStandIn::SecondTranslate ? "" : operation.afterFailure);
        }
        module.failingStep = -1;
        module.hasNothingToSay = true;
        expectFailure(operation.afterFailure);
        EXPECT_EQ(module.translators, 0);
        encrypt_ = Encrypt::create(GetModuleHandleW(nullptr));
    }
}

TEST_F(EncryptTest, TheNewestInterfaceIsTaken) {
    JobCodeStandIn module(modulePath_, 0x182);
    EXPECT_TRUE(encrypt_->bind());
    EXPECT_TRUE(encrypt_->bind());
    EXPECT_EQ(module.requestedIds, (std::vector<DWORD>{0x184, 0x183, 0x182}));
    encrypt_->release();
    EXPECT_EQ(module.interfaces, 0);
    EXPECT_TRUE(encrypt_->translateText("code", output_));
}

TEST_F(EncryptTest, TheModuleIsFoundOnceItIsThere) {
    EXPECT_FALSE(encrypt_->bind());
    {
        JobCodeStandIn tooOld(modulePath_, 0x100);
        EXPECT_FALSE(encrypt_->bind());
    }
    writeIni("JobCode_DllName=codes\r\n");
    encrypt_ = Encrypt::create(GetModuleHandleW(nullptr));
    {
        JobCodeStandIn derivedName(modulePath_, newestInterface);
        EXPECT_TRUE(encrypt_->bind());
    }
    encrypt_ = Encrypt::create(GetModuleHandleW(nullptr));
    writeIni("JobCode_DllName=codes.dll\r\n");
    JobCodeStandIn module(u"C:\\codes.dll", newestInterface);
    EXPECT_TRUE(encrypt_->bind());
}

TEST_F(EncryptTest, AnInterfaceWithGapsIsNotCalled) {
    JobCodeStandIn module(modulePath_, newestInterface);
    module.lacksTranslate = true;
    EXPECT_FALSE(encrypt_->translateText("code", output_));
    EXPECT_EQ(module.interfaces, 0);
}

TEST_F(EncryptTest, KeysReachTheModule) {
    JobCodeStandIn module(modulePath_, newestInterface);
    encrypt_->encodeWithKey(input, bytes(partOne), bytes(partTwo), output_);
    EXPECT_EQ(std::string(module.info.begin(), module.info.end()), partOne + partTwo);
    encrypt_->encodeFixed(input, output_);
    EXPECT_EQ(module.info, (Bytes{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14}));
    encrypt_->translateWithKeys(input, key, TestBuffer(std::string(40, 'v')), output_);
    EXPECT_EQ(std::string(module.info.begin(), module.info.end()),
              "key" + std::string(13, '\0') + std::string(32, 'v'));

    // Nothing is kept in the clear because the package lacks the key.
    writeIni("JobCode_StorageKey=AAEC\r\n");
    encrypt_ = Encrypt::create(GetModuleHandleW(nullptr));
    encrypt_->encodeFixed(input, output_);
    EXPECT_EQ(output_.size(), 0u);
}

TEST_F(EncryptTest, TextsAreClosedAndLongNamesRefused) {
    JobCodeStandIn module(modulePath_, newestInterface);
    EXPECT_TRUE(encrypt_->translateToText(TestBuffer(), output_));
    EXPECT_EQ(output_.text(), "before");
    EXPECT_TRUE(encrypt_->translateToText(input, output_));
    EXPECT_EQ(output_.text(), turned("code") + '\0');

    module.kinds.clear();
    const std::u16string longName(129, u'n');
    const std::u16string longKey(33, u'k');
    EXPECT_FALSE(encrypt_->translateWithUserKey(longName.c_str(), "code", u"key", output_));
    EXPECT_FALSE(encrypt_->translateWithUserKeyAes(u"user", "code", longKey.c_str(), output_));
    EXPECT_FALSE(encrypt_->translateWithUserKey(nullptr, "code", u"key", output_));
    EXPECT_EQ(module.kinds, std::vector<DWORD>());
    EXPECT_TRUE(
        encrypt_->translateWithUserKey(longName.substr(1).c_str(), "code", u"key", output_));
}

}  // namespace
