#pragma once

#include <windef.h>

#include <map>
#include <memory>

#include "foundation/system/basic_types.h"

class CriticalSection;
class DllFile;
class LocalStorage;
class MetaDataIF;
class PrinterHandle;

// Draws settings as a picture: a module of the driver's plug-in package.
class PainterPlugin {
public:
    using Values = std::map<std::u16string, std::u16string>;

    // The document at `configFileUri` names the settings that the plug-in needs. Empty when there
    // is no such plug-in.
    static std::shared_ptr<PainterPlugin> create(CriticalSection* lock, HMODULE module,
                                                 PrinterHandle* printer,
                                                 const std::shared_ptr<LocalStorage>& storage,
                                                 const std::u16string& configFileUri,
                                                 const std::u16string& dllName);
    ~PainterPlugin();
    PainterPlugin(const PainterPlugin&) = delete;
    PainterPlugin& operator=(const PainterPlugin&) = delete;

    // False when nothing was drawn. Settings without a value are left out.
    bool paint(const Values& values, HDC context);
    const WideStrings& itemList() const { return itemList_; }
    // When one of these changes, what was drawn before is to be wiped away.
    const WideStrings& eraseTriggerList() const { return eraseTriggerList_; }

private:
    struct ValueNode {
        const WCHAR* name;
        const WCHAR* value;
        ValueNode* next;
    };
    using ObjectHandle = void*;
    using CreateObject = ObjectHandle(WINAPI*)();
    using ReleaseObject = void(WINAPI*)(ObjectHandle);
    using PaintImage = int(WINAPI*)(ObjectHandle, ValueNode*, HDC);

    PainterPlugin() = default;

    std::unique_ptr<DllFile> module_;
    ReleaseObject releaseObject_ = nullptr;
    PaintImage paintImage_ = nullptr;
    ObjectHandle object_ = nullptr;
    WideStrings itemList_;
    WideStrings eraseTriggerList_;
};

// Painters know no languages: beside the watermark's value they get what the user reads of it.
void addWatermarkWording(PainterPlugin::Values& values, MetaDataIF* settings);
