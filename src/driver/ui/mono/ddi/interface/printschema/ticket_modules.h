// The modules through which print-schema scripts reach what a call is about.
#pragma once

#include "devmode/record/devmode_field_set.h"
#include "printschema/ticket_documents.h"
#include "script/lua/lua_module.h"

// "Tamo.PrintTicket" and "Tamo.PrintCapabilities". The documents must outlive the environment.
class PrintTicketModule : public LuaModule {
public:
    explicit PrintTicketModule(TicketDocuments& documents)
        : LuaModule({"Tamo.PrintTicket", "Tamo.PrintCapabilities"}), documents_(documents) {}
    bool open(lua_State* state, const std::string& name) override;

private:
    TicketDocuments& documents_;
};

// "Tamo.Devmode". The fields must outlive the environment.
class DevmodeModule : public LuaModule {
public:
    explicit DevmodeModule(DevmodeFields& fields) : LuaModule({"Tamo.Devmode"}), fields_(fields) {}
    bool open(lua_State* state, const std::string& name) override;

private:
    DevmodeFields& fields_;
};
