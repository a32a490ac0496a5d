// A dialog whose procedure writes down what its controls tell.
#pragma once

#include <gtest/gtest.h>
#include <platform/person.h>
#include <winuser.h>

#include <map>
#include <string>
#include <vector>

class WindowTest : public ::testing::Test {
protected:
    WindowTest();
    ~WindowTest() override;

    HWND add(const char16_t* className, const char16_t* text, DWORD style, int id, RECT area,
             DWORD extendedStyle = WS_EX_NOPARENTNOTIFY);
    // Shows the dialog, with the keyboard in it.
    void show();
    // The notifications since the last call, each as "id:code".
    std::string takeTold();

    HWND dialog = nullptr;
    // What the procedure does with a notification before it returns.
    std::function<void(int id, int code)> whenTold;
    // Answers of its own to other messages.
    std::map<UINT, std::function<INT_PTR(WPARAM, LPARAM)>> answers;

private:
    static INT_PTR CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

    std::vector<std::string> told_;
};
