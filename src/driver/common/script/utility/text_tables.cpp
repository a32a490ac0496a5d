#include <windows.h>

#include <algorithm>

#include "foundation/text/base64.h"
#include "foundation/text/text_conversion.h"
#include "script/lua/luabind_table.h"
#include "script/native/memory.h"
#include "script/utility/utility_tables.h"

namespace {

Native::Memory decodeToMemory(const std::string& text) {
    Bytes bytes;
    if (!base64Decode(text, bytes) || bytes.empty())
        return {};
    Native::Memory memory(static_cast<std::uint32_t>(bytes.size()));
    std::ranges::copy(bytes, memory.bytesAt(0, memory.size()).begin());
    return memory;
}

std::string encodeMemory(const Native::Memory& memory) {
    const std::span<BYTE> bytes = memory.bytesAt(0, memory.size());
    return base64Encode({bytes.begin(), bytes.end()});
}

std::string encodeUtf8(const std::string& text, UINT codePage) {
    return wideToUtf8(multiByteToWide(text, codePage));
}

std::string encodeUiText(const std::string& text) {
    return encodeUtf8(text, getUiCodePage());
}

std::string decodeUtf8(const std::string& text, UINT codePage) {
    return wideToMultiByte(utf8ToWide(text), codePage);
}

std::string decodeUiText(const std::string& text) {
    return decodeUtf8(text, getUiCodePage());
}

std::uint32_t countAnsiCharacters(const std::string& text) {
    return static_cast<std::uint32_t>(multiByteToWide(text, CP_ACP).size());
}

}  // namespace

void registerBase64Module(lua_State* state) {
    using luabind::def;
    addToLuaTable(state, "Base64", def("decode_bin", &decodeToMemory),
                  def("decode", &base64DecodeString), def("encode", &encodeMemory),
                  def("encode", &base64EncodeString));
}

void registerUtf8Module(lua_State* state) {
    using luabind::def;
    addToLuaTable(state, "UTF8", def("encode", &encodeUiText), def("encode", &encodeUtf8),
                  def("decode", &decodeUiText), def("decode", &decodeUtf8));
}

void registerAnsiModule(lua_State* state) {
    addToLuaTable(state, "ANSI", luabind::def("ansistr_len", &countAnsiCharacters));
}
