// lumbexui in a process that uses it from all sides at once, and in one that loads it again and
// again.
#include <fileapi.h>
#include <gmock/gmock.h>
#include <malloc.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "commands.h"
#include "printer_driver.h"
#include "support/platform_test.h"

// There only under the sanitizers.
extern "C" {
__attribute__((weak)) int __sanitizer_install_malloc_and_free_hooks(
    void (*allocated)(const volatile void*, std::size_t), void (*freed)(const volatile void*));
__attribute__((weak)) std::size_t __sanitizer_get_allocated_size(const volatile void*);
}

namespace {

namespace fs = std::filesystem;

using testing::Each;
using testing::Gt;

using Texts = std::optional<std::vector<std::u16string>>;

// What the exports answer for a printer.
struct Answers {
    Texts papers;
    Texts trays;
    std::optional<DWORD> fields;
    std::vector<BYTE> defaultSettings;
    std::vector<BYTE> changedSettings;
    std::vector<BYTE> convertedSettings;
    DWORD copies = 0;
    std::vector<LONG> results;

    bool operator==(const Answers&) const = default;
};

// A sheet that takes every page.
LONG_PTR CALLBACK takePage(HANDLE, UINT, LPARAM, LPARAM) {
    return 1;
}

// Opens and closes the sheet, as the print system does it.
template <class Header>
void showSheet(PFNPROPSHEETUI propertySheets, Header& header, std::vector<LONG>& results) {
    header.cbSize = sizeof header;
    PROPSHEETUI_INFO info{};
    info.cbSize = sizeof info;
    info.Version = PROPSHEETUI_INFO_VERSION;
    info.hComPropSheet = &info;
    info.pfnComPropSheet = takePage;
    info.lParamInit = reinterpret_cast<LPARAM>(&header);
    info.Reason = PROPSHEETUI_REASON_INIT;
    results.push_back(propertySheets(&info, info.lParamInit));
    if (results.back() > 0) {
        info.Reason = PROPSHEETUI_REASON_DESTROY;
        results.push_back(propertySheets(&info, info.lParamInit));
    }
}

Answers callAllExports(std::u16string name) {
    Answers answers;
    const PrinterDriver driver(name);
    answers.papers = driver.capabilityTexts<64>(DC_PAPERNAMES);
    answers.trays = driver.capabilityTexts<24>(DC_BINNAMES);
    answers.fields = driver.capability(DC_FIELDS);
    Devmode settings = driver.defaultSettings();
    answers.defaultSettings = settings.bytes();
    settings.get()->dmCopies = 3;
    settings.get()->dmFields |= DM_COPIES;
    settings = driver.merge(settings);
    answers.changedSettings = settings.bytes();

    const Printer printer(name);
    const Module module(printer.driverModule());
    std::vector<LONG>& results = answers.results;

    LONG size = 0;
    auto* const convert = module.get<decltype(DrvConvertDevMode)>("DrvConvertDevMode");
    convert(name.data(), nullptr, nullptr, &size, CDM_DRIVER_DEFAULT);
    Devmode converted(static_cast<std::size_t>(size));
    results.push_back(convert(name.data(), nullptr, converted.get(), &size, CDM_DRIVER_DEFAULT));
    answers.convertedSettings = converted.bytes();

    ATTRIBUTE_INFO_4 attributes{};
    results.push_back(module.get<decltype(DrvQueryJobAttributes)>("DrvQueryJobAttributes")(
        printer.handle(), settings.get(), 4, reinterpret_cast<BYTE*>(&attributes)));
    answers.copies = attributes.dwDrvNumberOfCopies;
    results.push_back(module.get<decltype(DrvDocumentEvent)>("DrvDocumentEvent")(
        printer.handle(), nullptr, DOCUMENTEVENT_STARTDOCPRE, 0, nullptr, 0, nullptr));

    Devmode chosen(settings.bytes().size());
    DOCUMENTPROPERTYHEADER document{};
    document.hPrinter = printer.handle();
    document.pszPrinterName = name.data();
    document.pdmIn = settings.get();
    document.pdmOut = chosen.get();
    document.fMode = DM_IN_BUFFER | DM_IN_PROMPT | DM_OUT_BUFFER;
    showSheet(module.get<decltype(DrvDocumentPropertySheets)>("DrvDocumentPropertySheets"),
              document, results);
    DEVICEPROPERTYHEADER device{};
    device.hPrinter = printer.handle();
    device.pszPrinterName = name.data();
    showSheet(module.get<decltype(DrvDevicePropertySheets)>("DrvDevicePropertySheets"), device,
              results);

    results.push_back(module.get<decltype(DrvPrinterEvent)>("DrvPrinterEvent")(
        name.data(), PRINTER_EVENT_CACHE_REFRESH, PRINTER_EVENT_FLAG_NO_UI, 0));
    DRIVER_UPGRADE_INFO_1W upgrade{name.data(), nullptr};
    results.push_back(module.get<decltype(DrvUpgradePrinter)>("DrvUpgradePrinter")(
        1, reinterpret_cast<BYTE*>(&upgrade)));
    results.push_back(
        module.get<decltype(DrvDriverEvent)>("DrvDriverEvent")(DRIVER_EVENT_DELETE, 3, nullptr, 0));
    return answers;
}

class BusyModuleTest : public PlatformTest {
protected:
    BusyModuleTest() {
        for (const auto& [name, model] : printers_) {
            Arguments arguments({name, u"--model", model});
            install(arguments);
        }
        // Without the driver's own pages, sheets show the system's tree of options.
        std::u16string path = Printer(printers_.front().first).driverModule();
        path.replace(path.rfind(u'\\') + 1, path.npos, u"lumbexug.dll");
        EXPECT_TRUE(DeleteFileW(path.c_str()));
    }

