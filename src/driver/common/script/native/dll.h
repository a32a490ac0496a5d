#pragma once

#include <array>
#include <vector>

#include "script/native/memory.h"

namespace Native {

// Calls the functions of a library that a script names: the function is chosen, its arguments are
// pushed as words of 32 bits, and the call takes both away. What can't be called answers 0.
class Dll {
public:
    explicit Dll(const std::string& name);
    ~Dll();
    Dll(const Dll&) = delete;
    Dll& operator=(const Dll&) = delete;

    // Texts are narrow, so the "W" at a name's end becomes an "A".
    void api(std::string name);
    void with_int(std::int32_t value) { arguments_.push_back(static_cast<std::uint32_t>(value)); }
    void with_string(const std::string& text);
    void with_ptr(const Pointer& pointer) { arguments_.push_back(pointer.address()); }

    void call() { invoke(); }
    BYTE call_byte() { return static_cast<BYTE>(invoke()); }
    WORD call_word() { return static_cast<WORD>(invoke()); }
    std::uint32_t call_dword() { return invoke(); }
    std::int32_t call_int() { return static_cast<std::int32_t>(invoke()); }
    Pointer call_ptr() { return {invoke(), 0}; }
    Pointer call_ptrWithSize(std::uint32_t size) { return {invoke(), size}; }

private:
    static constexpr std::size_t maximumArguments = 20;
    std::uint32_t invoke();

    HMODULE module_;
    FARPROC procedure_ = nullptr;
    std::vector<std::uint32_t> arguments_;
    // By the argument's position.
    std::array<ScriptBlock, maximumArguments> texts_;
};

}  // namespace Native
