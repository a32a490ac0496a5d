#pragma once

#include "script/di/di_loader.h"
#include "script/lua/lua_env.h"

// Descriptions that scripts make, ".dil": a table of the same shape as a JSON description, handed
// to Tamo.DIContainer.setup. All of a session's descriptions share one environment.
class DILuaLoader final : public DILoader {
public:
    DILuaLoader(const std::shared_ptr<LocalStorage>& storage, HMODULE module,
                PrinterHandle* printer, CriticalSection* lock, MetaDataIF* settings)
        : environment_(storage),
          module_(module),
          printer_(printer),
          lock_(lock),
          settings_(settings) {}

    bool loadText(DIDefinitionSet& definitions, const std::u16string& descriptionName,
                  std::string_view text) override;
    bool load(DIDefinitionSet& definitions, const std::u16string& folder,
              const std::u16string& descriptionName) override;
    std::u16string extension() const override { return u"dil"; }

private:
    class Module;

    void prepare();
    template <class Run>
    bool run(DIDefinitionSet& definitions, const std::u16string& descriptionName, Run run);
    // The table is the value on top of the stack.
    void setup(lua_State* state);

    LuaEnv environment_;
    HMODULE module_;
    PrinterHandle* printer_;
    CriticalSection* lock_;
    MetaDataIF* settings_;
    bool prepared_ = false;
    // While a description is being loaded.
    DIDefinitionSet* definitions_ = nullptr;
    std::u16string descriptionName_;
};
