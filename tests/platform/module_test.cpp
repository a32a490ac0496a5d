#include <gmock/gmock.h>
#include <platform/control.h>
#include <platform/import_slots.h>
#include <windows.h>

#include <filesystem>
#include <fstream>
#include <mutex>
#include <thread>

#ifdef __SANITIZE_ADDRESS__
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
#endif

#include "support/platform_test.h"

using ::testing::ElementsAre;

namespace {

std::string narrow(std::u16string_view text) {
    return {text.begin(), text.end()};
}

std::u16string fileName(HMODULE module) {
    std::u16string path(1000, 0);
    path.resize(GetModuleFileNameW(module, path.data(), 1000));
    return path;
}

template <class Function>
Function function(HMODULE module, const char* name) {
    return reinterpret_cast<Function>(GetProcAddress(module, name));
}

// The probe lies in C:\driver.
class ModuleTest : public PlatformTest {
protected:
    ModuleTest() {
        copyProbe("driver", "probe.dll");
        platform::setDebugOutputHandler([this](const std::u16string& event) {
            std::lock_guard lock(mutex_);
            events_.push_back(narrow(event));
        });
    }

    void copyProbe(const std::string& folder, const std::string& name) {
        auto target = std::filesystem::path(rootFolder()) / "c" / folder;
        std::filesystem::create_directories(target);
        std::filesystem::copy_file(PROBE_MODULE, target / name);
    }

    std::vector<std::string> takeEvents() {
        std::lock_guard lock(mutex_);
        return std::exchange(events_, {});
    }

private:
    std::mutex mutex_;
    std::vector<std::string> events_;
};

TEST_F(ModuleTest, StartsAfreshAfterItsLastUse) {
    for (int round = 0; round < 2; ++round) {
        HMODULE module = LoadLibraryW(u"c:/Driver/PROBE");
        ASSERT_TRUE(module);
        EXPECT_EQ(fileName(module), u"C:\\driver\\probe.dll");
        EXPECT_EQ(function<HMODULE (*)()>(module, "handleInDllMain")(), module);
        EXPECT_EQ(reinterpret_cast<std::uintptr_t>(module) >> 32, 0u);
        EXPECT_EQ(function<int (*)()>(module, "nextNumber")(), 1);

        EXPECT_EQ(LoadLibraryExW(u"C:\\driver\\probe.dll", nullptr, LOAD_WITH_ALTERED_SEARCH_PATH),
                  module);
        EXPECT_TRUE(FreeLibrary(module));
        EXPECT_EQ(function<int (*)()>(module, "nextNumber")(), 2);
        EXPECT_THAT(takeEvents(), ElementsAre("attached"));

        EXPECT_TRUE(FreeLibrary(module));
        EXPECT_THAT(takeEvents(), ElementsAre("detached", "destroyed"));
        EXPECT_FALSE(GetModuleHandleW(u"probe.dll"));
        EXPECT_FALSE(FreeLibrary(module));
        EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
    }
}

TEST_F(ModuleTest, ThousandLoadsLeaveNothingBehind) {
    auto measure = [] {
        std::ifstream maps("/proc/self/maps");
        auto mappings = std::count(std::istreambuf_iterator<char>(maps), {}, '\n');
        auto files = std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {});
        std::size_t heap = 0;
#ifdef __SANITIZE_ADDRESS__
        heap = __sanitizer_get_current_allocated_bytes();
#endif
        return std::tuple(mappings, files, heap);
    };
    auto cycle = [] {
        HMODULE module = LoadLibraryW(u"C:\\driver\\probe.dll");
        ASSERT_TRUE(module);
        function<int (*)()>(module, "nextNumber")();
        ASSERT_TRUE(FreeLibrary(module));
    };
    platform::setDebugOutputHandler([](const std::u16string&) {});
    // It would take most of the time.
    unsetenv("PLATFORM_LEAK_CHECK");
    for (int i = 0; i < 100; ++i)
        cycle();
    const auto [mappings, files, heap] = measure();
    for (int i = 0; i < 1000; ++i)
        cycle();
    const auto [mappingsAfter, filesAfter, heapAfter] = measure();
    EXPECT_LE(mappingsAfter, mappings + 20);
    EXPECT_EQ(filesAfter, files);
    // The sanitizer keeps some 130 bytes of its own for each load.
    EXPECT_LE(heapAfter, heap + 1000 * 200);
}

