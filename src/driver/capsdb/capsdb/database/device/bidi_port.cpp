#include "database/device/bidi_port.h"

#include <windows.h>

#include <algorithm>

#include "foundation/storage/stored_values.h"
#include "foundation/text/text_conversion.h"

namespace {

constexpr DWORD modelNameCapacity = 256;
constexpr DWORD readFailed = 0xFFFFFFFF;

// Errors that a later try may not have.
constexpr DWORD transientErrors[] = {14, 55, 56, 57};
constexpr DWORD transientRequestErrors[] = {10, 101, 102};

bool contains(std::span<const DWORD> numbers, DWORD number) {
    return std::ranges::find(numbers, number) != numbers.end();
}

// The device is there, whether it is ready to print or not.
bool isUsable(DWORD portState) {
    constexpr DWORD states[] = {0, 1, 2, 3, 4, 5, 6, 8};
    return contains(states, portState);
}

}  // namespace

std::unique_ptr<BidiPort> BidiPort::open(const CommunicationModule& module,
                                         const std::u16string& printerName,
                                         const std::string& community, DeviceStatus& status) {
    status = DeviceStatus::Failure;
    std::unique_ptr<BidiPort> port(new BidiPort);
    module.MorvaInitializeBidiApiV2W(&port->functions_);
    const BidiApiTable& functions = port->functions_;
    if (!functions.closePort || !functions.request || !functions.readModelName ||
        !functions.readData || !functions.lastError)
        return nullptr;

    DWORD state = 0;
    if (module.MorvaOpenPort2ExW(printerName.c_str(), &port->port_, &state, 1,
                                 multiByteToWide(community, CP_THREAD_ACP).c_str()) != 1)
        return nullptr;
    if (!isUsable(state)) {
        status = DeviceStatus::Transient;
        return nullptr;
    }
    if (port->readModelName() != DeviceStatus::Success)
        return nullptr;
    status = DeviceStatus::Success;
    return port;
}

BidiPort::~BidiPort() {
    if (port_ != 0)
        functions_.closePort(port_);
}

DeviceStatus BidiPort::readModelName() {
    WCHAR name[modelNameCapacity] = {};
    if (functions_.readModelName(port_, 0, name, modelNameCapacity) == 0)
        return DeviceStatus::Failure;
    modelName_ = boundedText(name, modelNameCapacity);
    return DeviceStatus::Success;
}

DeviceStatus BidiPort::request(DWORD& context, DWORD value) const {
    const DWORD copy = value;
    if (functions_.request(port_, &context, value, &copy) != 0)
        return DeviceStatus::Success;
    const DWORD error = functions_.lastError();
    return contains(transientErrors, error) || contains(transientRequestErrors, error)
               ? DeviceStatus::Transient
               : DeviceStatus::Failure;
}

// Leaves the buffer empty when there is nothing to read.
template <class Element>
bool BidiPort::read(DWORD context, DWORD question, std::vector<Element>& buffer,
                    DWORD& count) const {
    DWORD size = 0;
    functions_.readData(context, question, nullptr, 0, &size);
    buffer.assign(size, 0);
    count = size == 0 ? 0 : functions_.readData(context, question, buffer.data(), size, &size);
    return count != readFailed;
}

bool BidiPort::getBytes(DWORD context, DWORD question, Bytes& bytes) const {
    Bytes buffer;
    DWORD count = 0;
    if (!read(context, question, buffer, count))
        return false;
    if (!buffer.empty())
        bytes = std::move(buffer);
    return true;
}

bool BidiPort::getWords(DWORD context, DWORD question, std::vector<DWORD>& words) const {
    std::vector<DWORD> buffer;
    DWORD count = 0;
    if (!read(context, question, buffer, count))
        return false;
    buffer.resize(std::min<std::size_t>(count, buffer.size()));
    words.insert(words.end(), buffer.begin(), buffer.end());
    return true;
}

bool BidiPort::getStrings(DWORD context, DWORD question, std::vector<std::string>& texts) const {
    std::vector<char> buffer;
    DWORD count = 0;
    if (!read(context, question, buffer, count))
        return false;
    for (auto text = buffer.begin(); count > 0 && text != buffer.end(); --count) {
        const auto end = std::find(text, buffer.end(), '\0');
        texts.emplace_back(text, end);
        text = end == buffer.end() ? end : end + 1;
    }
    return true;
}

bool BidiPort::getString(DWORD context, DWORD question, std::string& text) const {
    std::vector<char> buffer;
    DWORD count = 0;
    if (!read(context, question, buffer, count))
        return false;
    if (!buffer.empty())
        text.assign(buffer.begin(), std::find(buffer.begin(), buffer.end(), '\0'));
    return true;
}
