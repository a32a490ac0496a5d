// What the module itself has and a screen's controls don't need.
#include "session/module_instance.h"
#include "window/screen_scripts.h"

HMODULE getModuleInstance() {
    return nullptr;
}

void runScreenScript(std::shared_ptr<ScreenContext>, const std::u16string&) {}
