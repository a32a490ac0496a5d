#pragma once

#include <memory>

#include "script/lua/lua_module.h"

// "Native" (memory, structures and library calls), "Base64", "Bit", "UTF8", "File" and "ANSI".
class NativeModule : public LuaModule {
public:
    NativeModule();
    bool open(lua_State* state, const std::string& name) override;
};

std::shared_ptr<NativeModule> createNativeModule();
