#include "database/device/communication_binding.h"

#include "foundation/ini_configuration.h"

std::unique_ptr<const CommunicationModule> CommunicationModule::create(HMODULE ownModule) {
    std::unique_ptr<CommunicationModule> module(new CommunicationModule);
    const std::u16string path = makeSiblingModulePath(ownModule, 6, u"cb", u"dll");
    if (path.empty())
        return nullptr;
    module->file_ = DllFile::create(path.c_str(), false);
    return module->file_ && module->bind() ? std::move(module) : nullptr;
}

CommunicationModule::~CommunicationModule() {
    if (cleanup_)
        cleanup_();
}

bool CommunicationModule::bind() {
    const auto find = [this](auto& function, const char* name) {
        function = file_->function<std::remove_reference_t<decltype(function)>>(name);
        return function != nullptr;
    };
    // Never called, but a module without them is of an older generation.
    const auto has = [this](const char* name) { return file_->function<FARPROC>(name) != nullptr; };
    const bool complete =
        pmdev.bind(*file_) && pmdev.hasMediaTypes() && has("PMDevOpen") &&
        has("MIBRequestdwValueEX") && find(PMGetWinPrnAddrW, "PMGetWinPrnAddrW") &&
        find(PMDevOpenEx, "PMDevOpenEx") && find(MIBLoadModule, "MIBLoadModule") &&
        find(MIBUnloadModule, "MIBUnloadModule") &&
        find(MIBSetupCommunication, "MIBSetupCommunication") &&
        find(MIBEndCommunication, "MIBEndCommunication") &&
        find(MIBRequestValue, "MIBRequestValue") && find(MIBRequestdwValue, "MIBRequestdwValue") &&
        find(GetValueNum, "GetValueNum") && find(MIBRequestValueEX, "MIBRequestValueEX") &&
        find(MorvaInitializeBidiApiV2W, "MorvaInitializeBidiApiV2W") &&
        find(MorvaOpenPort2ExW, "MorvaOpenPort2ExW");
    if (!complete)
        return false;
    find(MIBEnableSNMP, "MIBEnableSNMP");
    find(MIBDisableSNMP, "MIBDisableSNMP");

    decltype(&::MSnmpStartup) start = nullptr;
    decltype(&::MSnmpCleanup) cleanup = nullptr;
    if (find(start, "MSnmpStartup") && find(cleanup, "MSnmpCleanup")) {
        if (start() == 0)
            return false;
        cleanup_ = cleanup;
    }
    return true;
}
