#pragma once

#include <luabind/object.hpp>

#include "script/native/memory.h"

namespace Native {

// Bytes put together piece by piece. What is written never changes, so a memory made of them stays
// good.
class ByteStream {
public:
    // A number, or a table of nothing but numbers.
    void write_byte(const luabind::object& values) { writeNumbers(values, 1); }
    void write_word(const luabind::object& values) { writeNumbers(values, 2); }
    void write_dword(const luabind::object& values) { writeNumbers(values, 4); }
    void write_string(const std::string& text);
    Memory memory() const { return {bytes_, length_}; }

private:
    void writeNumbers(const luabind::object& values, std::size_t width);
    void append(std::span<const BYTE> bytes);

    ScriptBlock bytes_;
    std::uint32_t capacity_ = 0;
    std::uint32_t length_ = 0;
};

}  // namespace Native
