#pragma once

class CapsDBIF;
class CapsExtensionHost;
class DeviceDBIF;
class DriverContext;
class GuiHookSettingIF;
class LangDBIF;
class MediaTypeDB;
class PaperDB;
class RenderHookSettingIF;
class UiEventHookIF;

// Everything that can be asked about the configured printer, for one task. lumbexug calls this
// object: the order of the operations is their contract. The answers are borrowed, and null when
// they can't be made.
class MetaDataIF {
public:
    virtual ~MetaDataIF() = default;
    virtual CapsDBIF* getCapsDB() = 0;
    virtual LangDBIF* getLangDB() = 0;
    virtual PaperDB* getPaperDB() = 0;
    virtual DeviceDBIF* getDeviceDB() = 0;
    virtual MediaTypeDB* getMediaTypeDB() = 0;
    virtual CapsExtensionHost* getCapsDBHookSetting() = 0;
    virtual GuiHookSettingIF* getGuiHookSetting() = 0;
    virtual RenderHookSettingIF* getRenderHookSetting() = 0;
    virtual UiEventHookIF* getUiEventHookSetting() = 0;
    virtual const DriverContext* getDriverContext() = 0;
};
