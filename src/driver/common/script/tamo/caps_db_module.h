#pragma once

#include <memory>

#include "foundation/capabilities/meta_data_if.h"
#include "script/lua/lua_module.h"

// "Tamo.CapsDB", "Tamo.LangDB" and "Tamo.PaperDB": the printer's settings, wordings and papers.
// The settings interface must outlive the environment that this is attached to.
class CapsDBModule : public LuaModule {
public:
    explicit CapsDBModule(MetaDataIF* settings);
    static std::shared_ptr<CapsDBModule> create(MetaDataIF* settings);
    bool open(lua_State* state, const std::string& name) override;

private:
    MetaDataIF* settings_;
};
