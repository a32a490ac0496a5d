#pragma once

#include <windef.h>

#include "script/lua/lua_module.h"

// "Tamo.Window": message boxes over the screen whose script runs, and the screen's window itself.
class ScriptWindowModule : public LuaModule {
public:
    // Tells which screen's script the calling thread runs. A script may start another's.
    class Owner {
    public:
        explicit Owner(HWND window);
        ~Owner();
        Owner(const Owner&) = delete;
        Owner& operator=(const Owner&) = delete;

    private:
        HWND previous_;
    };

    ScriptWindowModule() : LuaModule({"Tamo.Window"}) {}
    bool open(lua_State* state, const std::string& name) override;
};
