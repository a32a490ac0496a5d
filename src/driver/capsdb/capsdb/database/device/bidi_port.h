#pragma once

#include <memory>

#include "database/device/communication_module.h"
#include "foundation/system/basic_types.h"

// The bidirectional port of a printer, over which the device answers numbered questions.
class BidiPort {
public:
    static std::unique_ptr<BidiPort> open(const CommunicationModule& module,
                                          const std::u16string& printerName,
                                          const std::string& community, DeviceStatus& status);
    ~BidiPort();
    BidiPort(const BidiPort&) = delete;
    BidiPort& operator=(const BidiPort&) = delete;

    // As the device told it when the port was opened.
    const std::u16string& modelName() const { return modelName_; }

    // Prepares the device for questions; the context goes with each of them.
    DeviceStatus request(DWORD& context, DWORD value) const;
    // False when the device doesn't answer. An empty answer leaves the output alone.
    bool getBytes(DWORD context, DWORD question, Bytes& bytes) const;
    bool getWords(DWORD context, DWORD question, std::vector<DWORD>& words) const;
    bool getStrings(DWORD context, DWORD question, std::vector<std::string>& texts) const;
    bool getString(DWORD context, DWORD question, std::string& text) const;

private:
    BidiPort() = default;
    DeviceStatus readModelName();
    template <class Element>
    bool read(DWORD context, DWORD question, std::vector<Element>& buffer, DWORD& count) const;

    BidiApiTable functions_{};
    DWORD port_ = 0;
    std::u16string modelName_;
};
