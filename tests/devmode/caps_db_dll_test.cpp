#include "devmode/capabilities/caps_db_dll.h"

#include <platform/control.h>

#include "devmode/capabilities/dummy_caps_db.h"
#include "foundation/files/locked_files.h"
#include "support/platform_test.h"

namespace {

class CapsDBDllTest : public PlatformTest {
protected:
    CapsDBDllTest() { platform::setProgramPath(u"C:\\lumbexui.dll"); }
    ~CapsDBDllTest() override { platform::setModuleExports(path_, {}); }

    static void writeIni(std::string_view text) {
        ASSERT_TRUE(writeFileLocked(u"C:\\lumbexcl.ini", Bytes(text.begin(), text.end())));
    }
    static std::unique_ptr<CapsDBDll> bind() {
        return CapsDBDll::create(GetModuleHandleW(nullptr));
    }

    const std::u16string path_ = u"C:\\database.dll";
};

TEST_F(CapsDBDllTest, NeedsAllButTwoFunctions) {
    platform::ModuleExports exports;
    for (const char* name :
         {"CDB_CreateObject", "CDB_ReleaseObject", "CDB_GetExtendDLLFileNameList",
          "CDB_GetFeatureNameList", "CDB_GetOptionNameList", "CDB_GetAttributeNameList",
          "CDB_GetItemCurrentValue", "CDB_GetItem", "CDB_GetDisplayString", "CDB_GetItemStaticInfo",
          "CDB_GetDataItemList", "CDB_SetItemCurrentValue", "CDB_ResetItemCurrentValue",
          "CDB_DoUpdateNow", "CDB_GetModelName", "CDB_ReleaseList", "CDB_ReleaseStream",
          "CDB_UpdateExtPSZ"})
        exports[name] = reinterpret_cast<FARPROC>(&writeIni);
    platform::setModuleExports(path_, exports);
    EXPECT_FALSE(bind());
    writeIni("[common_scope]\r\nCapsDB_DllName=missing.dll\r\n");
    EXPECT_FALSE(bind());
    writeIni("[common_scope]\r\nCapsDB_DllName=database.dll\r\n");
    const auto binding = bind();
    ASSERT_TRUE(binding);
    EXPECT_TRUE(binding->CDB_UpdateExtPSZ);
    EXPECT_FALSE(binding->CDB_SetMultiItemCurrentValue);
    EXPECT_FALSE(CapsDBDll::create(nullptr));

    for (const auto& [name, function] : exports) {
        platform::ModuleExports fewer = exports;
        fewer.erase(name);
        platform::setModuleExports(u"C:\\" + std::u16string(name.begin(), name.end()), fewer);
        writeIni("[common_scope]\r\nCapsDB_DllName=" + name + "\r\n");
        EXPECT_FALSE(bind()) << name;
    }
}

TEST(DummyCapsDB, AsksTheDatabaseForValuesOnly) {
    EXPECT_FALSE(DummyCapsDB::create(nullptr));
    EXPECT_FALSE(DummyCapsDB::create(u""));
    const auto capsDB = DummyCapsDB::create(u"Model");
    ASSERT_TRUE(capsDB);
    EXPECT_EQ(capsDB->GetModelName(), std::u16string(u"Model"));
    EXPECT_EQ(capsDB->GetItemCurrentValue(u"displaylanguage"), nullptr);
    EXPECT_EQ(capsDB->DoUpdateNow(true), 6);

    static int released;
    released = 0;
    const CDB_ValueQuery_S query{
        nullptr, [](CapsDatabase*, const WCHAR* name) { return const_cast<WCHAR*>(name); },
        [](void*) { ++released; }};
    capsDB->setValueQuery(&query);
    capsDB->setValueQuery(nullptr);
    WCHAR* value = capsDB->GetItemCurrentValue(u"displaylanguage");
    EXPECT_EQ(value, std::u16string(u"displaylanguage"));
    capsDB->ReleaseStream(value);
    capsDB->ReleaseStream(nullptr);
    EXPECT_EQ(released, 1);
}

}  // namespace
