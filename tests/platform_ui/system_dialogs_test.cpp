/*
 * Drives the system's save, open and folder dialogs by keyboard and checks the path or error they
 * give back. The dialog calls block until the user answers, so a test first hands whenDialogOpens
 * the keys to press and then makes the call. The file dialogs share one request, set up in ask(),
 * while the folder dialog also reports through a callback.
 */
#include <commdlg.h>
#include <platform/control.h>
#include <shlobj.h>
#include <windows.h>

#include <filesystem>
#include <fstream>

#include "platform_ui/support/window_fixture.h"
#include "support/platform_test.h"

using namespace platform;

namespace {

// C:\files holds "old.ppo".
class SystemDialogTest : public PlatformTest {
protected:
    SystemDialogTest() {
        std::filesystem::create_directories(rootFolder() + "/c/files");
        std::ofstream(rootFolder() + "/c/files/old.ppo") << "old";
    }

    struct Answer {
        BOOL isAccepted;
        std::u16string path;
        DWORD error;
    };
    static Answer ask(decltype(&GetOpenFileNameW) dialog, DWORD flags, DWORD capacity = MAX_PATH) {
        // The buffer works both ways: the pattern goes in as the initial name, and the chosen path
        // comes out.
        WCHAR path[MAX_PATH] = u"*.ppo";
        OPENFILENAMEW request{};
        request.lStructSize = sizeof request;
        // The literal's own terminator is the second null, which ends the list of filters.
        request.lpstrFilter = u"Overlay Data File (*.ppo)\0*.ppo\0";
        request.nFilterIndex = 1;
        request.lpstrFile = path;
        // May be less than the array really holds, to provoke the error for a short buffer.
        request.nMaxFile = capacity;
        request.lpstrInitialDir = u"C:\\files";
        request.lpstrDefExt = u"ppo";
        request.Flags = flags;
        const BOOL isAccepted = dialog(&request);
        // The error tells cancelling from failing: both give FALSE, but cancelling leaves the code
        // at 0.
        return {isAccepted, isAccepted ? path : u"", CommDlgExtendedError()};
    }
    static void typeAndAccept(std::u16string_view name) {
        typeText(name);
        pressKey(VK_RETURN);
    }
};

TEST_F(SystemDialogTest, AFileIsSavedUnderTheTypedName) {
    // The typed name has no extension, so lpstrDefExt makes new.ppo of it.
    whenDialogOpens([](HWND) { typeAndAccept(u"new"); });
    const Answer saved = ask(GetSaveFileNameW, OFN_OVERWRITEPROMPT | OFN_NOREADONLYRETURN);
    EXPECT_TRUE(saved.isAccepted);
    EXPECT_EQ(u"C:\\files\\new.ppo", saved.path);

    // The full path takes 16 characters and a null, far more than the 5 allowed.
    whenDialogOpens([](HWND) { typeAndAccept(u"new"); });
    EXPECT_EQ(DWORD{FNERR_BUFFERTOOSMALL}, ask(GetSaveFileNameW, 0, 5).error);
}

TEST_F(SystemDialogTest, OnlyAFileThatIsThereIsOpened) {
    whenDialogOpens([](HWND) { typeAndAccept(u"old.ppo"); });
    EXPECT_EQ(u"C:\\files\\old.ppo", ask(GetOpenFileNameW, OFN_FILEMUSTEXIST).path);

    whenDialogOpens([](HWND) { pressKey(VK_ESCAPE); });
    const Answer cancelled = ask(GetOpenFileNameW, OFN_FILEMUSTEXIST);
    EXPECT_FALSE(cancelled.isAccepted);
    EXPECT_EQ(0u, cancelled.error);
}

int CALLBACK tellFolder(HWND dialog, UINT message, LPARAM place, LPARAM data) {
    WCHAR path[MAX_PATH];
    // An item without a file system path leaves the status text and the told folder as they were.
    if (message == BFFM_SELCHANGED &&
        SHGetPathFromIDListW(reinterpret_cast<const ITEMIDLIST*>(place), path)) {
        SendMessageW(dialog, BFFM_SETSTATUSTEXTW, 0, reinterpret_cast<LPARAM>(path));
        *reinterpret_cast<std::u16string*>(data) = path;
    }
    return 0;
}

TEST_F(SystemDialogTest, TheChosenFolderIsTold) {
    std::u16string told;
    BROWSEINFOW request{};
    request.lpszTitle = u"Folder for scans";
    request.ulFlags = BIF_RETURNONLYFSDIRS | BIF_STATUSTEXT;
    request.lpfn = tellFolder;
    request.lParam = reinterpret_cast<LPARAM>(&told);
    // Enter takes the folder selected at the start. Which one that is doesn't matter, since the
    // callback's path is compared with the result's.
    whenDialogOpens([](HWND) { pressKey(VK_RETURN); });
    ITEMIDLIST* place = SHBrowseForFolderW(&request);
    ASSERT_TRUE(place);
    WCHAR path[MAX_PATH];
    EXPECT_TRUE(SHGetPathFromIDListW(place, path));
    EXPECT_EQ(told, path);
    // The returned list belongs to the caller.
    CoTaskMemFree(place);

    whenDialogOpens([](HWND) { pressKey(VK_ESCAPE); });
    EXPECT_FALSE(SHBrowseForFolderW(&request));
}

}  // namespace
