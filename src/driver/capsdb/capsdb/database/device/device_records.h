// What the providers of device information tell, in the model's keywords.
#pragma once

#include "database/device/device_keywords.h"
#include "foundation/system/basic_types.h"

struct DeviceTrayRecord {
    std::u16string trayKeyword = {};
    std::u16string paperSize = {};
    std::u16string paperOrientation = {};
    std::u16string mediaType = {};
    bool trayFlag = false;
};
using DeviceTrayRecords = std::vector<DeviceTrayRecord>;

// One record for each tray of the model that the device's tray stands for.
inline void addTrayRecords(DeviceTrayRecords& trays, const WideStrings& trayKeywords,
                           const PaperSizeKeyword& paper, const std::u16string& mediaType,
                           DWORD flags) {
    for (const std::u16string& tray : trayKeywords)
        trays.push_back({tray, paper.size, paper.orientation, mediaType, (flags & 1) != 0});
}

struct CopyControlSettings {
    bool enabled = false;
    std::u16string controlMode;
    std::u16string controlType;
};
