#pragma once

#include <windef.h>

#include "shortcut/pictures/machine_image/machine_parts.h"

// The picture of a device with its installed options: the base machine, the options to its left and
// right, and those on it. Trays can be marked with what they serve for.
class MachineImage {
public:
    using Settings = std::map<std::u16string, std::u16string>;
    // By tray: "standard_inputtray", "outputtray", "frontcover_inputtray" and so on.
    using TrayRoles = std::map<std::u16string, WideStrings>;

    // Empty without the storages or a model.
    static std::shared_ptr<MachineImage> create(const std::shared_ptr<LocalStorage>& storage,
                                                const std::shared_ptr<LocalStorage>& machineStorage,
                                                const std::u16string& model);
    MachineImage(LocalStorage& storage, LocalStorage& machineStorage, const std::u16string& model);

    // False when the package has no picture of the model.
    bool isLoaded() const { return base_.has_value(); }
    SIZE getSize() const;
    void draw(HDC context, const Settings& settings, const TrayRoles& trayRoles,
              bool showTrays) const;

private:
    struct RolePicture {
        std::u16string role;
        Bytes bitmap;
    };
    struct PlacedPart {
        const MachinePart* part;
        POINT position;
    };

    std::vector<PlacedPart> placeParts(const Settings& settings) const;
    void drawTray(HDC context, POINT origin, const MachineTray& tray, const WideStrings& roles,
                  const Settings& settings) const;
    void drawInputArrows(HDC context, POINT origin, const MachineTray& tray,
                         const WideStrings& roles) const;
    std::vector<InputArrowSlot> makeUsualSlots(const RECT& square) const;

    std::optional<MachinePart> base_;
    // Outward from the base machine.
    std::vector<MachinePart> leftOptions_;
    std::vector<MachinePart> rightOptions_;
    // Later ones cover earlier ones.
    std::vector<MachinePart> commonOptions_;
    Bytes outputPicture_;
    std::vector<RolePicture> inputPictures_;
};
