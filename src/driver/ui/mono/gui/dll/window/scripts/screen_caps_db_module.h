#pragma once

#include <windef.h>

#include <set>

#include "script/tamo/caps_db_module.h"

class Application;
class ScreenContext;

// "Tamo.CapsDB" of a screen's scripts: what they change takes the same road as what the user
// changes. Private features don't exist for them, except in set_multi.
class ScreenCapsDBModule : public CapsDBModule {
public:
    explicit ScreenCapsDBModule(const ScreenContext& screen);
    bool open(lua_State* state, const std::string& name) override;

    Application* application() const { return application_.get(); }
    HWND window() const { return window_; }
    bool isPrivate(const std::u16string& name) const { return privateNames_.contains(name); }

private:
    std::shared_ptr<Application> application_;
    HWND window_;
    std::set<std::u16string> privateNames_;
};
