#include "database/device/device_information.h"

#include <algorithm>

#include "database/device/device_config_provider.h"
#include "database/device/qel_device_info.h"
#include "database/device/snmp_device_query.h"

namespace {

// Drivers of this type only talk to devices that have management functions.
constexpr DWORD managedDriverType = 2;

bool isWordUnit(char16_t unit) {
    return (unit >= u'0' && unit <= u'9') || (unit >= u'A' && unit <= u'Z') ||
           (unit >= u'a' && unit <= u'z');
}

bool containsWords(std::u16string_view text, std::u16string_view words) {
    for (std::size_t at = text.find(words); at != text.npos; at = text.find(words, at + 1)) {
        const std::size_t end = at + words.size();
        if ((at == 0 || !isWordUnit(text[at - 1])) &&
            (end == text.size() || !isWordUnit(text[end])))
            return true;
    }
    return false;
}

}  // namespace

DeviceInformation::DeviceInformation() = default;
DeviceInformation::~DeviceInformation() = default;

AttachResult DeviceInformation::attach(DeviceCommunication* communication,
                                       const std::u16string& printerName, DWORD driverType) {
    if (!communication)
        return AttachResult::NoDevice;
    communication_ = communication;
    const bool isAskedByPort = driverType != managedDriverType && communication->isBehindPort();
    bool tryLater = false;
    const auto found = [&](const auto& provider, DeviceStatus status) {
        tryLater |= status == DeviceStatus::Transient;
        return provider != nullptr;
    };

    DeviceStatus status{};
    if (isAskedByPort) {
        config_ = DeviceConfigProvider::create(*communication, status);
        if (found(config_, status))
            return AttachResult::Attached;
    }
    management_ = PMDevProvider::create(*communication, status, driverType);
    if (found(management_, status)) {
        query_ = SnmpDeviceQuery::create(*communication, status);
        if (found(query_, status))
            return AttachResult::Attached;
        management_.reset();
    }
    if (isAskedByPort) {
        const std::shared_ptr<QelDeviceInfo> qel = QelDeviceInfo::create(printerName, status);
        management_ = qel;
        query_ = qel;
        if (found(qel, status))
            return AttachResult::Attached;
    }
    return tryLater ? AttachResult::TryLater : AttachResult::NoDevice;
}

DWORD DeviceInformation::checkModel(const std::u16string& expected, const WideStrings& models) {
    modelName_.clear();
    std::u16string name;
    if (config_)
        name = config_->getModelName();
    else if (!query_ || !query_->getDeviceName(name))
        return static_cast<DWORD>(AttachResult::NoDevice);
    modelName_ =
        std::ranges::find(models, name) != models.end() ? name : findDescribedModel(models);
    return modelName_ == expected ? 0 : 1;
}

// Whoever looks after a device may have given it a name of their own.
std::u16string DeviceInformation::findDescribedModel(const WideStrings& models) const {
    std::u16string found;
    for (const std::u16string& description : query_ ? query_->getDescriptions() : WideStrings()) {
        for (const std::u16string& model : models) {
            // The name of one model may begin with that of another.
            if (model.size() > found.size() && containsWords(description, model))
                found = model;
        }
    }
    return found;
}

DeviceProvider* DeviceInformation::provider() const {
    return config_ ? static_cast<DeviceProvider*>(config_.get()) : management_.get();
}

bool DeviceInformation::getDeviceOptionIds(std::u16string& kind, std::vector<DWORD>& ids) {
    kind = config_ ? u"localoption" : u"option";
    return provider() && provider()->getOptionIds(ids);
}

bool DeviceInformation::getManagementOptionIds(std::u16string& kind, std::vector<DWORD>& ids) {
    if (config_ && !management_) {
        DeviceStatus status{};
        management_ = PMDevProvider::create(*communication_, status, 0);
    }
    kind = u"option";
    return management_ && management_->getLocalOptionIds(ids);
}

bool DeviceInformation::getColorAndMaxPaper(std::u16string& color, std::u16string& maxPaper) {
    if (config_ && !query_) {
        DeviceStatus status{};
        query_ = SnmpDeviceQuery::create(*communication_, status);
    }
    return query_ && query_->getColorMode(color) && query_->getMaxPaperSize(maxPaper);
}

bool DeviceInformation::getPostScriptKind(std::u16string& kind) {
    return config_ ? config_->getPostScriptKind(kind) : query_ && query_->getPostScriptKind(kind);
}

bool DeviceInformation::getMemory(std::u16string& size) {
    return provider() && provider()->getMemory(size);
}

bool DeviceInformation::getTrays(DeviceTrayRecords& trays) {
    return provider() && provider()->getTrays(trays);
}

bool DeviceInformation::getCustomMediaTypes(std::vector<DeviceCustomMediaType>& types) {
    return provider() && provider()->getCustomMediaTypes(types);
}

bool DeviceInformation::getCopyControlSettings(CopyControlSettings& settings) {
    return provider() && provider()->getCopyControlSettings(settings);
}

bool DeviceInformation::getGenericFunctionTypes(WideStrings& types) {
    return provider() && provider()->getGenericFunctionTypes(types);
}

bool DeviceInformation::getFlaggedNames(WideStrings& names) {
    return provider() && provider()->getFlaggedNames(names);
}

bool DeviceInformation::isFunctionEnabled() {
    return provider() && provider()->isFunctionEnabled();
}

bool DeviceInformation::getDeviceTexts(DeviceTrayRecord& texts) {
    return provider() && provider()->getDeviceTexts(texts);
}
