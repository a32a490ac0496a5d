#include "database/device/communication_module.h"

#include "foundation/storage/ini_configuration.h"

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
    // Never called, but a module without them is of an older generation.
    const auto has = [this](const char* name) { return file_->function<FARPROC>(name) != nullptr; };
    const bool complete =
        pmdev.bind(*file_) && pmdev.hasMediaTypes() && has("PMDevOpen") &&
        has("MIBRequestdwValueEX") && file_->find(PMGetWinPrnAddrW, "PMGetWinPrnAddrW") &&
        file_->find(PMDevOpenEx, "PMDevOpenEx") && file_->find(MIBLoadModule, "MIBLoadModule") &&
        file_->find(MIBUnloadModule, "MIBUnloadModule") &&
        file_->find(MIBSetupCommunication, "MIBSetupCommunication") &&
        file_->find(MIBEndCommunication, "MIBEndCommunication") &&
        file_->find(MIBRequestValue, "MIBRequestValue") &&
        file_->find(MIBRequestdwValue, "MIBRequestdwValue") &&
        file_->find(GetValueNum, "GetValueNum") &&
        file_->find(MIBRequestValueEX, "MIBRequestValueEX") &&
        file_->find(MorvaInitializeBidiApiV2W, "MorvaInitializeBidiApiV2W") &&
        file_->find(MorvaOpenPort2ExW, "MorvaOpenPort2ExW");
    if (!complete)
        return false;
    file_->find(MIBEnableSNMP, "MIBEnableSNMP");
    file_->find(MIBDisableSNMP, "MIBDisableSNMP");

    decltype(&::MSnmpStartup) start = nullptr;
    decltype(&::MSnmpCleanup) cleanup = nullptr;
    if (file_->find(start, "MSnmpStartup") && file_->find(cleanup, "MSnmpCleanup")) {
        if (start() == 0)
            return false;
        cleanup_ = cleanup;
    }
    return true;
}
