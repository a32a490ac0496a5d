#pragma once

#include <memory>

#include "devmode/device_db.h"
#include "devmode/lang_db_if.h"
#include "devmode/media_type_db.h"
#include "devmode/paper_db.h"
#include "entry/caps_db_dll.h"
#include "entry/driver_context.h"
#include "foundation/caps_db_if.h"
#include "services/printer_environment.h"

class GuiHookSettingIF;
class RenderHookSettingIF;
class UiEventHookIF;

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
};
