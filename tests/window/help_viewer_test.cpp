#include "window/help_viewer.h"

#include <libloaderapi.h>

#include <platform/person.h>

#include "foundation/printer/printer_handle.h"
#include "support/fake_meta_data.h"
#include "support/fake_wordings.h"
#include "support/platform_test.h"
#include "support/test_package.h"
#include "support/test_printer.h"

namespace {

class HelpViewerTest : public PlatformTest {
protected:
    HelpViewerTest() {
        lock.initialize();
        addTestPrinter(u"Printer");
        printer = PrinterHandle::create(u"Printer", 0, 0);
        storage = LocalStorage::create(u"Driver", u"printer:1",
                                       writeTestPackage("package.cfz", {{"gui/help/help.json", R"({
                                           "page": "basic.htm", "page_paper": "quality.htm",
                                           "paper": "index.htm", "tray*": "finishing.htm"})"}}),
                                       {}, u"cfz");
    }
    ~HelpViewerTest() override {
        FreeLibrary(module);
        lock.destroy();
    }

    CriticalSection lock;
    // Its packages lie beside it.
    HMODULE module = LoadLibraryW(u"Z:" SHEET_MODULE);
    std::unique_ptr<PrinterHandle> printer;
    std::shared_ptr<LocalStorage> storage;
    FakeWordings wordings;
    FakeMetaData settings{nullptr, &wordings};
};

TEST_F(HelpViewerTest, FindsTheNearestPageInALanguageThatIsThere) {
    const struct {
        std::u16string language, screen, component;
        // Of the page; empty when there is none.
        std::u16string title;
    } cases[]{
        {u"english", u"page", u"paper", u"Colour and quality"},
        {u"klingon", u"other", u"paper", u"Printer settings"},
        {u"english", u"other", u"tray1", u"Stapling and folding"},
        {u"english", u"other", u"copies", u""},
    };
    for (const auto& [language, screen, component, title] : cases) {
        SCOPED_TRACE(testing::PrintToString(screen + u" " + component));
        wordings.language = language;
        HelpViewer viewer(module, &lock, printer.get(), &settings, storage, nullptr);
        viewer.showContextHelp(screen, component);
        const HWND window = title.empty() ? nullptr : platform::findWindow(title);
        EXPECT_EQ(window != nullptr, !title.empty());
        if (window)
            SendMessageW(window, WM_CLOSE, 0, 0);
    }
}

TEST_F(HelpViewerTest, APageForAllTopicsComesLast) {
    storage->writeString(u"gui/help", u"help", u".%", u"index.htm", {u"*"});
    HelpViewer viewer(module, &lock, printer.get(), &settings, storage, nullptr);
    viewer.showScreenHelp(u"tray1", u"");
    const HWND window = platform::findWindow(u"Stapling and folding");
    EXPECT_TRUE(window);
    if (window)
        SendMessageW(window, WM_CLOSE, 0, 0);
}

}  // namespace
