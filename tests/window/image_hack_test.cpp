#include "window/image_hack.h"

#include <libloaderapi.h>
#include <winuser.h>

#include <gtest/gtest.h>
#include <platform/control.h>

#include <cstring>

#include "support/platform_test.h"

namespace {

constexpr WORD dialogType = 5;

int WINAPI answerNo(HWND, LPCWSTR, LPCWSTR, UINT) {
    return IDNO;
}

class LoadedModule {
public:
    explicit LoadedModule(const char16_t* path) : handle(LoadLibraryW(path)) {}
    ~LoadedModule() { FreeLibrary(handle); }
    LoadedModule(const LoadedModule&) = delete;
    LoadedModule& operator=(const LoadedModule&) = delete;

    const HMODULE handle;
};

using ImageHackTest = PlatformTest;

TEST_F(ImageHackTest, LeadsTheCallsOfOneModuleElsewhere) {
    const LoadedModule probe(u"Z:" PROBE_MODULE);
    ASSERT_TRUE(probe.handle);
    const auto ask = reinterpret_cast<int (*)()>(GetProcAddress(probe.handle, "ask"));
    platform::setMessageBoxHandler([](const auto&) { return IDYES; });
    EXPECT_EQ(IDYES, ask());

    const auto no = reinterpret_cast<FARPROC>(answerNo);
    EXPECT_FALSE(installImportHook(u"hook", u"user32.dll", u"MessageBoxW", no));
    ASSERT_TRUE(ImageHack::registerHookSet(u"hook", probe.handle, nullptr));
    ASSERT_TRUE(ImageHack::registerHookSet(u"hook", probe.handle, nullptr));
    EXPECT_FALSE(installImportHook(u"hook", u"user32.dll", u"messageboxw", no));
    EXPECT_TRUE(installImportHook(u"hook", u"user32.dll", u"MessageBoxW", no));
    EXPECT_EQ(IDNO, ask());
    EXPECT_EQ(IDYES, MessageBoxW(nullptr, u"", u"", MB_YESNO)) << "other modules' calls stay";

    ImageHack::removeHookSet(u"hook", nullptr);
    EXPECT_TRUE(installImportHook(u"hook", u"user32.dll", u"MessageBoxW", no)) << "still in use";
    ImageHack::removeHookSet(u"hook", nullptr);
    EXPECT_FALSE(installImportHook(u"hook", u"user32.dll", u"MessageBoxW", no));
    EXPECT_EQ(IDNO, ask()) << "what was led elsewhere stays so";
}

TEST_F(ImageHackTest, FindsAndChangesResources) {
    const LoadedModule library(u"Z:" RESOURCE_MODULE);
    ASSERT_TRUE(library.handle);
    ImageHack image(library.handle);
    const auto found = image.findResource(dialogType, u"deviceProperties");
    ASSERT_TRUE(found.data);
    EXPECT_EQ(found.data, image.findResource(dialogType, u"DEVICEPROPERTIES", 0x0409).data);
    EXPECT_FALSE(image.findResource(dialogType, u"DEVICEPROPERTIES", 0x0411).data);
    EXPECT_FALSE(image.findResource(dialogType, u"device").data);
    EXPECT_FALSE(image.findResource(dialogType + 1, u"DEVICEPROPERTIES").data);

    constexpr std::size_t widthOffset = 22;
    const WORD width = 300;
    auto* place = static_cast<BYTE*>(found.data) + widthOffset;
    ASSERT_TRUE(writeProtectedMemory(place, &width, sizeof width));
    EXPECT_EQ(0, std::memcmp(place, &width, sizeof width));

    const LoadedModule probe(u"Z:" PROBE_MODULE);
    EXPECT_THROW(ImageHack(probe.handle).findResource(dialogType, u"x"), std::runtime_error);
}

}  // namespace
