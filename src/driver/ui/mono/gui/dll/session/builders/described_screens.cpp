#include "session/builders/described_screens.h"

#include "script/di/di_container.h"

bool hasSettings(DIContainer& container, const std::u16string& screenName) {
    const std::shared_ptr<DIObject> screen = container.get(screenName);
    return screen && (!screen->children(u"Gui::.*::Feature").empty() ||
                      !screen->children(u"Gui::PushButton::OpenDialog").empty());
}

WideStrings removeEmptyScreens(DIContainer& container, WideStrings screenNames) {
    std::erase_if(screenNames,
                  [&](const std::u16string& name) { return !hasSettings(container, name); });
    return screenNames;
}
