#pragma once

#include <memory>

#include "devmode/capabilities/caps_db.h"
#include "devmode/databases/device_db.h"
#include "devmode/databases/media_type_db.h"
#include "devmode/databases/paper_db.h"
#include "devmode/wording/lang_db.h"
#include "services/plugins/hook_settings.h"

// Makes each database when it is first asked for, and owns it. Null after a failure, which the next
// call tries to mend; nothing throws.
class DatabaseFactoryIF {
public:
    virtual ~DatabaseFactoryIF() = default;
    virtual CapsDBIF* getCapsDB() = 0;
    virtual LangDBIF* getLangDB() = 0;
    virtual PaperDB* getPaperDB() = 0;
    virtual DeviceDBIF* getDeviceDB() = 0;
    virtual MediaTypeDB* getMediaTypeDB() = 0;
    virtual CapsExtensionHost* getCapsDBHookSetting() = 0;
    virtual GuiHookSettingIF* getGuiHookSetting() = 0;
    virtual RenderHookSettingIF* getRenderHookSetting() = 0;
    virtual UiEventHookIF* getUiEventHook() = 0;
};

class DatabaseFactory : public DatabaseFactoryIF {
public:
    // Null unless environment and context are given. All arguments must outlive the object.
    static std::unique_ptr<DatabaseFactory> create(const PrinterEnvironment& environment,
                                                   const DriverContext* context,
                                                   const CapsDBDll* binding);

    CapsDBIF* getCapsDB() override;
    LangDBIF* getLangDB() override;
    PaperDB* getPaperDB() override;
    DeviceDBIF* getDeviceDB() override;
    MediaTypeDB* getMediaTypeDB() override;
    CapsExtensionHost* getCapsDBHookSetting() override;
    GuiHookSettingIF* getGuiHookSetting() override;
    RenderHookSettingIF* getRenderHookSetting() override;
    UiEventHookIF* getUiEventHook() override;

private:
    DatabaseFactory(const PrinterEnvironment& environment, const DriverContext* context,
                    const CapsDBDll* binding)
        : environment_(environment), context_(context), binding_(binding) {}

    template <class Setting>
    Setting* makeHookSetting(std::unique_ptr<Setting>& setting);

    PrinterEnvironment environment_;
    const DriverContext* context_;
    const CapsDBDll* binding_;
    // The database closes its plug-ins' items when it goes.
    std::unique_ptr<HookModuleList> hookModules_;
    std::unique_ptr<CapsDBHookSetting> capsDBHooks_;
    std::unique_ptr<GuiHookSetting> guiHooks_;
    std::unique_ptr<RenderHookSetting> renderHooks_;
    std::unique_ptr<UiEventHook> uiEventHooks_;
    std::unique_ptr<MediaTypeDB> mediaTypeDB_;
    // Before the databases that ask it.
    std::unique_ptr<CapsDB> capsDB_;
    std::unique_ptr<LangDB> langDB_;
    std::unique_ptr<PaperDB> paperDB_;
    std::unique_ptr<DeviceDB> deviceDB_;
};