    const std::vector<std::pair<std::u16string, std::u16string>> printers_ = {
        {u"Office", u"MORVA M 4520MF"},
        {u"Reception", u"MORVA P 3100"},
        {u"Workshop", u"MORVA Sample"},
    };
};

// For a longer run than the usual one.
std::chrono::seconds runningTime() {
    const char* const seconds = std::getenv("BUSY_MODULE_SECONDS");
    return std::chrono::seconds(seconds ? std::atoi(seconds) : 2);
}

TEST_F(BusyModuleTest, SixteenThreadsGetTheAnswersOfOne) {
    constexpr std::size_t threadCount = 16;
    std::vector<Answers> expected;
    for (const auto& [name, model] : printers_) {
        expected.push_back(callAllExports(name));
        EXPECT_FALSE(expected.back().papers.value_or(std::vector<std::u16string>()).empty());
        EXPECT_EQ(expected.back().copies, 3u);
        EXPECT_THAT(expected.back().results, Each(Gt(0)));
    }

    const auto end = std::chrono::steady_clock::now() + runningTime();
    std::vector<std::thread> threads;
    for (std::size_t thread = 0; thread < threadCount; ++thread) {
        threads.emplace_back([&, thread] {
            std::size_t round = thread;
            do {
                const std::size_t printer = round++ % printers_.size();
                try {
                    EXPECT_EQ(callAllExports(printers_[printer].first), expected[printer]);
                } catch (const std::exception& error) {
                    ADD_FAILURE() << error.what();
                }
            } while (std::chrono::steady_clock::now() < end && !HasFailure());
        });
    }
    for (std::thread& thread : threads)
        thread.join();
}

struct Held {
    std::ptrdiff_t memory;
    std::ptrdiff_t files;
    std::ptrdiff_t threads;
};

// What was allocated since the sanitizers' count began. They add an entry of their own to the
// process's list of functions to call at its end for every static object of a library, however
// often it is loaded; the blocks of that list don't count.
std::atomic<std::ptrdiff_t> sanitizedMemory = 0;

void countMemory(std::size_t size, int sign) {
    constexpr std::size_t exitListBlock = 1040;
    if (size != exitListBlock)
        sanitizedMemory += sign * static_cast<std::ptrdiff_t>(size);
}

bool countSanitizedMemory() {
    return __sanitizer_install_malloc_and_free_hooks &&
           __sanitizer_install_malloc_and_free_hooks(
               [](const volatile void*, std::size_t size) { countMemory(size, 1); },
               [](const volatile void* block) {
                   countMemory(__sanitizer_get_allocated_size(block), -1);
               });
}

Held countWhatIsHeld() {
    const auto entries = [](const char* folder) {
        return std::distance(fs::directory_iterator(folder), fs::directory_iterator());
    };
    static const bool isSanitized = countSanitizedMemory();
    return {
        isSanitized ? sanitizedMemory.load() : static_cast<std::ptrdiff_t>(mallinfo2().uordblks),
        entries("/proc/self/fd"), entries("/proc/self/task")};
}

TEST_F(BusyModuleTest, AThousandVisitsLeaveNothingBehind) {
    // The sanitizers slow the visits down.
    const int visits = __sanitizer_get_allocated_size ? 100 : 1000;
    // Its search for lost memory at every unloading is for other tests.
    unsetenv("PLATFORM_LEAK_CHECK");

    const auto visit = [] {
        const PrinterDriver driver(u"Office");
        driver.capabilityTexts<64>(DC_PAPERNAMES);
        driver.merge(driver.defaultSettings());
    };
    // What is made once and kept, by the platform and the libraries below it, is there then.
    for (int i = 0; i < 10; ++i)
        visit();
    const Held before = countWhatIsHeld();
    for (int i = 0; i < visits; ++i)
        visit();
    const Held after = countWhatIsHeld();
    EXPECT_LT(after.memory - before.memory, visits * 10);
    EXPECT_EQ(after.files, before.files);
    EXPECT_EQ(after.threads, before.threads);
    EXPECT_FALSE(GetModuleHandleW(u"lumbexui.dll"));
    EXPECT_FALSE(GetModuleHandleW(u"lumbexcd.dll"));
}

}  // namespace
