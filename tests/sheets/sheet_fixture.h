/*
 * Opens a printer's sheets through the driver's exports and gives tests the moves of a person. A
 * test passes its work as a function, which runs while the sheet is open; controls are looked up
 * from sheet_, the window being worked in just now. Settings go in through input_ and come out in
 * output_, and a message box is answered at once and its text kept in boxes_.
 */
#pragma once

#include <platform/control.h>
#include <platform/person.h>
#include <prdrvcom.h>

#include "entry/printer_interface_fixture.h"
#include "foundation/text/text_conversion.h"

// The sheets of a printer, worked as a person does, through the driver's exports.
class SheetTest : public PrinterInterfaceTest {
protected:
    SheetTest() {
        platform::setMessageBoxHandler([this](const platform::MessageBoxCall& call) {
            boxes_.push_back(wideToUtf8(call.text));
            // The low four bits hold the kind of box. A question gets Yes, so a deletion that asks
            // goes ahead; others get OK.
            return (call.type & 0xF) == MB_YESNO ? IDYES : IDOK;
        });
        // The printer gets its folders.
        EXPECT_TRUE(CALL(DrvPrinterEvent)(printerName_.data(), PRINTER_EVENT_INITIALIZE, 0, 0));
        document_.hPrinter = device_.hPrinter = printer_;
        document_.pdmIn = &input_.dmPublic;
        document_.pdmOut = &output_.dmPublic;
        document_.fMode = DM_IN_BUFFER | DM_IN_PROMPT | DM_OUT_BUFFER;
        input_ = defaultDevmode(printer_);
    }

    // Somebody else opens the printer, with the rights that they have.
    void actAs(const std::u16string& user) {
        platform::setProcessUser(user);
        ClosePrinter(printer_);
        PRINTER_DEFAULTSW all{nullptr, nullptr, PRINTER_ALL_ACCESS};
        // A user without full rights is refused the first time, and the second call opens the
        // printer with default access. Both headers need the new handle, as the old one is closed.
        EXPECT_TRUE(OpenPrinterW(printerName_.c_str(), &printer_, &all) ||
                    OpenPrinterW(printerName_.c_str(), &printer_, nullptr));
        device_.hPrinter = document_.hPrinter = printer_;
    }

    // Both answer whether the settings were taken over.
    bool openPreferences(std::function<void()> work) {
        return open(CALL(DrvDocumentPropertySheets), reinterpret_cast<LPARAM>(&document_),
                    std::move(work));
    }
    bool openProperties(std::function<void()> work) {
        return open(CALL(DrvDevicePropertySheets), reinterpret_cast<LPARAM>(&device_),
                    std::move(work));
    }

    HWND control(std::u16string_view text) {
        const HWND found = platform::findControl(sheet_, text);
        EXPECT_TRUE(found) << wideToUtf8(text);
        return found;
    }
    // The control that a label stands for.
    HWND field(std::u16string_view label) {
        HWND next = control(label);
        // Steps over siblings without a tab stop. A disabled control still counts; if none is
        // left, the answer is null.
        do
            next = GetWindow(next, GW_HWNDNEXT);
        while (next && !(GetWindowLongPtrW(next, GWL_STYLE) & WS_TABSTOP));
        return next;
    }
    void choose(std::u16string_view label, std::u16string_view entry) {
        EXPECT_TRUE(platform::choose(field(label), entry)) << wideToUtf8(entry);
    }
    // Also the box below a group's title of the same words.
    void tick(std::u16string_view text) {
        HWND box = control(text);
        if ((GetWindowLongPtrW(box, GWL_STYLE) & BS_TYPEMASK) == BS_GROUPBOX)
            box = field(text);
        // The box is clicked without a look at its state, so a second tick clears it again.
        platform::click(box);
    }
    void type(std::u16string_view label, std::u16string_view text) {
        SetFocus(field(label));
        // Selects what is there, so the new text replaces it.
        platform::pressKey('A', {.control = true});
        platform::typeText(text);
    }
    void showPage(std::u16string_view title) {
        const auto tabs = reinterpret_cast<HWND>(SendMessageW(sheet_, PSM_GETTABCONTROL, 0, 0));
        EXPECT_TRUE(platform::choose(tabs, title)) << wideToUtf8(title);
    }
    // The work runs in the dialog that the button opens.
    void openDialog(std::u16string_view button, std::function<void(HWND dialog)> work) {
        bool opened = false;
        platform::whenDialogOpens([&](HWND dialog) {
            opened = true;
            // Lookups go to the dialog during the work and back to the sheet afterwards.
            const HWND sheet = std::exchange(sheet_, dialog);
            work(dialog);
            sheet_ = sheet;
        });
        platform::click(control(button));
        EXPECT_TRUE(opened) << wideToUtf8(button);
    }
    void press(int button) { platform::click(platform::findControl(sheet_, button)); }

    HWND sheet_ = nullptr;
    std::vector<std::string> boxes_;
    DrvDevmode_S input_{};
    DrvDevmode_S output_{};
    DOCUMENTPROPERTYHEADER document_{};
    DEVICEPROPERTYHEADER device_{};

private:
    bool open(PFNPROPSHEETUI maker, LPARAM parameter, std::function<void()> work) {
        platform::whenDialogOpens([&](HWND sheet) {
            sheet_ = sheet;
            work();
            // Work that presses no button, or whose OK is refused, leaves the sheet open;
            // cancelling it lets the call below return.
            if (IsWindow(sheet))
                press(IDCANCEL);
        });
        DWORD result = CPSUI_CANCEL;
        EXPECT_GT(CommonPropertySheetUIW(nullptr, maker, parameter, &result), 0);
        return result == CPSUI_OK;
    }
};
