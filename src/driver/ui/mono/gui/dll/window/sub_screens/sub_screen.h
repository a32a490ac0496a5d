#pragma once

#include "window/sub_screens/sub_screen_base.h"

// The device's installable options. It writes its own description, again for each model, and may
// show a second one below.
class SubScreen : public SubScreenBase {
public:
    SubScreen(const GuiEnvironment& environment, const ComponentPlacement& area,
              const std::shared_ptr<Screen>& parent, const std::shared_ptr<ControlIdPool>& idPool,
              std::u16string extendedName);

    bool handleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                       LRESULT& result) override;
    void destroyContext() override;

protected:
    void buildComponents(const std::vector<DIGlobalObjectEntry>& objects) override;

private:
    // Puts the second description below the device's options.
    void addExtension(LONG top, const std::vector<DIGlobalObjectEntry>& objects);
    void checkModelChange();

    std::u16string modelName_;
    std::weak_ptr<DIObject> extendedDefinition_;
    std::u16string extendedName_;
};
