// A command ends with an exception whose text tells the user what is wrong.
#pragma once

#include <windef.h>

#include <stdexcept>
#include <string>

// The command line itself is wrong; the command's usage is shown with the text.
class UsageError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// "<what>: <meaning of the code>", by default of the thread's last error.
std::runtime_error systemError(const std::string& what);
std::runtime_error systemError(const std::string& what, DWORD code);
