#pragma once

#include "foundation/capabilities/meta_data_if.h"

// Settings of which a test gives what is asked.
class FakeMetaData : public MetaDataIF {
public:
    explicit FakeMetaData(CapsDBIF* capsDB, LangDBIF* langDB = nullptr)
        : capsDB_(capsDB), langDB_(langDB) {}

    CapsDBIF* getCapsDB() override { return capsDB_; }
    LangDBIF* getLangDB() override { return langDB_; }
    PaperDB* getPaperDB() override { return nullptr; }
    DeviceDBIF* getDeviceDB() override { return nullptr; }
    MediaTypeDB* getMediaTypeDB() override { return nullptr; }
    CapsExtensionHost* getCapsDBHookSetting() override { return nullptr; }
    GuiHookSettingIF* getGuiHookSetting() override { return nullptr; }
    RenderHookSettingIF* getRenderHookSetting() override { return nullptr; }
    UiEventHookIF* getUiEventHookSetting() override { return nullptr; }
    const DriverContext* getDriverContext() override { return nullptr; }

private:
    CapsDBIF* capsDB_;
    LangDBIF* langDB_;
};
