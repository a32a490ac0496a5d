#include "printschema/print_ticket_script_runner.h"

#include "devmode/databases/device_db.h"
#include "entry/component_factory.h"
#include "printschema/ticket_modules.h"
#include "script/lua/lua_env.h"
#include "script/lua/lua_table_reader.h"
#include "services/driver_archive.h"

namespace {

constexpr DWORD scriptCall =
    printSchemaCall | propertySheetCall | anyCall | spoolerQueryCall | pluginCall;

bool callEntryFunction(LuaEnv& scripts, const char* name, std::string& result) {
    lua_State* const state = scripts.state();
    const LuaGlobalFunction function(state, name);
    if (!function.isValid)
        return false;
    lua_pushliteral(state, "monolithic");
    if (lua_pcall(state, 1, 1, 0) != 0)
        return false;
    const char* const answer = LuaStackValue(state, -1).toString();
    result = answer ? answer : "";
    return true;
}

bool runScript(const PrinterEnvironment& environment, MetaDataIF* settings,
               TicketDocuments& documents, DevmodeFields& fields, const char* entryFunction,
               std::string& result) {
    LuaEnv scripts(openDriverStorage(environment));
    scripts.open();
    LuaEnv::setup(scripts, environment.module, environment.printer, environment.lock, settings,
                  u"");
    scripts.addModule(std::make_shared<PrintTicketModule>(documents));
    scripts.addModule(std::make_shared<DevmodeModule>(fields));
    return scripts.requireModule(u"script/lua/printticket", u"printticket.lua") &&
           callEntryFunction(scripts, entryFunction, result);
}

}  // namespace

void PrintTicketScriptRunner::bindPrinter(HANDLE printer) {
    if (call_ && call_->printer().getHandle() == printer)
        return;
    call_.reset();
    call_ = std::make_unique<DriverCall>(usePrinterHandle(printer), scriptCall);
}

bool PrintTicketScriptRunner::run(const char* entryFunction, TicketDocuments& documents,
                                  std::string& result, const DEVMODEW* input, DrvDevmode_S* output,
                                  TraceLogger* logger) try {
    if (!call_)
        return false;
    ComponentFactory factory(*call_);
    const auto settings = factory.createMetaData();
    const auto validation = factory.createValidation(settings.get(), logger);

    DrvDevmode_S defaults{};
    const DEVMODEW* source = input;
    if (DeviceDBIF* const device = input ? nullptr : settings->getDeviceDB()) {
        device->getFactoryDevmode(&defaults);
        source = &defaults.dmPublic;
    }
    validation->useJobcodeStream();
    validation->useRegistoryStream();
    validation->usePluginStream();
    if (!validation->deserialize(source, output))
        return false;
    if (output)
        validation->beginChanges();

    DevmodeFields fields(output ? &output->dmPublic : &validation->publicFields());
    const bool isDone =
        runScript(call_->environment(), settings.get(), documents, fields, entryFunction, result);
    if (!output)
        return isDone;
    // A ticket never changes what is installed, and a job code only when it brings one.
    validation->skipRegistoryStream();
    const TicketHandler* const ticket = documents.printTicket();
    if (!ticket || !ticket->jobCodeChanged())
        validation->skipJobcodeStream();
    if (!validation->serialize())
        return false;
    // What the script set itself belongs to what the DEVMODE's check words cover.
    fields.applyTo(true, &output->dmPublic);
    signDevmode(*output);
    return isDone;
} catch (...) {
    return false;
}
