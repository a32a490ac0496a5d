#include "window/module_instance.h"

static HMODULE moduleInstance = nullptr;

HMODULE getModuleInstance() {
    return moduleInstance;
}

void setModuleInstance(HMODULE instance) {
    moduleInstance = instance;
}
