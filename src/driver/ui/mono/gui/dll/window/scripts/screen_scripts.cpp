/*
 * Runs one Lua script for a screen, in an environment of its own that lasts for this call. The
 * modules are added first, then the script is required by the scope and name from its URI, and a
 * failure is shown over the screen's window before the environment closes.
 */
#include "window/scripts/screen_scripts.h"

#include "foundation/storage/resource_uri.h"
#include "foundation/system/scope_guard.h"
#include "foundation/text/text_conversion.h"
#include "script/native/native_module.h"
#include "script/tamo/module_loader.h"
#include "window/module_instance.h"
#include "window/screen_context.h"
#include "window/scripts/screen_caps_db_module.h"
#include "window/scripts/script_window_module.h"

// Holding the context by shared_ptr keeps it alive even if the script ends the screen.
void runScreenScript(std::shared_ptr<ScreenContext> screen, const std::u16string& uri) {
    if (!isResourceUri(uri))
        return;
    const HWND window = screen->getWindow();
    LuaEnv environment(screen->getLocalStorage());
    environment.open();
    environment.addModule(createModuleLoader(environment, getModuleInstance(), screen->getPrinter(),
                                             screen->getLock()));
    environment.addModule(createNativeModule());
    environment.addModule(std::make_shared<ScreenCapsDBModule>(*screen));
    environment.addModule(std::make_shared<ScriptWindowModule>());

    const ResourceLocation script = getResourceLocation(uri);
    bool succeeded = false;
    {
        // The owner must be set while the script runs, since Tamo.Window takes its window from
        // there; the block puts the former one back before errors are shown.
        const ScriptWindowModule::Owner owner(window);
        succeeded = environment.requireModule(script.scope, script.name);
    }
    if (!succeeded)
        environment.showErrors(window);
    environment.close();
}
