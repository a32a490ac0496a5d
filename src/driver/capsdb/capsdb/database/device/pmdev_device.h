#pragma once

#include <memory>
#include <span>

#include "database/device/device_status.h"
#include "database/device/pmdev_functions.h"
#include "foundation/system/dll_file.h"

// The device management functions of one module.
struct PMDevFunctions {
    // False when the module lacks one.
    bool bind(const DllFile& module);

    decltype(&PMDevClose) close = nullptr;
    decltype(&PMDevConnectInfo) connectInfo = nullptr;
    decltype(&PMDevGetCategory) getCategory = nullptr;
    decltype(&PMDevGetInfo) getInfo = nullptr;
    decltype(&PMDevFreeInfo) freeInfo = nullptr;
    decltype(&PMDevGetFuncCategory) getFuncCategory = nullptr;
    decltype(&PMDevGetFuncInfo) getFuncInfo = nullptr;
    decltype(&PMDevFreeFuncInfo) freeFuncInfo = nullptr;

    // Null in modules without them.
    bool hasMediaTypes() const { return getMediaTypeList && freeMediaTypeList; }
    decltype(&PMDevGetMediaTypeList) getMediaTypeList = nullptr;
    decltype(&PMDevFreeMediaTypeList) freeMediaTypeList = nullptr;
};

// What the device tells; it goes back to the module when it is no longer needed.
struct PMDevRelease {
    const PMDevFunctions* functions;
    DWORD kind;
    bool isFunctionRecord;
    void operator()(const void* record) const;
};
template <class Record>
using PMDevAnswer = std::unique_ptr<const Record, PMDevRelease>;

struct MediaTypeRelease {
    decltype(&PMDevFreeMediaTypeList) free;
    void operator()(const PMDevMediaTypes* list) const { free(list, 0); }
};
using MediaTypeAnswer = std::unique_ptr<const PMDevMediaTypes, MediaTypeRelease>;

// An open connection to a device's management functions. Answers are null when it doesn't tell.
class PMDevDevice {
public:
    // Takes over the handle that the module opened. The functions must outlive the object.
    static std::unique_ptr<PMDevDevice> connect(const PMDevFunctions& functions, DWORD handle,
                                                DeviceStatus& status);
    ~PMDevDevice() { functions_.close(handle_, 0); }
    PMDevDevice(const PMDevDevice&) = delete;
    PMDevDevice& operator=(const PMDevDevice&) = delete;

    // `categories` names what is wanted and receives what the device has.
    PMDevAnswer<PMDevInformation> information(DWORD& categories) const;
    PMDevAnswer<PMDevFunctionInformation> functions(DWORD categories, DWORD kind) const;
    MediaTypeAnswer mediaTypes() const;

private:
    PMDevDevice(const PMDevFunctions& functions, DWORD handle)
        : functions_(functions), handle_(handle) {}

    const PMDevFunctions& functions_;
    DWORD handle_;
};

// A bitmap that the device doesn't tell is empty.
inline std::span<const BYTE> bitmap(const BYTE* bytes) {
    constexpr std::size_t bitmapSize = 256;
    return {bytes, bytes ? bitmapSize : 0};
}

// The items that are there.
template <class Item, class Visit>
void forEachItem(const PMDevList<Item>* list, Visit visit) {
    for (DWORD i = 0; list && list->items && i < list->count; ++i) {
        if (list->items[i])
            visit(*list->items[i]);
    }
}