TEST_F(ModuleTest, BareNamesComeFromTheCallersAndTheSystemFolder) {
    copyProbe("driver", "neighbour.dll");
    copyProbe("Windows/System32", "shared.dll");
    copyProbe("current", "current.dll");
    const auto before = std::filesystem::current_path();
    std::filesystem::current_path(rootFolder() + "/c/current");

    HMODULE probe = LoadLibraryW(u"C:\\driver\\probe.dll");
    auto loadFromProbe = function<HMODULE (*)(LPCWSTR)>(probe, "loadLibrary");
    EXPECT_FALSE(LoadLibraryW(u"neighbour.dll"));
    EXPECT_EQ(GetLastError(), ERROR_MOD_NOT_FOUND);
    EXPECT_FALSE(loadFromProbe(u"current.dll"));
    for (const char16_t* name : {u"neighbour.dll", u"shared.dll"}) {
        HMODULE module = loadFromProbe(name);
        EXPECT_TRUE(module);
        EXPECT_TRUE(FreeLibrary(module));
    }
    FreeLibrary(probe);
    std::filesystem::current_path(before);
}

TEST_F(ModuleTest, RefusesWhatIsNoModuleOrRefusesItself) {
    copyProbe("driver", "refusing.dll");
    EXPECT_FALSE(LoadLibraryW(u"C:\\driver\\refusing.dll"));
    EXPECT_EQ(GetLastError(), ERROR_DLL_INIT_FAILED);
    EXPECT_THAT(takeEvents(), ElementsAre("attached", "detached", "destroyed"));

    std::ofstream(rootFolder() + "/c/driver/text.dll") << "no module";
    EXPECT_FALSE(LoadLibraryW(u"C:\\driver\\text.dll"));
    EXPECT_EQ(GetLastError(), ERROR_BAD_EXE_FORMAT);
}

TEST_F(ModuleTest, FindsOnlyTheModulesOwnExports) {
    HMODULE module = LoadLibraryW(u"C:\\driver\\probe.dll");
    EXPECT_FALSE(GetProcAddress(module, "GetLastError"));
    EXPECT_EQ(GetLastError(), ERROR_PROC_NOT_FOUND);
    FreeLibrary(module);
}

TEST_F(ModuleTest, TablesOfFunctionsStandInForLibraries) {
    platform::setModuleExports(u"C:\\driver\\other.dll",
                               {{"five", reinterpret_cast<FARPROC>(+[] { return 5; })}});
    HMODULE module = LoadLibraryW(u"c:\\driver\\OTHER.dll");
    EXPECT_EQ(function<int (*)()>(module, "five")(), 5);
    EXPECT_FALSE(GetProcAddress(module, "six"));
    platform::setModuleExports(u"C:\\driver\\other.dll", {});
    FreeLibrary(module);
    EXPECT_FALSE(LoadLibraryW(u"C:\\driver\\other.dll"));
}

TEST_F(ModuleTest, HearsOfTheEndOfThreadsThatKeptSomething) {
    HMODULE module = LoadLibraryW(u"C:\\driver\\probe.dll");
    const DWORD slot = TlsAlloc();
    TlsSetValue(slot, module);
    std::thread([&] {
        EXPECT_EQ(TlsGetValue(slot), nullptr);
        TlsSetValue(slot, module);
    }).join();
    std::thread([] {}).join();
    EXPECT_EQ(TlsGetValue(slot), module);
    TlsFree(slot);
    EXPECT_THAT(takeEvents(), ElementsAre("attached", "thread ends"));
    FreeLibrary(module);
}

int answerNo(HWND, LPCWSTR, LPCWSTR, UINT) {
    return IDNO;
}

TEST_F(ModuleTest, RedirectsTheCallsOfOneModule) {
    std::vector<std::u16string> asked;
    platform::setMessageBoxHandler([&](const platform::MessageBoxCall& call) {
        asked.push_back(call.text);
        return IDYES;
    });
    copyProbe("driver", "second.dll");
    HMODULE first = LoadLibraryW(u"C:\\driver\\probe.dll");
    HMODULE second = LoadLibraryW(u"C:\\driver\\second.dll");
    auto& slot = function<ImportSlot*>(first, "moduleImports")[0];
    EXPECT_STREQ(slot.name, "MessageBoxW");
    const FARPROC original = std::exchange(slot.function, reinterpret_cast<FARPROC>(answerNo));

    EXPECT_EQ(function<int (*)()>(first, "ask")(), IDNO);
    EXPECT_EQ(function<int (*)()>(second, "ask")(), IDYES);
    slot.function = original;
    EXPECT_EQ(function<int (*)()>(first, "ask")(), IDYES);
    EXPECT_THAT(asked, ElementsAre(u"Really?", u"Really?"));
    FreeLibrary(first);
    FreeLibrary(second);
}

