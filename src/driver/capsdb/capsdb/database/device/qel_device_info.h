/*
 * Joins the two question interfaces in one object that owns its connection to QelApi.dll. The
 * inherited getters for option numbers, flagged names and the function switch work unchanged
 * through the base's device reference, while those that need another record layout are overridden.
 */
#pragma once

#include "database/device/basic_device_query.h"
#include "database/device/pmdev_provider.h"
#include "database/device/qel_api_device.h"

// Answers both kinds of questions through QelApi.dll, which knows less: no custom media types, copy
// control or generic functions.
class QelDeviceInfo : public PMDevProvider, public BasicDeviceQuery {
public:
    // Null when the device can't be reached in this way.
    static std::unique_ptr<QelDeviceInfo> create(const std::u16string& printerName,
                                                 DeviceStatus& status);

    bool getMemory(std::u16string& size) override;
    bool getTrays(DeviceTrayRecords& trays) override;
    // True with nothing added: there are none. The false of the next three means that there is no
    // answer.
    bool getCustomMediaTypes(std::vector<DeviceCustomMediaType>&) override { return true; }
    bool getCopyControlSettings(CopyControlSettings&) override { return false; }
    bool getGenericFunctionTypes(WideStrings&) override { return false; }
    bool getDeviceTexts(DeviceTrayRecord&) override { return false; }

    bool getDeviceName(std::u16string& name) const override;
    WideStrings getDescriptions() const override { return {}; }
    bool getColorMode(std::u16string& mode) const override;
    bool getMaxPaperSize(std::u16string& size) const override;
    bool getPostScriptKind(std::u16string& kind) const override;
    bool hasPclXlEmulation() const override;
    bool isOwnDevice() const override { return true; }

private:
    // The base is initialised before `api_`, so the device is fetched while `api` still holds it.
    // Moving the pointer leaves the device where it is, and the base's reference stays valid.
    // `api` must not be null.
    explicit QelDeviceInfo(std::unique_ptr<QelApiDevice> api)
        : PMDevProvider(api->device()), api_(std::move(api)) {}
    bool getInterpreters(std::vector<std::string>& names) const;

    std::unique_ptr<QelApiDevice> api_;
};
