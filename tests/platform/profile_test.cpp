#include <platform/control.h>
#include <signal.h>
#include <windows.h>

#include <fstream>
#include <iterator>

#include "support/child_process.h"
#include "support/platform_test.h"

namespace {

class ProfileTest : public PlatformTest {
protected:
    static constexpr LPCWSTR file = u"C:\\test.ini";

    std::string hostFile() const { return rootFolder() + "/c/test.ini"; }
    void write(const std::string& content) const { std::ofstream(hostFile()) << content; }
    std::string content() const {
        std::ifstream stream(hostFile(), std::ios::binary);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
    static std::u16string get(LPCWSTR section, LPCWSTR key, LPCWSTR defaultText = u"none") {
        WCHAR text[260];
        const DWORD length = GetPrivateProfileStringW(section, key, defaultText, text, 260, file);
        return {text, length};
    }
};

TEST_F(ProfileTest, ReadsValues) {
    write(
        "; a=comment\r\n[One]\r\nName = some text \r\nquoted=\" kept \"\nempty=\n"
        "[Two]\nname=\xE9t\xE9\nend=last");
    EXPECT_EQ(get(u"ONE", u"name"), u"some text");
    EXPECT_EQ(get(u"One", u"quoted"), u" kept ");
    EXPECT_EQ(get(u"One", u"empty"), u"");
    EXPECT_EQ(get(u"One", u"end"), u"none");
    EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);
    EXPECT_EQ(get(u"two", u"NAME"), u"\u00E9t\u00E9");
    EXPECT_EQ(get(u"two", u"end"), u"last");
    EXPECT_EQ(get(u"One", nullptr), std::u16string(u"Name\0quoted\0empty\0", 18));
    EXPECT_EQ(get(nullptr, nullptr), std::u16string(u"One\0Two\0", 8));

    WCHAR text[5] = u"####";
    EXPECT_EQ(GetPrivateProfileStringW(u"One", u"name", u"", text, 5, file), 4u);
    EXPECT_EQ(std::u16string(text), u"some");
}

TEST_F(ProfileTest, ChangesOneLineAndKeepsTheRest) {
    write("; head\r\n[One]\r\nname=a\r\n\r\n[Two]\r\nother=\x81\r\n");
    ASSERT_TRUE(WritePrivateProfileStringW(u"one", u"NAME", u"b", file));
    ASSERT_TRUE(WritePrivateProfileStringW(u"One", u"new", u"c", file));
    ASSERT_TRUE(WritePrivateProfileStringW(u"Three", u"x", u"y", file));
    EXPECT_EQ(content(),
              "; head\r\n[One]\r\nNAME=b\r\nnew=c\r\n\r\n[Two]\r\nother=\x81\r\n"
              "[Three]\r\nx=y\r\n");
    ASSERT_TRUE(WritePrivateProfileStringW(u"One", u"new", nullptr, file));
    ASSERT_TRUE(WritePrivateProfileStringW(u"Two", nullptr, nullptr, file));
    EXPECT_EQ(content(), "; head\r\n[One]\r\nNAME=b\r\n\r\n[Three]\r\nx=y\r\n");

    SetFileAttributesW(file, FILE_ATTRIBUTE_READONLY);
    EXPECT_FALSE(WritePrivateProfileStringW(u"One", u"name", u"d", file));
    EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
    EXPECT_EQ(get(u"One", u"name"), u"b");
}

TEST_F(ProfileTest, KeepsTheFormOf16BitText) {
    const std::u16string text = u"\uFEFF[S]\r\na=\u65E5\r\n";
    write({reinterpret_cast<const char*>(text.data()), text.size() * 2});
    ASSERT_TRUE(WritePrivateProfileStringW(u"S", u"b", u"\u672C", file));
    EXPECT_EQ(get(u"S", u"a") + get(u"S", u"b"), u"\u65E5\u672C");
}

TEST_F(ProfileTest, AKilledWriterLeavesTheOldFileOrTheNewOne) {
    const std::string rest = "[Rest]\r\nlong=" + std::string(20000, 'x') + "\r\n";
    write(rest + "[Count]\r\nn=0\r\n");
    int last = 0;
    for (int round = 0; round < 30; ++round) {
        const pid_t writer = startProcess([&] {
            for (int i = last + 1;; ++i) {
                WCHAR number[16];
                wsprintfW(number, u"%d", i);
                if (!WritePrivateProfileStringW(u"Count", u"n", number, file))
                    return false;
            }
        });
        for (const std::string before = content(); content() == before && isRunning(writer);)
            usleep(100);
        usleep(round * 300);
        kill(writer, SIGKILL);
        succeeded(writer);
        const std::string found = content();
        ASSERT_TRUE(found.starts_with(rest + "[Count]\r\nn=") && found.ends_with("\r\n"));
        const int number = std::stoi(found.substr(rest.size() + 11));
        ASSERT_GT(number, last);
        last = number;
    }
}

TEST_F(ProfileTest, ProcessesLoseNothingOfEachOther) {
    constexpr int writers = 4, count = 25;
    std::vector<pid_t> children;
    for (int writer = 0; writer < writers; ++writer)
        children.push_back(startProcess([&] {
            for (int i = 0; i < count; ++i) {
                WCHAR key[16];
                wsprintfW(key, u"%d-%02d", writer, i);
                if (!WritePrivateProfileStringW(u"shared", key, u"x", file))
                    return false;
            }
            return true;
        }));
    for (const pid_t child : children)
        EXPECT_TRUE(succeeded(child));
    for (int i = 0; i < writers * count; ++i) {
        WCHAR key[16];
        wsprintfW(key, u"%d-%02d", i / count, i % count);
        EXPECT_EQ(get(u"shared", key), u"x") << i;
    }
}

}  // namespace
