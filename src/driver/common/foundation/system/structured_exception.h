// Faults of the processor as ordinary exceptions, so that an export's handler ends them in its
// failure value.
#pragma once

#include <errhandlingapi.h>

#include <exception>
#include <string>

class structured_exception : public std::exception {
public:
    structured_exception(DWORD code, const EXCEPTION_POINTERS* information);
    const char* what() const noexcept override { return message_.c_str(); }
    const void* address() const { return address_; }

private:
    const void* address_;
    std::string message_;
};

class access_violation : public structured_exception {
public:
    using structured_exception::structured_exception;
    const char* what() const noexcept override { return "access violation"; }
};

class divide_by_zero : public structured_exception {
public:
    using structured_exception::structured_exception;
    const char* what() const noexcept override { return "divide by zero"; }
};

[[noreturn]] void translateStructuredException(DWORD code, EXCEPTION_POINTERS* information);
// For the calling thread; answers the previous translator.
_se_translator_function installSeTranslator();
