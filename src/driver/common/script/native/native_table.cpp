#include "script/native/native_table.h"

#include <windows.h>

#include <luabind/operator.hpp>
#include <luabind/return_reference_to_policy.hpp>

#include "script/lua/luabind_table.h"
#include "script/native/byte_stream.h"
#include "script/native/dll.h"
#include "script/native/struct_object.h"

// How the classes are called in the messages about wrong arguments.
#define NAME_IN_MESSAGES(Class)                                               \
    template <>                                                               \
    struct luabind::detail::type_to_string<Class> {                           \
        static void get(lua_State* state) { lua_pushliteral(state, #Class); } \
    };
NAME_IN_MESSAGES(Native::Memory)
NAME_IN_MESSAGES(Native::Pointer)
NAME_IN_MESSAGES(Native::Struct)
NAME_IN_MESSAGES(Native::StructObject)
NAME_IN_MESSAGES(Native::Dll)
NAME_IN_MESSAGES(Native::ByteStream)
#undef NAME_IN_MESSAGES

namespace Native {
namespace {

using luabind::class_;
using luabind::constructor;
using luabind::def;

// An operation without a result that answers its own object to the script: the very value that it
// was called on, as a reference to it could outlive it.
template <auto Operation>
struct ChainedOperation;
template <class Object, class... Arguments, void (Object::*Operation)(Arguments...)>
struct ChainedOperation<Operation> {
    static Object& call(Object& object, Arguments... arguments) {
        (object.*Operation)(arguments...);
        return object;
    }
};
template <class Object, class... Arguments, void (*Operation)(Object&, Arguments...)>
struct ChainedOperation<Operation> {
    static Object& call(Object& object, Arguments... arguments) {
        Operation(object, arguments...);
        return object;
    }
};
template <auto Operation>
constexpr auto chained = &ChainedOperation<Operation>::call;
const auto itself = luabind::return_reference_to(_1);

Pointer nullPointer() {
    return {};
}

// Scripts were written for 32-bit modules, and addresses still have that size.
std::string platformName() {
    return "x86";
}

std::uint32_t sizeOfType(const std::string& type) {
    if (type == "byte")
        return 1;
    if (type == "word")
        return 2;
    return type == "dword" || type == "int" || type == "ptr" ? 4 : 0;
}

template <FieldKind Kind>
void addField(Struct& structure, const std::string& name) {
    structure.add(name, Kind);
}

template <FieldKind Kind>
void addArray(Struct& structure, const std::string& name, WORD count) {
    structure.add(name, Kind, count);
}

void addPointer(Struct& structure, const std::string& name, std::uint32_t pointeeSize) {
    structure.add(name, FieldKind::Ptr, 1, pointeeSize);
}

void addPointerArray(Struct& structure, const std::string& name, std::uint32_t pointeeSize,
                     WORD count) {
    structure.add(name, FieldKind::Ptr, count, pointeeSize);
}

void addStruct(Struct& structure, const std::string& name, const Struct& nested) {
    structure.addStruct(name, nested);
}

// The field operations of an object for a field that is no array.
template <auto Get>
auto getFirst(const StructObject& object, const std::string& name) {
    return (object.*Get)(name, 1);
}

template <auto Set, class Value>
void setFirst(StructObject& object, const std::string& name, Value value) {
    (object.*Set)(name, 1, value);
}

void registerMemory(lua_State* state) {
    addToLuaTable(state, "Native",
                  class_<Memory>("Memory")
                      .def(constructor<std::uint32_t>())
                      .def(luabind::const_self == luabind::const_self)
                      .def("size", &Memory::size)
                      .def("deepcopy", chained<&Memory::deepcopy>, itself)
                      .def("copy_string", chained<&Memory::copy_string>, itself)
                      .def("ptr", &Memory::ptr)
                      .def("ptr", &Memory::ptrWithStep)
                      .def("as_byte", &Memory::as_byte)
                      .def("as_word", &Memory::as_word)
                      .def("as_dword", &Memory::as_dword)
                      .def("as_int", &Memory::as_int)
                      .def("as_string", &Memory::as_string)
                      .def("protect", &Memory::protect),
                  class_<Pointer>("Pointer")
                      .def(luabind::const_self == luabind::const_self)
                      .def("move", chained<&Pointer::move>, itself)
                      .def("memory", &Pointer::memory)
                      .def("value", &Pointer::value));
}

void registerObject(lua_State* state) {
    constexpr auto getNumber = &StructObject::getNumber;
    constexpr auto setNumber = &StructObject::setNumber;
    class_<StructObject> object("Object");
    object.def("memory", &StructObject::memory);
    for (const char* name : {"get_byte", "get_word", "get_dword", "get_int"})
        object.def(name, &getFirst<getNumber>);
    object.def("get_string", &getFirst<&StructObject::getString>)
        .def("get_ptr", &getFirst<&StructObject::getPointer>)
        .def("get_struct", &getFirst<&StructObject::getStruct>);
    for (const char* name :
         {"get_byte_array", "get_word_array", "get_dword_array", "get_int_array"})
        object.def(name, getNumber);
    object.def("get_string_array", &StructObject::getString)
        .def("get_ptr_array", &StructObject::getPointer)
        .def("get_struct_array", &StructObject::getStruct);
    for (const char* name : {"set_byte", "set_word", "set_dword", "set_int"})
        object.def(name, chained<&setFirst<setNumber, std::int32_t>>, itself);
    object
        .def("set_string", chained<&setFirst<&StructObject::setString, const std::string&>>, itself)
        .def("set_ptr", chained<&setFirst<&StructObject::setPointer, const Pointer&>>, itself)
        .def("set_struct", chained<&setFirst<&StructObject::setStruct, const StructObject&>>,
             itself);
    for (const char* name :
         {"set_byte_array", "set_word_array", "set_dword_array", "set_int_array"})
        object.def(name, chained<setNumber>, itself);
    object.def("set_string_array", chained<&StructObject::setString>, itself)
        .def("set_ptr_array", chained<&StructObject::setPointer>, itself)
        .def("set_struct_array", chained<&StructObject::setStruct>, itself);
    addToLuaTable(state, "Native", object);
}

void registerStruct(lua_State* state) {
    addToLuaTable(state, "Native",
                  class_<Struct>("Struct")
                      .def(constructor<>())
                      .def("byte", chained<&addField<FieldKind::Byte>>, itself)
                      .def("word", chained<&addField<FieldKind::Word>>, itself)
                      .def("dword", chained<&addField<FieldKind::Dword>>, itself)
                      .def("int", chained<&addField<FieldKind::Int>>, itself)
                      .def("ptr", chained<&addPointer>, itself)
                      .def("ptr", chained<&addField<FieldKind::Ptr>>, itself)
                      .def("struct", chained<&addStruct>, itself)
                      .def("byte_array", chained<&addArray<FieldKind::Byte>>, itself)
                      .def("word_array", chained<&addArray<FieldKind::Word>>, itself)
                      .def("dword_array", chained<&addArray<FieldKind::Dword>>, itself)
                      .def("int_array", chained<&addArray<FieldKind::Int>>, itself)
                      .def("ptr_array", chained<&addPointerArray>, itself)
                      .def("ptr_array", chained<&addArray<FieldKind::Ptr>>, itself)
                      .def("struct_array", chained<&Struct::addStruct>, itself)
                      .def("pack", chained<&Struct::pack>, itself)
                      .def("pack", chained<&Struct::packWithUnit>, itself)
                      .def("size", &Struct::size)
                      .def("byte_boundary", &Struct::byte_boundary)
                      .def("instance", &Struct::instance)
                      .def("assign", &Struct::assign)
                      .def("assign", &Struct::assignElement));
}

void registerDll(lua_State* state) {
    addToLuaTable(state, "Native",
                  class_<Dll>("Dll")
                      .def(constructor<const std::string&>())
                      .def("api", chained<&Dll::api>, itself)
                      .def("with_byte", chained<&Dll::with_int>, itself)
                      .def("with_word", chained<&Dll::with_int>, itself)
                      .def("with_dword", chained<&Dll::with_int>, itself)
                      .def("with_int", chained<&Dll::with_int>, itself)
                      .def("with_string", chained<&Dll::with_string>, itself)
                      .def("with_ptr", chained<&Dll::with_ptr>, itself)
                      .def("call", &Dll::call)
                      .def("call_byte", &Dll::call_byte)
                      .def("call_word", &Dll::call_word)
                      .def("call_dword", &Dll::call_dword)
                      .def("call_int", &Dll::call_int)
                      .def("call_ptr", &Dll::call_ptr)
                      .def("call_ptr", &Dll::call_ptrWithSize),
                  class_<ByteStream>("ByteStream")
                      .def(constructor<>())
                      .def("write_byte", chained<&ByteStream::write_byte>, itself)
                      .def("write_word", chained<&ByteStream::write_word>, itself)
                      .def("write_dword", chained<&ByteStream::write_dword>, itself)
                      .def("write_string", chained<&ByteStream::write_string>, itself)
                      .def("memory", &ByteStream::memory));
}

}  // namespace
}  // namespace Native

void registerNativeTable(lua_State* state) {
    addToLuaTable(state, "Native", luabind::def("null_ptr", &Native::nullPointer),
                  luabind::def("get_last_error", &GetLastError),
                  luabind::def("sizeof", &Native::sizeOfType),
                  luabind::def("platform", &Native::platformName));
    Native::registerMemory(state);
    Native::registerObject(state);
    Native::registerStruct(state);
    Native::registerDll(state);
}
