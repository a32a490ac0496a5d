/*
 * Checks how a module finds its settings in an ini file beside it and the further files that the
 * ini names. The tests give the running program a path, which makes its handle pass for that of a
 * driver module. File names are derived from the module's name by replacing its end.
 */
#include "foundation/storage/ini_configuration.h"

#include <libloaderapi.h>

#include <platform/control.h>

#include "foundation/files/locked_files.h"
#include "support/platform_test.h"

namespace {

class IniConfigurationTest : public PlatformTest {
protected:
    static void writeIni(const std::u16string& name, std::string_view text) {
        ASSERT_TRUE(writeFileLocked(u"C:\\Drv\\" + name, Bytes(text.begin(), text.end())));
    }
    static HMODULE module() { return GetModuleHandleW(nullptr); }
};

TEST_F(IniConfigurationTest, TheFileIsNamedAfterItsModules) {
    // The last two characters before the extension become "cl": lumbexug gives lumbexcl and abc
    // gives acl. A name of two characters is too short for that and falls back to lumbexcl.
    const std::pair<const char16_t*, const char16_t*> names[] = {
        {u"lumbexug.dll", u"C:\\Drv\\lumbexcl.ini"},
        {u"abc.dll", u"C:\\Drv\\acl.ini"},
        {u"ab.dll", u"C:\\Drv\\lumbexcl.ini"}};
    for (const auto& [name, ini] : names) {
        platform::setProgramPath(std::u16string(u"C:\\Drv\\") + name);
        EXPECT_EQ(getModuleIniPath(module()), ini);
        EXPECT_EQ(getModuleNameWithExtension(module()), name);
    }
    EXPECT_EQ(getModuleIniPath(nullptr), u"");
}

TEST_F(IniConfigurationTest, ValuesNameFilesBesideTheModule) {
    platform::setProgramPath(u"C:\\Drv\\lumbexug.dll");
    const auto path = [] { return readConfigFilePath(module(), u"GUI_DllName", u"ui_scope"); };
    // Without an ini the value is empty, which leaves the bare folder.
    EXPECT_EQ(path(), u"C:\\Drv\\");
    writeIni(u"lumbexcl.ini",
             "[ui_scope]\r\nGUI_DllName=lumbexug.dll\r\nLong=" + std::string(300, 'x') +
                 "\r\n[common_scope]\r\nArchive_FileName=data.cfz\r\n");
    EXPECT_EQ(path(), u"C:\\Drv\\lumbexug.dll");
    EXPECT_EQ(readIniString(module(), u"GUI_DllName", u"common_scope"), u"");
    // 259 characters and a closing zero fill a buffer of MAX_PATH; the rest of the 300 is cut.
    EXPECT_EQ(readIniString(module(), u"Long", u"ui_scope"), std::u16string(259, u'x'));
    EXPECT_EQ(getPackageFileName(module(), PackageKind::Archive), u"C:\\Drv\\data.cfz");
    EXPECT_EQ(getPackageFileName(module(), static_cast<PackageKind>(3)), u"");
    // The new value shows at once, so nothing read earlier may be kept.
    writeIni(u"lumbexcl.ini", "[ui_scope]\r\nGUI_DllName=other.dll\r\n");
    EXPECT_EQ(path(), u"C:\\Drv\\other.dll");
}

TEST_F(IniConfigurationTest, SiblingsDifferInTheirEnding) {
    platform::setProgramPath(u"C:\\Drivers\\abcdefgh.dll");
    // The last 7 of the 12 characters in abcdefgh.dll go, and "cjc.dll" is put after abcde.
    EXPECT_EQ(makeSiblingModulePath(module(), 7, u"cjc", u"dll"), u"C:\\Drivers\\abcdecjc.dll");
    // The whole path has 23 characters, so 24 can't be taken off.
    EXPECT_EQ(makeSiblingModulePath(module(), 24, u"cjc", u"dll"), u"");
    EXPECT_THROW(makeSiblingModulePath(nullptr, 7, u"cjc", u"dll"), std::invalid_argument);
    EXPECT_THROW(makeSiblingModulePath(module(), 7, u"", u"dll"), std::invalid_argument);
}

}  // namespace
