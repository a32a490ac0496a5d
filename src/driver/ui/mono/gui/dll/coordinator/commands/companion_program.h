#pragma once

#include <windef.h>

#include <optional>
#include <string>

#include "foundation/system/unique_handle.h"

// A program of the driver's package that was started, or couldn't be. It runs on without this
// object.
class CompanionProgram {
public:
    // `arguments` follow the quoted path as they are, their first blank included.
    CompanionProgram(const std::u16string& path, const std::u16string& arguments);

    bool isStarted() const { return process_ != nullptr; }
    bool waitForEnd(DWORD milliseconds) const;
    // None while it runs.
    std::optional<DWORD> getExitCode() const;

private:
    UniqueHandle process_;
};

// Whatever the text holds, the program gets it as one argument.
std::u16string quoteArgument(std::u16string_view text);