TEST_F(ModuleTest, IsDetachedWhenTheProgramEnds) {
    EXPECT_EXIT(
        {
            platform::setDebugOutputHandler([](const std::u16string& event) {
                std::fprintf(stderr, "%s\n", narrow(event).c_str());
            });
            LoadLibraryW(u"C:\\driver\\probe.dll");
            std::exit(0);
        },
        ::testing::ExitedWithCode(0), "attached\ndetached at exit\ndestroyed");
}

#ifdef __SANITIZE_ADDRESS__
TEST_F(ModuleTest, ReportsLostMemoryWhileItsCodeIsThere) {
    auto loadAndLose = [](bool loses) {
        setenv("PLATFORM_LEAK_CHECK", "1", true);
        HMODULE module = LoadLibraryW(u"C:\\driver\\probe.dll");
        function<int (*)()>(module, "nextNumber")();
        if (loses)
            function<void (*)()>(module, "loseMemory")();
        FreeLibrary(module);
        _exit(0);
    };
    EXPECT_EXIT(loadAndLose(false), ::testing::ExitedWithCode(0), "");
    EXPECT_EXIT(loadAndLose(true), ::testing::ExitedWithCode(1), "loseMemory(.|\n)*memory lost");
}
#endif

struct VersionCase {
    const char16_t* name;
    const char16_t* value;
};

TEST_F(ModuleTest, TellsItsVersionWithoutBeingLoaded) {
    DWORD handle = 1;
    const DWORD size = GetFileVersionInfoSizeW(u"C:\\driver\\probe.dll", &handle);
    ASSERT_GT(size, 0u);
    std::vector<BYTE> block(size);
    ASSERT_TRUE(GetFileVersionInfoW(u"C:\\driver\\probe.dll", 0, size, block.data()));
    LPVOID value = nullptr;
    UINT length = 0;
    ASSERT_TRUE(VerQueryValueW(block.data(), u"\\VarFileInfo\\Translation", &value, &length));
    EXPECT_EQ(length, 4u);
    EXPECT_EQ(static_cast<WORD*>(value)[0], 0x0409);
    EXPECT_EQ(static_cast<WORD*>(value)[1], 0x04B0);
    for (auto [name, expected] : {VersionCase{u"FileDescription", u"Module of the tests"},
                                  {u"OriginalFilename", u"probe.dll"},
                                  {u"comments", nullptr}}) {
        const std::u16string query = std::u16string(u"\\StringFileInfo\\040904b0\\") + name;
        ASSERT_EQ(VerQueryValueW(block.data(), query.c_str(), &value, &length) != 0,
                  expected != nullptr);
        if (expected) {
            EXPECT_EQ(static_cast<WCHAR*>(value), std::u16string(expected));
            EXPECT_EQ(length, std::u16string_view(expected).size() + 1);
        }
    }
    EXPECT_TRUE(takeEvents().empty());
}

TEST_F(ModuleTest, DamagedFilesHaveNoVersion) {
    std::ifstream source(PROBE_MODULE, std::ios::binary);
    const std::string whole{std::istreambuf_iterator<char>(source), {}};
    const std::string path = rootFolder() + "/c/damaged.dll";
    auto versionSize = [&](const std::string& contents) {
        std::ofstream(path, std::ios::binary) << contents;
        return GetFileVersionInfoSizeW(u"C:\\damaged.dll", nullptr);
    };
    ASSERT_GT(versionSize(whole), 0u);
    for (std::size_t length : {std::size_t(0), std::size_t(3), std::size_t(64), whole.size() / 2})
        EXPECT_EQ(versionSize(whole.substr(0, length)), 0u) << length;
    // Each field of the header in turn leads somewhere else.
    for (std::size_t i = 40; i < 64; ++i) {
        std::string damaged = whole;
        damaged[i] = '\xFF';
        versionSize(damaged);
    }
}

}  // namespace
