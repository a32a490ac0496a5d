#pragma once

#include "foundation/storage/local_storage.h"
#include "window/coordinator.h"

class DriverInfo;
class ListBoxComponent;

// Tells what the driver is: model, versions, rights, and the licence texts.
class LicenseCoordinator : public Coordinator, public CreatedAsObserver<LicenseCoordinator> {
public:
    // The URIs name other licence texts than the usual ones; they may be empty.
    LicenseCoordinator(std::u16string name, std::shared_ptr<Application> application, HWND window,
                       std::shared_ptr<LocalStorage::ReadOnly> storage, MetaDataIF* settings,
                       std::shared_ptr<DriverInfo> driverInfo, std::u16string licenseTextUri,
                       std::u16string jobStatusMonitorLicenseUri);

    // The first one stays.
    void setList(const std::shared_ptr<ListBoxComponent>& component);
    std::u16string getClassName() const override { return u"LicenseCoordinator"; }

protected:
    void onInitialize() override;
    void onUpdate() override {}
    void onRefresh() override {}

private:
    void addCoreVersion(const std::u16string& key, const std::u16string& configurationKey,
                        const std::u16string& section);
    void addLicenseText(const std::u16string& uri, const std::u16string& fileName, int& lineCount);

    std::shared_ptr<LocalStorage::ReadOnly> storage_;
    std::shared_ptr<DriverInfo> driverInfo_;
    std::shared_ptr<ListBoxComponent> list_;
    std::u16string licenseTextUri_;
    std::u16string jobStatusMonitorLicenseUri_;
};
