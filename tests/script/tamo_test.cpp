#include <lualib.h>
#include <platform/control.h>
#include <windows.h>

#include "foundation/files/locked_files.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/uri_store.h"
#include "script/tamo/caps_db_module.h"
#include "script/tamo/module_loader.h"
#include "script_fixture.h"
#include "support/fake_caps_db.h"
#include "support/fake_meta_data.h"
#include "support/test_printer.h"

namespace {

using testing::HasSubstr;

class TamoTest : public ScriptTest {
protected:
    TamoTest() {
        platform::setProgramPath(u"C:\\lumbexug.dll");
        constexpr std::string_view ini =
            "[common_scope]\r\nPlugin_Repository_Filename=p.dlz\r\n"
            "[tool.dll]\r\next=packed.dll\r\n";
        writeFileLocked(u"C:\\lumbexcl.ini", {ini.begin(), ini.end()});
        writeTestPackage("p.dlz", {{"packed.dll", "module"}, {"help/a.chm", "help"}});
        addTestPrinter(u"Office", u"Driver");
        printer_ = PrinterHandle::create(u"Office", 1, 0);
        lock_.initialize();
    }
    ~TamoTest() override { lock_.destroy(); }

    std::unique_ptr<LuaEnv> open(const std::vector<TestPackageEntry>& entries = {},
                                 MetaDataIF* settings = nullptr) {
        auto environment = std::make_unique<LuaEnv>(makeStorage(entries));
        environment->open();
        LuaEnv::setup(*environment, GetModuleHandleW(nullptr), printer_.get(), &lock_, settings,
                      u"");
        return environment;
    }

    CriticalSection lock_;
    std::unique_ptr<PrinterHandle> printer_;
};

TEST_F(TamoTest, ScriptsAreFoundAlongTheSearchFolders) {
    const auto environment = open({
        {"script/lua/lib/Tamo/Util.lua", "count = (count or 0) + 1"},
        {"script/lua/Other.lua", "other = _MODULE"},
        {"gui/main.lua", "answer = tostring(Tamo.require('Beside')) .. tostring(beside)"},
        {"gui/Beside.lua", "beside = 1"},
        {"script/lua/Self.lua",
         "runs = (runs or 0) + 1\n"
         "inner = Tamo.require('Self'); Tamo.require('Self')"},
        {"script/lua/Broken.lua", "x = = 1"},
        {"own/script/lua/Rooted.lua", "rooted = 1"},
    });
    check(*environment, {
                            {"Tamo.require('Tamo.Util') and Tamo.require('Tamo.Util')", "true"},
                            {"count", "1"},
                            {"Tamo.require('Other') and other", "script.lua.Other"},
                            {"Tamo.require('other')", "true"},
                            {"Tamo.require('Missing')", "false"},
                            {"Tamo.require('Broken')", "false"},
                            {"Tamo.require()", "false"},
                            {"Tamo.require('Self')", "true"},
                            {"runs .. tostring(inner)", "1false"},
                            {"Tamo.require('Rooted')", "false"},
                            {"Tamo.set_root('own') == nil and Tamo.require('Rooted')", "true"},
                        });
    EXPECT_TRUE(environment->requireModule(u"gui", u"main.lua"));
    EXPECT_EQ(run(*environment, ""), "true1");
    EXPECT_EQ(run(*environment, "if not Tamo.require('Missing') then error('stop', 0) end"),
              "Module cannot be loaded : Missing\nstop\n\n");
    EXPECT_EQ(run(*environment,
                  "Tamo.set_root('.'); if not Tamo.require('Broken') then error('stop', 0) end"),
              "script/lua/Broken.lua :\nLine 1: unexpected symbol near '='\n\n"
              "Module cannot be loaded : Broken\nstop\n\n");
}

int opened = 0;
int openTool(lua_State* state) {
    ++opened;
    lua_pushnumber(state, 7);
    lua_setglobal(state, "tool");
    return 1;
}
int openTables(lua_State* state) {
    return luaL_error(state, "refused");
}

TEST_F(TamoTest, LibrariesOfThePackageOpenThemselves) {
    // What the package holds is only a name here; these functions are the library.
    const std::u16string path =
        ModuleEntry(&lock_, GetModuleHandleW(nullptr), printer_.get(), u"C:\\p.dlz", u"dlz")
            .extract(u"", u"packed.dll", u"");
    platform::setModuleExports(path, {{"lua_open_tool", reinterpret_cast<FARPROC>(&openTool)},
                                      {"open_tables", reinterpret_cast<FARPROC>(&openTables)}});
    opened = 0;
    const auto environment = open();
    check(*environment, {
                            {"Tamo.require('ext/tool.dll') and tool", "7"},
                            {"Tamo.require('ext/tool.dll')", "true"},
                            {"Tamo.require('ext/tool.dll::open.tables')", "false"},
                            {"Tamo.require('ext/tool.dll::lua.open.tool', 'stdcall')", "true"},
                            {"Tamo.require('ext/tool.dll::lua_open.tool', 'cdecl')", "true"},
                            {"Tamo.require('tool.dll')", "false"},
                        });
    EXPECT_EQ(opened, 2);
    EXPECT_NE(GetModuleHandleW(path.c_str()), nullptr);
    environment->close();
    EXPECT_EQ(GetModuleHandleW(path.c_str()), nullptr);
    platform::setModuleExports(path, {});
}

TEST_F(TamoTest, ThePrinterAndItsDriverAreTold) {
    PrinterDataStore data(printer_.get(), &lock_);
    data.setDword(u"Number", 0xFFFFFFFF, u"ui_scope");
    data.setStringValue(u"Text", u"ä", u"");
    constexpr WCHAR list[] = u"one\0two\0";
    ASSERT_TRUE(WinSpool::create(printer_.get(), &lock_)
                    ->setData(u"ui_scope::List", REG_MULTI_SZ, reinterpret_cast<const BYTE*>(list),
                              sizeof list));
    const auto environment = open();
    ASSERT_EQ(run(*environment,
                  "for _, name in ipairs{'PrinterDriver', 'ExtensionInfo', "
                  "'ModuleArchive'} do Tamo.require('Tamo.' .. name) end\n"
                  "P = Tamo.PrinterDriver"),
              "nil");
    check(*environment,
          {
              {"P.driver_name() .. P.printer_name()", "DriverOffice"},
              {"P.get_printer_data('ui_scope', 'Number')", "4294967295"},
              {"P.get_printer_data('Text')", "ä"},
              {"table.concat(P.get_printer_data('ui_scope', 'List'), ',')", "one,two"},
              {"P.get_printer_data('Missing') == nil", "true"},
              {"P.module_path('common_scope', 'Plugin_Repository_Filename')", "C:\\p.dlz"},
              {"select(2, next(P.configuration())).date ~= nil", "true"},
              {"#Tamo.ExtensionInfo.names()", "0"},
              {"Tamo.ModuleArchive.extract('../a.chm') == nil", "true"},
              {"File == nil and Tamo.require('File') and "
               "File.exists(Tamo.ModuleArchive.extract('help/a.chm'))",
               "true"},
          });
}

TEST_F(TamoTest, ValuesOfDocumentsHaveAddresses) {
    const std::vector<TestPackageEntry> package = {
        {"gui/layout/main.dij",
         R"({"name": "main", "title": "T", "modules": [{"name": "page", "n": 5, "modules": [
            {"name": "deep", "on": true}]}]})"}};
    const auto environment = open(package);
    ASSERT_EQ(run(*environment, "Tamo.require('Tamo.LocalStorage'); L = Tamo.LocalStorage"), "nil");
    check(*environment, {
                            {"L.set('temp:.a.b', 'ä')", "true"},
                            {"L.get('temp:.a.b')", "ä"},
                            {"L.set('local:scope/doc', 'x.number', 7.9)", "true"},
                            {"L.get('local:scope/doc?path=.x.number')", "7"},
                            {"L.set('local:scope/doc', 'flag', true)", "true"},
                            {"L.get('local:scope/doc', 'flag')", "true"},
                            {"L.get('local:scope/doc') == nil", "true"},
                            {"L.set('local:scope/doc', {})", "false"},
                            {"L.set('elsewhere', 1)", "false"},
                            {"L.set('temp:.a')", "false"},
                            {"L.set('layout:main', 'title', 'other')", "true"},
                            {"L.get('layout:main', 'title')", "T"},
                            {"L.get('layout:main/page', 'n') == nil", "true"},
                            {"L.serialize('local:scope/doc')", "true"},
                            {"L.serialize('local:doc')", "false"},
                            {"L.serialize('local:../doc')", "false"},
                            {"L.serialize('temp:.a')", "false"},
                        });
    UriStore store(environment->storage());
    EXPECT_EQ(store.getString(u"temp:.a.b"), u"ä");
    EXPECT_EQ(store.getInt(u"temp:.a.b"), 0);
    EXPECT_EQ(store.getInt(u"layout:main/page?path=.n"), 5);
    EXPECT_TRUE(store.getBool(u"layout:main/deep?path=.on"));
    EXPECT_EQ(store.getString(u"layout:main/main?path=.title"), u"T");
    EXPECT_EQ(UriStore(nullptr).getString(u"temp:.a.b"), u"");

    // What was saved is there for the next session, and nothing else.
    const auto next = open(package);
    EXPECT_EQ(run(*next,
                  "Tamo.require('Tamo.LocalStorage'); L = Tamo.LocalStorage\n"
                  "answer = L.get('local:scope/doc', 'x.number') .. "
                  "tostring((L.get('temp:.a.b')))"),
              "7nil");
}

