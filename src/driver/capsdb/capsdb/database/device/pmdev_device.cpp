#include "database/device/pmdev_device.h"

#include <winerror.h>

namespace {

// Errors that a later try may not have.
constexpr DWORD deviceTimedOut = 1053;
constexpr DWORD requestCancelled = 1223;

constexpr DWORD informationKind = 4;
constexpr DWORD functionSet = 1;

DeviceStatus connectStatus(DWORD error) {
    switch (error) {
        case ERROR_SUCCESS:
            return DeviceStatus::Success;
        case deviceTimedOut:
        case requestCancelled:
            return DeviceStatus::Transient;
        default:
            return DeviceStatus::Failure;
    }
}

}  // namespace

bool PMDevFunctions::bind(const DllFile& module) {
    module.find(getMediaTypeList, "PMDevGetMediaTypeList");
    module.find(freeMediaTypeList, "PMDevFreeMediaTypeList");
    return module.find(close, "PMDevClose") && module.find(connectInfo, "PMDevConnectInfo") &&
           module.find(getCategory, "PMDevGetCategory") && module.find(getInfo, "PMDevGetInfo") &&
           module.find(freeInfo, "PMDevFreeInfo") &&
           module.find(getFuncCategory, "PMDevGetFuncCategory") &&
           module.find(getFuncInfo, "PMDevGetFuncInfo") &&
           module.find(freeFuncInfo, "PMDevFreeFuncInfo");
}

void PMDevRelease::operator()(const void* record) const {
    if (isFunctionRecord)
        functions->freeFuncInfo(functionSet, record, kind, 0);
    else
        functions->freeInfo(record, kind, 0);
}

std::unique_ptr<PMDevDevice> PMDevDevice::connect(const PMDevFunctions& functions, DWORD handle,
                                                  DeviceStatus& status) {
    std::unique_ptr<PMDevDevice> device(new PMDevDevice(functions, handle));
    DWORD state = 0;
    status = connectStatus(functions.connectInfo(handle, 0, 0, &state));
    return status == DeviceStatus::Success ? std::move(device) : nullptr;
}

PMDevAnswer<PMDevInformation> PMDevDevice::information(DWORD& categories) const {
    const void* record = nullptr;
    if (functions_.getCategory(handle_, 0, 0, &categories) != ERROR_SUCCESS ||
        functions_.getInfo(handle_, categories, 0, informationKind, 0, 0, &record) != ERROR_SUCCESS)
        record = nullptr;
    return {static_cast<const PMDevInformation*>(record), {&functions_, informationKind, false}};
}

PMDevAnswer<PMDevFunctionInformation> PMDevDevice::functions(DWORD categories, DWORD kind) const {
    const void* record = nullptr;
    if (functions_.getFuncCategory(handle_, functionSet, 0, 0, &categories) != ERROR_SUCCESS ||
        functions_.getFuncInfo(handle_, functionSet, categories, 0, kind, 0, 0, &record) !=
            ERROR_SUCCESS)
        record = nullptr;
    return {static_cast<const PMDevFunctionInformation*>(record),
            {&functions_, kind, kind != PMDevInterpreterKind}};
}

MediaTypeAnswer PMDevDevice::mediaTypes() const {
    const PMDevMediaTypes* list = nullptr;
    if (!functions_.hasMediaTypes() ||
        functions_.getMediaTypeList(handle_, 0, 0, 0, &list) != ERROR_SUCCESS)
        list = nullptr;
    return {list, {functions_.freeMediaTypeList}};
}
