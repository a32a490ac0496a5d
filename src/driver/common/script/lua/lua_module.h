#pragma once

#include <luabind/lua_include.hpp>

#include <string>
#include <vector>

// Something that scripts can require by one of its names. A LuaEnv keeps it for as long as its
// state lives.
class LuaModule {
public:
    virtual ~LuaModule() = default;
    virtual void attach(lua_State*) {}
    // Registers the tables of one module; false for a name that this object doesn't offer.
    virtual bool open(lua_State* state, const std::string& name) = 0;
    // Called when the state is gone.
    virtual void detach() {}

    const std::vector<std::string>& names() const { return names_; }

protected:
    explicit LuaModule(std::vector<std::string> names) : names_(std::move(names)) {}

private:
    std::vector<std::string> names_;
};
