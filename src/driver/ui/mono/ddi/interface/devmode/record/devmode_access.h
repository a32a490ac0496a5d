#pragma once

#include "services/record/drv_devmode.h"
#include "services/record/stream_access.h"

// Reads the settings that a DEVMODE carries in its streams. The DEVMODE is never changed and need
// not outlive the object.
class DevmodeAccess {
public:
    // Null for a DEVMODE of another driver and for one without readable settings.
    static std::unique_ptr<DevmodeAccess> create(const DEVMODEW* devmode);

    // The core stream's value or, when that is empty, the plug-in stream's.
    std::u16string getValue(std::u16string_view name) const;

private:
    DevmodeAccess() = default;

    Bytes coreStream_;
    std::unique_ptr<StreamAccess> core_;
    Bytes pluginStream_;
    std::unique_ptr<StreamAccess> plugin_;
};
