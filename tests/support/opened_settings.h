#pragma once

#include "devmode/databases/database_factory.h"
#include "devmode/record/validation.h"

// One task's settings, as the exports of lumbexui open them for a printer.
class OpenedSettings : public MetaDataIF {
public:
    OpenedSettings(HMODULE module, const std::u16string& printerName, DWORD callFlags);
    ~OpenedSettings() override;

    CapsDBIF* getCapsDB() override { return factory_->getCapsDB(); }
    LangDBIF* getLangDB() override { return factory_->getLangDB(); }
    PaperDB* getPaperDB() override { return factory_->getPaperDB(); }
    DeviceDBIF* getDeviceDB() override { return factory_->getDeviceDB(); }
    MediaTypeDB* getMediaTypeDB() override { return factory_->getMediaTypeDB(); }
    CapsExtensionHost* getCapsDBHookSetting() override { return nullptr; }
    GuiHookSettingIF* getGuiHookSetting() override { return nullptr; }
    RenderHookSettingIF* getRenderHookSetting() override { return nullptr; }
    UiEventHookIF* getUiEventHookSetting() override { return nullptr; }
    const DriverContext* getDriverContext() override { return &context_; }

    const PrinterEnvironment& environment() const { return environment_; }
    // Takes part with the core and plug-in streams.
    ValidationIF& validation() { return *validation_; }

    // The items that a DEVMODE carries.
    WideStrings devmodeItems();
    std::u16string value(const WCHAR* item);
    bool set(const WCHAR* item, const std::u16string& value);

private:
    CriticalSection lock_;
    std::unique_ptr<PrinterHandle> printer_;
    PrinterEnvironment environment_;
    DriverContext context_;
    std::unique_ptr<DatabaseFactory> factory_;
    std::unique_ptr<Encrypt> translator_;
    std::unique_ptr<Validation> validation_;
};
