// The values by which devices name their trays.
#pragma once

#include <windef.h>

#include <string_view>

// A tray of the device may be one of several of the model.
struct TrayCode {
    DWORD code;
    std::u16string_view keyword;
};

inline constexpr TrayCode trayCodeTable[] = {
    {3, u"tray1"},
    {51, u"tray1roll"},
    {4, u"tray2"},
    {52, u"tray2roll"},
    {5, u"tray3"},
    {60, u"tray3"},
    {13, u"tray3"},
    {13, u"tray3lct"},
    {53, u"tray3roll"},
    {6, u"tray4"},
    {61, u"tray4"},
    {54, u"tray4roll"},
    {7, u"tray5"},
    {8, u"tray6"},
    {9, u"tray7"},
    {15, u"tray8"},
    {16, u"tray9"},
    {17, u"tray10"},
    {18, u"tray11"},
    {14, u"traya"},
    {1, u"bypasstray"},
    {1, u"paperfeedtray"},
    {2, u"bypasstray"},
    {11, u"tray3lct"},
    {11, u"largecapacitytray"},
    {101, u"interposer"},
    {103, u"interposeruppertray"},
    {102, u"interposerlowertray"},
    {104, u"bindinginterposer1"},
    {105, u"bindinginterposer2"},
};

struct TrayName {
    std::string_view deviceName;
    std::u16string_view keyword;
};

inline constexpr TrayName trayNameTable[] = {
    {"Tray 1", u"tray1"},
    {"Tray 1 (LCT)", u"tray1"},
    {"Tray 1 -Small Paper", u"tray1"},
    {"Paper Input Location 1", u"tray1roll"},
    {"Tray 1(Paper Roll 1)", u"tray1roll"},
    {"Paper Tray 1", u"tray1"},
    {"Tray 2", u"tray2"},
    {"Tray 2 -Small Paper", u"tray2"},
    {"Paper Input Location 2", u"tray2roll"},
    {"Tray 2(Paper Roll 2)", u"tray2roll"},
    {"Paper Tray 2", u"tray2"},
    {"Tray 3", u"tray3"},
    {"Tray 3 (small)", u"tray3"},
    {"Tray 3 -Small Paper", u"tray3"},
    {"Paper Tray 3", u"tray3"},
    {"Tray 3 (LCT)", u"tray3"},
    {"Paper Tray 3 (LCT)", u"tray3"},
    {"Tray 3(Cut Paper 1)", u"tray3"},
    {"Tray 3 (LCT)", u"tray3lct"},
    {"Paper Tray 3 (LCT)", u"tray3lct"},
    {"Tray 3(Paper Roll 3)", u"tray3roll"},
    {"Tray 4", u"tray4"},
    {"Tray 4 (small)", u"tray4"},
    {"Tray 4 -Small Paper", u"tray4"},
    {"Paper Tray 4", u"tray4"},
    {"Tray 4(Cut Paper 2)", u"tray4"},
    {"Tray 4(Paper Roll 4)", u"tray4roll"},
    {"Tray 5", u"tray5"},
    {"Tray 5 (small)", u"tray5"},
    {"Tray 5 -Small Paper", u"tray5"},
    {"Paper Tray 5", u"tray5"},
    {"Tray 6", u"tray6"},
    {"Tray 6 -Small Paper", u"tray6"},
    {"Paper Tray 6", u"tray6"},
    {"Tray 7", u"tray7"},
    {"Tray 7 -Small Paper", u"tray7"},
    {"Paper Tray 7", u"tray7"},
    {"Tray 8", u"tray8"},
    {"Tray T1", u"tray8"},
    {"Tray T2", u"tray9"},
    {"Tray T3", u"tray10"},
    {"Tray T4", u"tray11"},
    {"Tray A", u"traya"},
    {"(Multi) Bypass Tray", u"bypasstray"},
    {"Bypass Tray", u"bypasstray"},
    {"Paper Bypass Location", u"bypasstray"},
    {"Paper Bypass", u"bypasstray"},
    {"LCT", u"largecapacitytray"},
    {"Wide LCT", u"largecapacitytray"},
    {"Large Capacity Tray", u"largecapacitytray"},
    {"Interposer Tray", u"interposer"},
    {"Interposer Upper Tray", u"interposeruppertray"},
    {"Interposer Lower Tray", u"interposerlowertray"},
    {"Paper Feed Tray", u"paperfeedtray"},
    {"Binder Interposer Upper Tray", u"bindinginterposer1"},
    {"Binder Interposer Lower Tray", u"bindinginterposer2"},
};
