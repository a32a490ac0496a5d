#pragma once

#include "devmode/databases/database_factory.h"
#include "entry/driver_call.h"
#include "foundation/capabilities/meta_data_if.h"

class MetaData : public MetaDataIF {
public:
    // Throws when the databases can't be made. The call must outlive the object.
    explicit MetaData(const DriverCall& call);

    CapsDBIF* getCapsDB() override { return factory_->getCapsDB(); }
    LangDBIF* getLangDB() override { return factory_->getLangDB(); }
    PaperDB* getPaperDB() override { return factory_->getPaperDB(); }
    DeviceDBIF* getDeviceDB() override { return factory_->getDeviceDB(); }
    MediaTypeDB* getMediaTypeDB() override { return factory_->getMediaTypeDB(); }
    CapsExtensionHost* getCapsDBHookSetting() override { return factory_->getCapsDBHookSetting(); }
    GuiHookSettingIF* getGuiHookSetting() override { return factory_->getGuiHookSetting(); }
    RenderHookSettingIF* getRenderHookSetting() override {
        return factory_->getRenderHookSetting();
    }
    UiEventHookIF* getUiEventHookSetting() override { return factory_->getUiEventHook(); }
    const DriverContext* getDriverContext() override { return context_; }

private:
    const DriverContext* context_;
    std::unique_ptr<DatabaseFactory> factory_;
};
