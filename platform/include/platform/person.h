// Works the windows as a person does: what a test sees, clicks and types. Everything goes in where
// the desktop's own input does, so that modal dialogs and access keys count. Only for the thread
// that has the windows.
#pragma once

#include <winuser.h>

#include <functional>
#include <string>
#include <string_view>

#pragma GCC visibility push(default)
namespace platform {

// The uppermost window with this title; null when none is shown.
HWND findWindow(std::u16string_view title);
// The first shown control within the window; "&" in its text doesn't count.
HWND findControl(HWND window, std::u16string_view text);
HWND findControl(HWND window, int id);
std::u16string textOf(HWND window);

// In the control's middle, or at a point of its client area.
void click(HWND control);
void click(HWND control, POINT point);
void doubleClick(HWND control);
// Notches away from the person are positive.
void turnWheel(HWND control, int notches);
// With the button in the window's title bar.
void closeByTitleBar(HWND window);

struct Modifiers {
    bool shift = false;
    bool control = false;
    bool alt = false;
};
// Keys go to the window that has the keyboard.
void pressKey(int virtualKey, Modifiers modifiers = {});
void typeText(std::u16string_view text);
// What a screen reader calls the control that has the keyboard, or the one that it looks at.
std::u16string readNameAloud();
std::u16string readNameAloud(HWND control);

// Clicks an entry of a list, drop-down list, tree or row of tabs. False when there is none.
bool choose(HWND control, std::u16string_view entry);

// Lets the mouse rest over a point of the control. Answers the text that appears.
std::u16string restMouse(HWND control, POINT point);

// Lets the windows do what waits to be done.
void letWindowsWork();

// The next modal window is handed to the function as soon as it works. Several wait in turn.
void whenDialogOpens(std::function<void(HWND dialog)> function);

bool savePicture(HWND window, const std::string& file);
// As it is shown, 0x00BBGGRR.
COLORREF pixelOf(HWND window, POINT point);

}  // namespace platform
#pragma GCC visibility pop
