#include "database/device/mib_session.h"

#include <array>
#include <cstring>

namespace {

constexpr DWORD getRequest = 0xA0;
constexpr DWORD textSize = 256;
// How far a walk goes.
constexpr DWORD valuesInPacket = 10;
constexpr DWORD packets = 5;

}  // namespace

std::unique_ptr<MibSession> MibSession::open(Access access) {
    std::unique_ptr<MibSession> session(new MibSession(std::move(access)));
    const CommunicationModule& module = session->access_.module;
    DWORD handle = 0;
    const DWORD opened = module.MIBEnableSNMP ? module.MIBEnableSNMP(&handle, session->access_.mode,
                                                                     session->access_.security)
                                              : module.MIBLoadModule(&handle);
    if (opened == 0)
        return nullptr;
    session->handle_ = handle;
    std::string name;
    return session->requestString(MibSession::deviceName, name) ? std::move(session) : nullptr;
}

MibSession::~MibSession() {
    if (handle_ == 0)
        return;
    const CommunicationModule& module = access_.module;
    (module.MIBDisableSNMP ? module.MIBDisableSNMP : module.MIBUnloadModule)(handle_);
}

template <class Request>
bool MibSession::converse(const char* objectId, Request request) const {
    const bool answered =
        access_.module.MIBSetupCommunication(handle_, access_.address.c_str(),
                                             access_.community.c_str(), objectId, 0, 0) == 1 &&
        request(access_.module);
    access_.module.MIBEndCommunication(handle_);
    return answered;
}

bool MibSession::requestString(const char* objectId, std::string& text) const {
    char buffer[textSize] = {};
    if (!converse(objectId, [&](const CommunicationModule& module) {
            return module.MIBRequestValue(handle_, getRequest, buffer, textSize, 0) == 1;
        }))
        return false;
    text.assign(buffer, strnlen(buffer, textSize));
    return true;
}

bool MibSession::requestNumber(const char* objectId, DWORD& value) const {
    DWORD answer = 0;
    if (!converse(objectId, [&](const CommunicationModule& module) {
            return module.MIBRequestdwValue(handle_, getRequest, &answer, 0) == 1;
        }))
        return false;
    value = answer;
    return true;
}

bool MibSession::walkStrings(const char* objectId, std::vector<std::string>& texts) const {
    DWORD count = 0;
    converse(objectId, [&](const CommunicationModule& module) {
        count = module.GetValueNum(handle_, valuesInPacket, packets);
        return true;
    });
    if (count == 0)
        return false;
    std::vector<std::array<char, textSize>> buffers(count);
    std::vector<char*> pointers;
    for (auto& buffer : buffers)
        pointers.push_back(buffer.data());
    if (!converse(objectId, [&](const CommunicationModule& module) {
            return module.MIBRequestValueEX(handle_, pointers.data(), textSize, count) == 1;
        }))
        return false;
    for (const auto& buffer : buffers)
        texts.emplace_back(buffer.data(), strnlen(buffer.data(), textSize));
    return true;
}
