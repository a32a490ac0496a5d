#include <shlobj.h>
#include <shlwapi.h>
#include <stdlib.h>
#include <windows.h>

#include "support/platform_test.h"

namespace {

using PathsTest = PlatformTest;

TEST_F(PathsTest, Combines) {
    struct {
        LPCWSTR folder, file, combined, appended;
    } const cases[] = {
        {u"C:\\a", u"b", u"C:\\a\\b", u"C:\\a\\b"},
        {u"C:\\a\\", u"b\\", u"C:\\a\\b\\", u"C:\\a\\b\\"},
        {u"C:\\a\\b", u"..\\.\\c", u"C:\\a\\c", u"C:\\a\\c"},
        {u"C:\\a", u"..\\..\\..\\c", u"C:\\c", u"C:\\c"},
        {u"C:\\a", u"D:\\b", u"D:\\b", u"D:\\b"},
        {u"C:\\a", u"\\b", u"C:\\b", u"C:\\a\\b"},
        {u"\\\\server\\share\\a", u"..\\..\\b", u"\\\\server\\share\\b", u"\\\\server\\share\\b"},
        {u"", u"b", u"b", u"b"},
    };
    for (const auto& each : cases) {
        WCHAR path[MAX_PATH];
        ASSERT_NE(PathCombineW(path, each.folder, each.file), nullptr);
        EXPECT_EQ(std::u16string(path), each.combined);
        *std::copy_n(each.folder, std::char_traits<WCHAR>::length(each.folder), path) = 0;
        ASSERT_TRUE(PathAppendW(path, each.file));
        EXPECT_EQ(std::u16string(path), each.appended);
    }
    WCHAR path[MAX_PATH];
    EXPECT_EQ(PathCombineW(path, u"C:\\", std::u16string(MAX_PATH, u'x').c_str()), nullptr);
}

TEST_F(PathsTest, FindsRootsAndFolders) {
    WCHAR path[] = u"C:\\a\\b", relative[] = u"a\\b";
    EXPECT_TRUE(PathStripToRootW(path));
    EXPECT_EQ(std::u16string(path), u"C:\\");
    EXPECT_FALSE(PathStripToRootW(relative));
    EXPECT_EQ(PathIsDirectoryW(u"C:\\windows\\"), static_cast<BOOL>(FILE_ATTRIBUTE_DIRECTORY));
    EXPECT_FALSE(PathFileExistsW(u"C:\\windows\\none"));
}

TEST_F(PathsTest, MatchesPatterns) {
    struct {
        LPCWSTR name, patterns;
        bool matches;
    } const cases[] = {
        {u"Read.me", u"*.ME", true},        {u"Read.me", u"r??d.*", true},
        {u"Read.me", u"*.txt; *.me", true}, {u"Read.me", u"*.m", false},
        {u"aXbXc", u"a*x*c", true},         {u"aXbXcd", u"a*x*c", false},
        {u"plain", u"*.*", true},           {u"", u"?", false},
    };
    for (const auto& each : cases)
        EXPECT_EQ(PathMatchSpecW(each.name, each.patterns), each.matches) << &each - cases;
}

TEST_F(PathsTest, ConvertsTimes) {
    SYSTEMTIME time{2024, 2, 0, 29, 23, 59, 58, 999}, back;
    FILETIME ticks, local;
    ASSERT_TRUE(SystemTimeToFileTime(&time, &ticks));
    EXPECT_EQ(ticks.dwHighDateTime, 0x01DA6B6Bu);
    ASSERT_TRUE(FileTimeToSystemTime(&ticks, &back));
    EXPECT_EQ(back.wDayOfWeek, 4);
    EXPECT_EQ(back.wDay, 29);
    EXPECT_EQ(back.wMilliseconds, 999);
    time.wYear = 2023;
    EXPECT_FALSE(SystemTimeToFileTime(&time, &ticks));

    const FILETIME zero{};
    setenv("TZ", "EAST-2", true);
    ASSERT_TRUE(FileTimeToLocalFileTime(&zero, &local));
    ASSERT_TRUE(FileTimeToSystemTime(&local, &back));
    EXPECT_EQ(back.wHour, 2);
    EXPECT_EQ(back.wYear, 1601);
    setenv("TZ", "WEST2", true);
    EXPECT_FALSE(FileTimeToLocalFileTime(&zero, &local));
    unsetenv("TZ");
}

TEST_F(PathsTest, MultipliesAndDividesWithRounding) {
    const int cases[][4] = {{7, 1, 2, 4},
                            {-7, 1, 2, -4},
                            {7, 1, -2, -4},
                            {5, 1, 3, 2},
                            {1, 1, 0, -1},
                            {1 << 30, 4, 1, -1},
                            {1 << 30, 1 << 30, 1 << 30, 1 << 30}};
    for (const auto& [number, numerator, denominator, result] : cases)
        EXPECT_EQ(MulDiv(number, numerator, denominator), result);
}

TEST_F(PathsTest, KnowsShellFolders) {
    WCHAR path[MAX_PATH];
    EXPECT_FALSE(SHGetSpecialFolderPathW(nullptr, path, CSIDL_DESKTOP, FALSE));
    for (int folder : {CSIDL_COMMON_APPDATA, CSIDL_DESKTOP, CSIDL_PERSONAL, CSIDL_PROGRAM_FILES}) {
        ASSERT_TRUE(SHGetSpecialFolderPathW(nullptr, path, folder, TRUE));
        EXPECT_TRUE(PathIsDirectoryW(path));
    }
    PWSTR system = nullptr;
    ASSERT_EQ(SHGetKnownFolderPath(FOLDERID_System, 0, nullptr, &system), S_OK);
    EXPECT_TRUE(PathIsDirectoryW(system));
    CoTaskMemFree(system);
}

}  // namespace
