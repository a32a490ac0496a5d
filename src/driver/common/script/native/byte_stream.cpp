#include "script/native/byte_stream.h"

#include <algorithm>
#include <limits>

#include "foundation/system/checked_allocation.h"
#include "script/lua/lua_value_list.h"
#include "script/native/little_endian.h"

namespace Native {
namespace {

// False when anything but numbers is in the table.
bool readNumbers(const luabind::object& values, std::vector<std::uint32_t>& numbers) {
    if (luabind::type(values) == LUA_TNUMBER) {
        numbers.push_back(luaNumberBits(luabind::object_cast<double>(values)));
        return true;
    }
    if (luabind::type(values) != LUA_TTABLE)
        return false;
    for (luabind::iterator entry(values), end; entry != end; ++entry) {
        if (luabind::type(entry.key()) != LUA_TNUMBER || luabind::type(*entry) != LUA_TNUMBER)
            return false;
        numbers.push_back(luaNumberBits(luabind::object_cast<double>(*entry)));
    }
    return true;
}

}  // namespace

void ByteStream::writeNumbers(const luabind::object& values, std::size_t width) {
    std::vector<std::uint32_t> numbers;
    if (!readNumbers(values, numbers))
        return;
    Bytes bytes(numbers.size() * width);
    for (std::size_t index = 0; index < numbers.size(); ++index)
        writeLittleEndian({bytes.data() + index * width, width}, numbers[index]);
    append(bytes);
}

void ByteStream::write_string(const std::string& text) {
    append({reinterpret_cast<const BYTE*>(text.data()), text.size()});
}

void ByteStream::append(std::span<const BYTE> bytes) {
    if (bytes.empty())
        return;
    const std::uint64_t length = length_ + std::uint64_t(bytes.size());
    if (length > capacity_) {
        std::uint64_t capacity = capacity_ ? capacity_ : std::max<std::uint64_t>(4096, length);
        while (capacity < length)
            capacity *= 2;
        if (capacity > std::numeric_limits<std::uint32_t>::max())
            throw BadAllocation("Native::ByteStream.");
        ScriptBlock larger = allocateScriptBlock(static_cast<std::uint32_t>(capacity));
        std::copy_n(bytes_.get(), length_, larger.get());
        bytes_ = std::move(larger);
        capacity_ = static_cast<std::uint32_t>(capacity);
    }
    std::ranges::copy(bytes, bytes_.get() + length_);
    length_ = static_cast<std::uint32_t>(length);
}

}  // namespace Native
