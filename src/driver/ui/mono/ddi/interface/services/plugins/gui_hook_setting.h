#pragma once

#include <windef.h>

class MetaDataIF;

// The plug-ins that bring pages of their own, each called by its name; a missing one does nothing.
// lumbexug calls this object: the order of the operations is their contract.
class GuiHookSettingIF {
public:
    virtual ~GuiHookSettingIF() = default;
    // Before the plug-in's page is shown, and after it.
    virtual void callFunction300(const WCHAR* plugIn) = 0;
    virtual void callFunction301(const WCHAR* plugIn) = 0;
    // Shows a page; the empty name stands for the plug-in's first.
    virtual void callFunction302(const WCHAR* plugIn, const WCHAR* page, HWND owner,
                                 MetaDataIF* settings, bool rightToLeft) = 0;
};
