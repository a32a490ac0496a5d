#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "foundation/system/basic_types.h"

// The few facts that any printer tells. Answers are false when the device doesn't.
class BasicDeviceQuery {
public:
    virtual ~BasicDeviceQuery() = default;
    virtual bool getDeviceName(std::u16string& name) const = 0;
    // Texts in which its maker may have named the model.
    virtual WideStrings getDescriptions() const = 0;
    // "color" or "monochrome".
    virtual bool getColorMode(std::u16string& mode) const = 0;
    // "a3" or "a4".
    virtual bool getMaxPaperSize(std::u16string& size) const = 0;
    // A printer without an interpreter leaves the text alone.
    virtual bool getPostScriptKind(std::u16string& kind) const = 0;
    virtual bool hasPclXlEmulation() const = 0;
    // Whether the device is of the driver's maker.
    virtual bool isOwnDevice() const = 0;
};

// The first PostScript interpreter among the device's decides.
inline void findPostScriptKind(const std::vector<std::string>& interpreters, std::u16string& kind) {
    for (const std::string& name : interpreters) {
        if (name == "Adobe PostScript 3") {
            kind = u"adobepostscript";
            return;
        }
        if (name == "PS 3 Emulation") {
            kind = u"emulationpostscript";
            return;
        }
    }
}
inline bool hasPclXl(const std::vector<std::string>& interpreters) {
    return std::ranges::find(interpreters, "PCL XL Emulation") != interpreters.end();
}
