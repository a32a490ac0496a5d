#include "shortcut/pictures/machine_image_coordinator.h"

#include <windows.h>

#include <algorithm>
#include <limits>

#include "foundation/capabilities/table_value_model.h"
#include "foundation/text/strings.h"
#include "shortcut/pictures/machine_image.h"
#include "window/application.h"
#include "window/controls/pictures/image_box_component.h"
#include "window/gdi_objects.h"

MachineImageCoordinator::MachineImageCoordinator(std::u16string name,
                                                 std::shared_ptr<Application> application,
                                                 HWND window, std::shared_ptr<LocalStorage> storage,
                                                 std::shared_ptr<LocalStorage> machineStorage,
                                                 bool displaySelectedTray)
    : Coordinator(std::move(name), std::move(application), window, nullptr),
      storage_(std::move(storage)),
      machineStorage_(std::move(machineStorage)),
      displaySelectedTray_(displaySelectedTray) {}

MachineImageCoordinator::~MachineImageCoordinator() = default;

void MachineImageCoordinator::attachImageBox(const std::shared_ptr<ImageBoxComponent>& component) {
    if (!imageBox_)
        imageBox_ = component;
}

void MachineImageCoordinator::onRefresh() {
    if (!application())
        return;
    State state;
    for (const std::u16string& name : application()->getOptionNames()) {
        if (const CDB_Item_S* item = application()->getItem(name))
            state.optionValues[name] = textOrEmpty(item->currentValue);
    }
    state.trayRoles = collectTrayRoles();
    state.model = application()->getModelName();
    if (state == state_)
        return;
    if (state.model != state_.model)
        machineImage_ = state.model.empty()
                            ? nullptr
                            : MachineImage::create(storage_, machineStorage_, state.model);
    state_ = std::move(state);
    if (imageBox_)
        imageBox_->invalidate(true);
}

std::u16string MachineImageCoordinator::readItemValue(const std::u16string& name) const {
    const CDB_Item_S* item = application()->getItem(name);
    return item ? textOrEmpty(item->currentValue) : std::u16string();
}

std::map<std::u16string, WideStrings> MachineImageCoordinator::collectTrayRoles() const {
    std::map<std::u16string, WideStrings> trayRoles;
    const auto add = [&](const std::u16string& tray, const std::u16string& role) {
        if (tray.empty())
            return;
        WideStrings& roles = trayRoles[tray];
        if (std::ranges::find(roles, role) == roles.end())
            roles.push_back(role);
    };
    const auto addTrayOf = [&](const std::u16string& item) { add(readItemValue(item), item); };
    const auto isOn = [this](const std::u16string& item) { return readItemValue(item) == u"on"; };

    if (isOn(u"slipsheet")) {
        // The pages are transparencies then.
        add(readItemValue(u"transparency_inputtray"), u"standard_inputtray");
        addTrayOf(u"slipsheet_inputtray");
    } else {
        add(readItemValue(u"standardpages_inputtray"), u"standard_inputtray");
    }
    addTrayOf(u"outputtray");
    for (const std::u16string cover : {u"frontcover", u"backcover"}) {
        if (isOn(cover))
            addTrayOf(cover + u"_inputtray");
    }
    if (isOn(u"chapterpages")) {
        TableValueModel chapters({u"page", u"mode", u"tray"}, std::numeric_limits<DWORD>::max(), 0);
        chapters.setText(readItemValue(u"chapterpages_setting"));
        for (const std::u16string& tray : chapters.columnValues(u"tray", true))
            add(tray, u"chapterpages_inputtray");
    }
    for (const std::u16string feature :
         {u"bannerpageprint", u"perfectbinding", u"insertseparationsheet"}) {
        if (isOn(feature))
            addTrayOf(feature + u"_inputtray");
    }
    return trayRoles;
}

void MachineImageCoordinator::onUpdate() {
    const HDC paint = imageBox_ ? imageBox_->getDrawingDC() : nullptr;
    if (!paint || !machineImage_ || !machineImage_->isLoaded())
        return;
    const SIZE size = machineImage_->getSize();
    const UniqueBitmap picture(CreateCompatibleBitmap(paint, size.cx, size.cy));
    if (!picture)
        return;
    const BitmapContext context(paint, picture.get());
    machineImage_->draw(context, state_.optionValues, state_.trayRoles, displaySelectedTray_);
    imageBox_->drawDC(context, size.cx, size.cy, true);
}
