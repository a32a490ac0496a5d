// The plug-ins of each kind as the rest of the driver calls them. The order of the operations is
// the contract of other modules.
#pragma once

#include "database/interface/extension_host.h"
#include "services/plugins/gui_hook_setting.h"
#include "services/plugins/hook_module_list.h"
#include "services/plugins/ui_event_hook_setting.h"

// Plug-ins that add items to the capabilities database.
class CapsDBHookSetting : public CapsExtensionHost {
public:
    explicit CapsDBHookSetting(const HookModuleList& modules) : modules_(modules) {}

    ExtensionName_S* extensionNames() override;
    void releaseNames(ExtensionName_S* names) override;
    void open(const WCHAR* module, const CapsExtensionCallbacks_S* callbacks) override;
    void close(const WCHAR* module) override;
    ExtensionItemDefinition_S* itemDefinitions(const WCHAR* module) override;
    DWORD setItemValue(const WCHAR* module, const WCHAR* itemName, const WCHAR* value) override;
    ExtensionItem_S* itemDetail(const WCHAR* module, const WCHAR* itemName) override;
    void evaluateItem(const WCHAR* module, const WCHAR* itemName, DWORD* changed) override;
    void notify(const WCHAR* module, DWORD argument) override;
    void releaseNode(const WCHAR* module, void* node) override;

private:
    const HookModuleList& modules_;
};

// Plug-ins with pages of their own.
class GuiHookSetting : public GuiHookSettingIF {
public:
    explicit GuiHookSetting(const HookModuleList& modules) : modules_(modules) {}

    void callFunction300(const WCHAR* plugIn) override;
    void callFunction301(const WCHAR* plugIn) override;
    void callFunction302(const WCHAR* plugIn, const WCHAR* page, HWND owner, MetaDataIF* settings,
                         bool rightToLeft) override;

private:
    const HookModuleList& modules_;
};

// Plug-ins of the rendering half, which asks for this object.
class RenderHookSettingIF {
public:
    virtual ~RenderHookSettingIF() = default;
    virtual void callFunction200() = 0;
    virtual void callFunction201() = 0;
    virtual bool callFunction202(ULONG_PTR a, ULONG_PTR b, ULONG_PTR c, ULONG_PTR d,
                                 ULONG_PTR e) = 0;
};
class RenderHookSetting : public RenderHookSettingIF {
public:
    explicit RenderHookSetting(const HookModuleList& modules) : modules_(modules) {}

    void callFunction200() override;
    void callFunction201() override;
    bool callFunction202(ULONG_PTR a, ULONG_PTR b, ULONG_PTR c, ULONG_PTR d, ULONG_PTR e) override;

private:
    const HookModuleList& modules_;
};

// Whom a job's data are handed when the plug-ins are through with an event.
class JobDataReceiver {
public:
    virtual ~JobDataReceiver() = default;
    virtual void commitJobData(bool succeeded) = 0;
};

// Plug-ins that take part when the driver is installed and when documents are printed.
class UiEventHookIF {
public:
    virtual ~UiEventHookIF() = default;
    // As callEvent, with a preview of faxes that is shown again until it is accepted, and the job's
    // data handed over after each round.
    virtual bool dispatchEvent(const WCHAR* event, UiEventHookSettingIF* setting,
                               JobDataReceiver* job, PrinterHandle* printer) = 0;
    // Ends with the first plug-in that fails.
    virtual bool callEvent(const WCHAR* event, UiEventHookSettingIF* setting) = 0;
    virtual void callDriverEvent(const WCHAR* event, UiEventHookSettingIF* setting) = 0;
    virtual bool callCoverLetter(ULONG_PTR a, ULONG_PTR b) = 0;
};
class UiEventHook : public UiEventHookIF {
public:
    explicit UiEventHook(const HookModuleList& modules) : modules_(modules) {}

    bool dispatchEvent(const WCHAR* event, UiEventHookSettingIF* setting, JobDataReceiver* job,
                       PrinterHandle* printer) override;
    bool callEvent(const WCHAR* event, UiEventHookSettingIF* setting) override;
    void callDriverEvent(const WCHAR* event, UiEventHookSettingIF* setting) override;
    bool callCoverLetter(ULONG_PTR a, ULONG_PTR b) override;

private:
    const HookModuleList& modules_;
};
