#pragma once

#include <map>

#include "foundation/system/basic_types.h"
#include "window/coordinator.h"

class ImageBoxComponent;
class LocalStorage;
class MachineImage;

// Shows the configured device: its installed options, and which trays the present settings use.
class MachineImageCoordinator : public Coordinator,
                                public CreatedAsObserver<MachineImageCoordinator> {
public:
    // `machineStorage` is the package with the devices' pictures.
    MachineImageCoordinator(std::u16string name, std::shared_ptr<Application> application,
                            HWND window, std::shared_ptr<LocalStorage> storage,
                            std::shared_ptr<LocalStorage> machineStorage, bool displaySelectedTray);
    ~MachineImageCoordinator() override;

    // The first one stays.
    void attachImageBox(const std::shared_ptr<ImageBoxComponent>& component);
    std::u16string getClassName() const override { return u"MachineImageCoordinator"; }

protected:
    void onInitialize() override {}
    void onUpdate() override;
    void onRefresh() override;

private:
    // What the picture depends on.
    struct State {
        std::u16string model;
        std::map<std::u16string, std::u16string> optionValues;
        // What each tray serves for.
        std::map<std::u16string, WideStrings> trayRoles;
        bool operator==(const State&) const = default;
    };

    std::u16string readItemValue(const std::u16string& name) const;
    std::map<std::u16string, WideStrings> collectTrayRoles() const;

    std::shared_ptr<ImageBoxComponent> imageBox_;
    std::shared_ptr<LocalStorage> storage_;
    std::shared_ptr<LocalStorage> machineStorage_;
    std::shared_ptr<MachineImage> machineImage_;
    State state_;
    bool displaySelectedTray_;
};
