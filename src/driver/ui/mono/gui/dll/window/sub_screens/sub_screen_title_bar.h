#pragma once

#include <windef.h>

#include <array>
#include <string>
#include <vector>

class LocalStorage;

// The band of colours above a sub-screen, with its title.
class SubScreenTitleBar {
public:
    // From the document that the sheet's settings name; nothing happens while that stays the same.
    void loadColours(LocalStorage& storage);
    void paintGradient(HDC context, const RECT& area) const;
    void paintText(HDC context, const std::u16string& text, HANDLE font, POINT position) const;

private:
    using Colour = std::array<BYTE, 3>;
    // Each runs from its first colour, at the top, to its last.
    using Bar = std::vector<Colour>;

    std::vector<Bar> bars_;
    Colour textColour_{};
    std::u16string source_;
};