TEST_F(TamoTest, SettingsAreReadAndChanged) {
    FakeCapsDB device;
    device.values[u"copies"] = u"3";
    device.ranges[u"copies"] = {0, -5, 999, 1, 2};
    device.options[u"duplex"] = {{u"off", {}, false}, {u"long", {}, true}};
    FakeMetaData settings(&device);
    const auto environment = open({}, &settings);
    check(*environment, {
                            {"Tamo.require('Tamo.CapsDB')", "true"},
                            {"Tamo.require('Tamo.LangDB')", "false"},
                            {"Tamo.require('Tamo.PaperDB')", "false"},
                            {"Tamo.require('tamo.capsdb')", "false"},
                        });
    ASSERT_EQ(run(*environment, "C = Tamo.CapsDB"), "nil");
    check(*environment,
          {
              {"C.get('copies')", "3"},
              {"C.get('duplex', 'copies')", "3"},
              {"C.get('missing') == nil and C.get() == nil and C.get(5) == nil", "true"},
              {"C.get_detail('copies').min .. ' ' .. C.get_detail('copies').decimalnum", "-5 2"},
              {"C.get_detail('copies').type .. C.get_detail('copies').current", "range"},
              {"C.get_detail('duplex').elements.long.enabled", "false"},
              {"C.get_detail('duplex').elements.off.enabled", "true"},
              {"C.get_detail('missing') == nil", "true"},
              {"table.concat(C.get_pickone_element_list('duplex'), ',')", "off,long"},
              {"#C.get_pickone_element_list('copies') + #C.features()", "0"},
              {"C.set('copies')", "false"},
              {"C.set_multi({})", "false"},
              {"C.set_multi('{}')", "true"},
              {"C.model_name()", "Model"},
          });
    EXPECT_EQ(device.lent, 0);
}

}  // namespace
