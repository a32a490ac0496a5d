// The device management functions, which the modules lumbexcb.dll and QelApi.dll offer alike. Each
// answers 0 when it succeeded, else an error number. Parameters without a name are always 0.
#pragma once

#include <windef.h>

// A port of -1 stands for the usual one.
MODULE_EXPORT DWORD PMDevOpen(const char* address, LONG port, DWORD, DWORD* handle);
MODULE_EXPORT DWORD PMDevClose(DWORD handle, DWORD);
MODULE_EXPORT DWORD PMDevConnectInfo(DWORD handle, DWORD, DWORD, DWORD* state);

// A device tells about itself in categories. `categories` holds those that are wanted and receives
// those that it has; the record then has an entry for each, or null.
enum PMDevCategory : DWORD {
    PMDevSystemName = 0x1,
    PMDevTrays = 0x2,
    PMDevOptions = 0x40,
    PMDevLocalOptions = 0x80,
    PMDevColors = 0x100,
    PMDevFlaggedNameList = 0x800,
    PMDevSystemMemory = 0x4000,
};
MODULE_EXPORT DWORD PMDevGetCategory(DWORD handle, DWORD, DWORD, DWORD* categories);
MODULE_EXPORT DWORD PMDevGetInfo(DWORD handle, DWORD categories, DWORD, DWORD kind, DWORD, DWORD,
                                 const void** record);
MODULE_EXPORT void PMDevFreeInfo(const void* record, DWORD kind, DWORD);

// The same for its functions; `set` is always 1. Records of PMDevInterpreterKind go back through
// PMDevFreeInfo.
enum PMDevFunctionCategory : DWORD {
    PMDevInterpreters = 0x4,
    PMDevDeviceTexts = 0x200,
    PMDevFunctionSwitch = 0x400,
    PMDevCopyControlSettings = 0x800,
    PMDevGenericFunctions = 0x1000,
};
enum PMDevRecordKind : DWORD {
    PMDevSwitchKind = 1,
    PMDevInterpreterKind = 3,
    PMDevFunctionKind = 4,
};
MODULE_EXPORT DWORD PMDevGetFuncCategory(DWORD handle, DWORD set, DWORD, DWORD, DWORD* categories);
MODULE_EXPORT DWORD PMDevGetFuncInfo(DWORD handle, DWORD set, DWORD categories, DWORD, DWORD kind,
                                     DWORD, DWORD, const void** record);
MODULE_EXPORT void PMDevFreeFuncInfo(DWORD set, const void* record, DWORD kind, DWORD);

template <class Item>
struct PMDevList {
    DWORD count;
    const Item* const* items;
};

struct PMDevSystem {
    const char* name;
    DWORD reserved;
    DWORD memorySize;  // in bytes
};
struct PMDevMemory {
    DWORD reserved;
    DWORD unitCount;
    DWORD unitSize;  // in bytes
};
struct PMDevColor {
    DWORD colorCount;
};
struct PMDevFlaggedName {
    const char* name;
    DWORD reserved;
    DWORD flag;
};
struct PMDevFlaggedNames {
    DWORD reserved[2];
    DWORD count;
    const PMDevFlaggedName* const* items;
};

// Bitmaps have 256 bytes.
struct PMDevTray {
    const char* name;
    DWORD reserved1[7];
    DWORD feedDimension;
    DWORD crossDimension;
    DWORD reserved2[5];
    DWORD mediaTypeBits;
    const BYTE* mediaTypes;
    const BYTE* customMediaTypes;
    DWORD reserved3;
    DWORD flags;
    DWORD dimensionUnit;
};
// As QelApi.dll has it; in millimetres.
struct QelTray {
    const char* name;
    DWORD reserved1[4];
    DWORD feedSize;
    DWORD crossSize;
    DWORD reserved2[7];
    DWORD mediaTypeBits;
    const BYTE* mediaTypes;
    DWORD reserved3;
    DWORD flags;
};

// Only lumbexcb.dll has these two.
struct PMDevMediaType {
    const char* name;
    DWORD characterSet;  // as IANA numbers it
    DWORD reserved;
    DWORD basePosition;  // of the type it is derived from, in this list and from 1; 0 for none
    DWORD bits;
    const BYTE* mediaTypes;
    const BYTE* customMediaTypes;
};
using PMDevMediaTypes = PMDevList<PMDevMediaType>;
MODULE_EXPORT DWORD PMDevGetMediaTypeList(DWORD handle, DWORD, DWORD, DWORD,
                                          const PMDevMediaTypes** list);
MODULE_EXPORT void PMDevFreeMediaTypeList(const PMDevMediaTypes* list, DWORD);

struct PMDevInformation {
    const PMDevSystem* system;
    const void* trays;  // a PMDevList of PMDevTray or of QelTray
    const void* reserved1[4];
    const PMDevList<DWORD>* options;
    const PMDevList<DWORD>* localOptions;
    const PMDevColor* color;
    const void* reserved2[2];
    const PMDevFlaggedNames* flaggedNames;
    const PMDevMemory* memory;
};

struct PMDevInterpreter {
    DWORD reserved[2];
    const char* name;
};
struct PMDevText {
    DWORD reserved[6];
    const char* text;
};
struct PMDevSwitch {
    DWORD reserved;
    DWORD state;  // 1 when the function is off
};
struct PMDevCopyControl {
    DWORD enabled;
    DWORD mode;
    DWORD type;
};

struct PMDevFunctionInformation {
    const void* reserved1[2];
    const PMDevList<PMDevInterpreter>* interpreters;
    const void* reserved2[5];
    const PMDevList<PMDevText>* texts;
    const PMDevSwitch* functionSwitch;
    const PMDevCopyControl* copyControl;
    const PMDevList<DWORD>* genericFunctions;
};
