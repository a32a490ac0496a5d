// The common sheet's own page: a tree of options, and a control for the chosen one.
#pragma once

#include <commctrl.h>
#include <compstui.h>

#include <span>
#include <string>

namespace platform {

class OptionPage {
public:
    // The options stay with the caller.
    explicit OptionPage(const COMPROPSHEETUI& source);
    OptionPage(const OptionPage&) = delete;
    OptionPage& operator=(const OptionPage&) = delete;

    HPROPSHEETPAGE createPage();

private:
    static INT_PTR CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    INT_PTR answer(UINT message, WPARAM wParam, LPARAM lParam);
    INT_PTR answerNotice(const NMHDR& header);

    void createControls();
    HWND add(LPCWSTR className, DWORD style, RECT area, DWORD extendedStyle = 0);
    void fillTree();
    void showControl();
    void takeNumber(LONG value);
    void takeFromControl();
    CPSUICBPARAM makeEvent(WORD reason) const;
    void tellChange(LONG formerChoice);

    bool isType(BYTE type) const;
    std::u16string valueOf(const OPTITEM& option) const;

    const COMPROPSHEETUI source_;
    const std::span<OPTITEM> options_;
    OPTITEM* current_ = nullptr;
    // While the controls are filled, what they tell is no person's doing.
    bool isFilling_ = false;

    HWND page_ = nullptr;
    HWND tree_ = nullptr;
    HWND label_ = nullptr;
    HWND choices_ = nullptr;
    HWND text_ = nullptr;
    HWND arrows_ = nullptr;
    int textWidth_ = 0;
};

}  // namespace platform
