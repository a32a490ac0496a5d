/*
 * Shows a driver's property sheet or, on request, saves a picture of each page without waiting for
 * a user. showSheet hands the request to CommonPropertySheetUIW, which calls makeSheet for each
 * stage, and makeSheet passes the call on to the driver. For pictures, a callback set up
 * beforehand walks through the tabs and presses Cancel, which lets the sheet end.
 */
#include "sheets/sheet_module.h"

#include <commctrl.h>
#include <platform/person.h>
#include <windows.h>

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <utility>

namespace {

// The driver's own pages under the host's title.
LONG CALLBACK makeSheet(PROPSHEETUI_INFO* info, LPARAM parameter) {
    const auto& request = *reinterpret_cast<const SheetRequest*>(info->lParamInit);
    if (info->Reason == PROPSHEETUI_REASON_GET_INFO_HEADER)
        reinterpret_cast<PROPSHEETUI_INFO_HEADER*>(parameter)->pTitle =
            const_cast<LPWSTR>(request.title.c_str());
    // The driver expects its own header in lParamInit. The request goes back afterwards, because
    // the next call reads it from there.
    const LPARAM own = std::exchange(info->lParamInit, request.parameter);
    const LONG answer = request.makePages(info, parameter);
    info->lParamInit = own;
    return answer;
}

void savePictures(HWND sheet, const std::string& folder) {
    std::error_code ignored;
    // A failure here shows up when the first picture can't be written.
    std::filesystem::create_directories(folder, ignored);
    const auto tabs = reinterpret_cast<HWND>(SendMessageW(sheet, PSM_GETTABCONTROL, 0, 0));
    const LRESULT count = SendMessageW(tabs, TCM_GETITEMCOUNT, 0, 0);
    for (int page = 0; page < count; ++page) {
        SendMessageW(sheet, PSM_SETCURSEL, page, 0);
        // The chosen page needs a turn to paint before its picture is taken.
        platform::letWindowsWork();
        const std::string file = folder + "/" + std::to_string(page + 1) + ".png";
        if (!platform::savePicture(sheet, file))
            throw std::runtime_error("can't write " + file);
    }
}

}  // namespace

bool showSheet(const SheetRequest& request) {
    std::string failure;
    if (!request.pictureFolder.empty()) {
        // Pictures need no screen.
        setenv("QT_QPA_PLATFORM", "offscreen", 0);
        platform::whenDialogOpens([&](HWND sheet) {
            try {
                savePictures(sheet, request.pictureFolder);
            } catch (const std::exception& error) {
                // Kept instead of thrown through the dialog's code; it is thrown below, once the
                // sheet has closed.
                failure = error.what();
            }
            platform::click(platform::findControl(sheet, IDCANCEL));
        });
    }
    if (const HDC screen = GetDC(nullptr))
        ReleaseDC(nullptr, screen);
    else
        throw std::runtime_error("--pictures FOLDER saves the pages without a display");
    // Holds if nobody sets a result: the sheet then counts as cancelled.
    DWORD result = CPSUI_CANCEL;
    if (CommonPropertySheetUIW(nullptr, makeSheet, reinterpret_cast<LPARAM>(&request), &result) < 0)
        throw std::runtime_error("the driver has no sheet to show");
    if (!failure.empty())
        throw std::runtime_error(failure);
    return result == CPSUI_OK;
}
