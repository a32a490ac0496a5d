#include <platform/control.h>
#include <windows.h>

#include <cstring>

#include "foundation/files/locked_files.h"
#include "script/native/native_module.h"
#include "script_fixture.h"

namespace {

using testing::HasSubstr;

// What a script's library is here.
std::vector<std::uintptr_t> received;
std::uint32_t sum(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    received = {a, b, c};
    return a + b + c;
}
std::uint32_t sumOfTwenty(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d,
                          std::uint32_t e, std::uint32_t f, std::uint32_t g, std::uint32_t h,
                          std::uint32_t i, std::uint32_t j, std::uint32_t k, std::uint32_t l,
                          std::uint32_t m, std::uint32_t n, std::uint32_t o, std::uint32_t p,
                          std::uint32_t q, std::uint32_t r, std::uint32_t s, std::uint32_t t) {
    return a + b + c + d + e + f + g + h + i + j + k + l + m + n + o + p + q + r + s + 100 * t;
}
const char* echo(const char* text) {
    return text;
}
// Lies far beyond what 32 bits address.
const char* hidden() {
    static const char text[] = "hidden";
    return text;
}
std::uint32_t fill(char* buffer, std::uint32_t size) {
    std::strncpy(buffer, "filled", size);
    return size;
}
std::uint32_t minusOne() {
    return 0xFFFFFFFF;
}
std::uint32_t fail() {
    throw 1;
}

template <class Function>
FARPROC exported(Function* function) {
    return reinterpret_cast<FARPROC>(function);
}

class NativeTest : public ScriptTest {
protected:
    NativeTest() {
        environment_.open();
        environment_.addModule(createNativeModule());
        for (const char* name : {"Bit", "UTF8", "Base64", "Native", "File", "ANSI"})
            EXPECT_TRUE(environment_.openModule(name)) << name;
        environment_.runString("Memory, Struct, Dll = Native.Memory, Native.Struct, Native.Dll");
        platform::setModuleExports(u"sample.dll", {{"Sum", exported(sum)},
                                                   {"SumOfTwenty", exported(sumOfTwenty)},
                                                   {"EchoA", exported(echo)},
                                                   {"Hidden", exported(hidden)},
                                                   {"Fill", exported(fill)},
                                                   {"MinusOne", exported(minusOne)},
                                                   {"Fail", exported(fail)}});
    }
    ~NativeTest() override {
        environment_.close();
        platform::setModuleExports(u"sample.dll", {});
    }

    std::string evaluate(const std::string& expression) {
        return ScriptTest::evaluate(environment_, expression);
    }
    std::string run(const std::string& script) { return ScriptTest::run(environment_, script); }
    void check(const std::vector<ScriptCase>& cases) { ScriptTest::check(environment_, cases); }

    LuaEnv environment_{nullptr};
};

TEST_F(NativeTest, MemoryHoldsBytesAndKeepsToThem) {
    check({
        {"Memory(0):size()", "0"},
        {"Memory(0):as_dword()", "0"},
        {"Memory(0):ptr():value()", "0"},
        {"Memory(4):copy_string('abcdef'):as_string()", "abcd"},
        {"Memory(2):as_dword()", "0"},
        {"Memory(2):copy_string('ab'):as_word()", "25185"},
        {"Memory(4):copy_string('\\255\\255\\255\\255'):as_int()", "-1"},
        {"Memory(4):copy_string('\\255\\255\\255\\255'):as_dword()", "4294967295"},
        {"Memory(4) == Memory(4)", "false"},
        {"Native.null_ptr() == Native.null_ptr()", "true"},
        {"Native.null_ptr():memory():as_dword()", "0"},
        {"Native.sizeof('ptr') + Native.sizeof('DWORD')", "4"},
        {"Native.platform()", "x86"},
    });
    EXPECT_EQ(run("local m = Memory(8):copy_string('abc'); local view = m:ptr():memory()\n"
                  "view:copy_string('x'); answer = view:as_string()\n"
                  "view:protect(false); view:copy_string('x')\n"
                  "m:ptr():memory():copy_string('y'); answer = answer .. m:as_string()"),
              "abcx");
    EXPECT_EQ(run("local m, copy = Memory(4), Memory(1); copy:deepcopy(m)\n"
                  "copy:copy_string('abc'); answer = m:as_string()\n"
                  "local view = m:ptr():memory(); view:deepcopy(view); m:copy_string('z')\n"
                  "answer = answer .. view:as_string()"),
              "abcabc");
}

// The addresses that scripts hold have 32 bits, those of the process 64.
TEST_F(NativeTest, AnAddressOfNoScriptMemoryLeadsNowhere) {
    EXPECT_EQ(run("local p = Memory(64):ptr(4096); for i = 1, 20 do p:move(100000) end\n"
                  "local view = p:memory(); view:protect(false); view:copy_string('lost')\n"
                  "answer = view:as_dword() .. view:as_string() .. p:value():len()"),
              "08");
    // Freed memory is no longer there, and no write reaches beyond a block's end.
    EXPECT_EQ(run("local p = Memory(70000):copy_string('gone'):ptr(); collectgarbage()\n"
                  "answer = '<' .. p:memory():as_string() .. '>'"),
              "<>");
    EXPECT_EQ(run("local m = Memory(70000); local p = m:ptr(69998); p:move(1)\n"
                  "local view = p:memory(); view:protect(false); view:copy_string('abcdef')\n"
                  "answer = view:as_string() .. view:as_dword()"),
              "ab0");
    EXPECT_EQ(evaluate("Dll('sample'):api('Hidden'):call_ptr(6):memory():as_string()"), "");
    EXPECT_THAT(run("Memory(4000000000)"), HasSubstr("Bad Allocation"));
}

TEST_F(NativeTest, PointersMoveByTheirStep) {
    EXPECT_EQ(run("local m = Memory(16):copy_string('0123456789abcdef'); local p = m:ptr(8)\n"
                  "answer = p:move(1):memory():as_string() .. p:move(-1):memory():as_string()\n"
                  "local still = m:ptr(0); answer = answer .. tostring(still:move(5) == p)"),
              "89abcdef01234567true");
}

TEST_F(NativeTest, StreamsGrowAndKeepWhatTheyGave) {
    EXPECT_EQ(run("local s = Native.ByteStream()\n"
                  "answer = s:memory():size() .. s:memory():ptr():value()\n"
                  "s:write_word({1, 2}):write_byte({1, 'x'}):write_byte(300):write_string('')\n"
                  "answer = answer .. Base64.encode(s:memory())"),
              "00AQACACw=");
    EXPECT_EQ(run("local s = Native.ByteStream():write_string(string.rep('a', 4096))\n"
                  "local before = s:memory(); s:write_string('b')\n"
                  "answer = before:size() .. before:as_string():sub(-1) .. s:memory():size()"),
              "4096a4097");
}

TEST_F(NativeTest, StructuresAreLaidOutInUnits) {
    struct Layout {
        std::string fields;
        std::string expected;
    };
    // The offset of each field and the size, read from the places where ones were written.
    const std::vector<Layout> layouts = {
        {":dword('a'):byte('b'):word('c'):pack()", "0 4 5 8"},
        {":byte('a'):dword('b'):pack()", "0 4 8"},
        {":dword('a'):byte('b'):dword('c'):pack()", "0 4 8 12"},
        {":dword('a'):byte('b'):dword('c'):pack(1)", "0 4 5 9"},
        {":dword('a'):byte('b'):dword('c'):pack(2)", "0 4 6 10"},
        {":word('a'):byte('b'):word('c'):pack()", "0 2 4 6"},
        {":byte('a'):byte('b'):word('c'):pack()", "0 1 2 4"},
        {":byte('a'):struct('b', Struct():dword('x'):dword('y'):pack()):byte('c'):pack()",
         "0 4 12 16"},
        {":byte('a'):ptr_array('b', 3):byte('c'):pack()", "0 4 16 20"},
        {":pack()", "0"},
    };
    ASSERT_EQ(run("function offsets(s)\n"
                  "  local text = ''\n"
                  "  for _, name in ipairs{'a', 'b', 'c'} do\n"
                  "    local o, one = s:instance(), Struct():byte('x'):pack():instance()\n"
                  "    o:set_byte(name, 1):set_ptr(name, Memory(1):ptr())\n"
                  "    o:set_struct(name, one:set_byte('x', 1))\n"
                  "    local bytes = Base64.decode(Base64.encode(o:memory()))\n"
                  "    local at = bytes:find('[^%z]')\n"
                  "    if at then text = text .. at - 1 .. ' ' end\n"
                  "  end\n"
                  "  return text .. s:size()\n"
                  "end"),
              "nil");
    for (const Layout& layout : layouts)
        EXPECT_EQ(evaluate("offsets(Struct()" + layout.fields + ")"), layout.expected)
            << layout.fields;
}

TEST_F(NativeTest, FieldsAreReadAndWrittenByName) {
    ASSERT_EQ(run("point = Struct():int('x'):int('y'):pack()\n"
                  "s = Struct():byte_array('name', 8):ptr('text', 4):word_array('w', 3)\n"
                  "  :struct_array('points', point, 2):dword('x'):byte('x'):pack()\n"
                  "o = s:instance()"),
              "nil");
    check({
        {"o:set_string('name', 'abc'):get_string('name')", "abc"},
        {"o:set_string('name', 'abcdefghij'):get_string('name')", "abcdefg"},
        {"o:set_string_array('name', 7, 'xyz'):get_string('name')", "abcdefx"},
        {"o:set_string('text', 'outside'):get_string('text')", "outside"},
        {"o:get_ptr('text'):memory():as_string()", "outs"},
        {"o:set_word_array('w', 3, 65537):get_word_array('w', 3)", "1"},
        {"o:set_word_array('w', 4, 7):get_word_array('w', 4)", "0"},
        {"o:get_word_array('w', 0)", "0"},
        {"o:set_dword('x', -1):get_byte('x')", "-1"},
        {"o:set_dword('none', 1):get_dword('none')", "0"},
        {"o:set_struct_array('points', 2, point:instance():set_int('y', 9)) == nil", "false"},
        {"o:get_struct_array('points', 2):get_int('y')", "9"},
        {"o:get_struct('w'):set_int('y', 1):get_int('y')", "0"},
        {"point:assign(Memory(16):copy_string(string.rep('\\1', 16)), 2):get_int('y')", "16843009"},
        {"point:assign(Memory(4)):set_int('y', 5):get_int('y')", "0"},
    });
    // Whatever is dropped first, nothing is left dangling.
    EXPECT_EQ(run("local inner = point:instance():set_int('x', 3); point = nil; s = nil\n"
                  "local view = o:get_struct_array('points', 2); o = nil; collectgarbage()\n"
                  "collectgarbage(); answer = inner:get_int('x') .. '/' .. view:get_int('y')"),
              "3/0");
}

TEST_F(NativeTest, LibrariesAreCalledWithWords) {
    check({
        {"Dll('sample'):api('Sum'):with_int(-1):with_byte(300):with_dword(2):call_int()", "301"},
        {"Dll('sample'):api('EchoW'):with_string('text'):call_ptr(4):memory():as_string()", "text"},
        {"Dll('sample'):api('Echo'):with_string('text'):call_ptr():memory():size()", "0"},
        {"Dll('sample'):api('MinusOne'):call_int()", "-1"},
        {"Dll('sample'):api('MinusOne'):call_dword()", "4294967295"},
        {"Dll('sample'):api('MinusOne'):call_byte()", "255"},
        {"Dll('sample'):api('MinusOne'):call_word()", "65535"},
        {"Dll('sample'):api('Fail'):call_int()", "0"},
        {"Dll('sample'):api('Missing'):call_int() .. ' ' .. Native.get_last_error()", "0 127"},
        {"Dll('missing'):api('Sum'):with_int(1):call_int() .. ' ' .. Native.get_last_error()",
         "0 126"},
    });
    EXPECT_EQ(received, (std::vector<std::uintptr_t>{0xFFFFFFFF, 300, 2}));
    EXPECT_EQ(run("local d = Dll('sample'):api('MinusOne'); d:call()\n"
                  "answer = d:with_int(7):call_dword() .. d:api('Sum'):call_dword()"),
              "00");
    EXPECT_EQ(run("local d = Dll('sample'):api('SumOfTwenty'); for i = 1, 20 do d:with_int(1) end\n"
                  "answer = d:call_int(); d:api('SumOfTwenty')\n"
                  "for i = 1, 21 do d:with_string('x') end\n"
                  "answer = answer .. ' ' .. d:call_int()"),
              "119 0");
    EXPECT_EQ(run("local m = Memory(8); Dll('sample.dll'):api('Fill'):with_ptr(m:ptr())\n"
                  "  :with_dword(m:size()):call(); answer = m:as_string()"),
              "filled");
}

TEST_F(NativeTest, WrongArgumentsAreScriptErrors) {
    EXPECT_THAT(run("Memory(4):deepcopy(1)"), HasSubstr("Native::Memory"));
    EXPECT_THAT(run("Native.Pointer()"), HasSubstr("attempt to call"));
    EXPECT_EQ(evaluate("pcall(Struct().byte, Struct(), {})"), "false");
    EXPECT_FALSE(environment_.openModule("native"));
    EXPECT_FALSE(environment_.openModule("Native "));
}

TEST_F(NativeTest, BitsAreThoseOfThirtyTwo) {
    check({
        {"Bit.AND(12, 10)", "8"},
        {"Bit.AND(12, 'x')", "0"},
        {"Bit.AND()", "0"},
        {"Bit.AND(15, 7, 12)", "4"},
        {"Bit.OR(12, '3')", "12"},
        {"Bit.OR(2^32 + 5)", "5"},
        {"Bit.NOT(0)", "4294967295"},
        {"Bit.XOR(-1, 0)", "4294967295"},
        {"Bit.XOR(-7.9, 0)", "4294967289"},
        {"Bit.LSHIFT(1, 31)", "2147483648"},
        {"Bit.LSHIFT(1, 32)", "1"},
        {"Bit.RSHIFT(2147483648, 31)", "1"},
    });
}

TEST_F(NativeTest, TextsAreConverted) {
    check({
        {"Base64.decode(Base64.encode('a\\0b')) == 'a\\0b'", "true"},
        {"Base64.decode_bin('YWJj'):as_string()", "abc"},
        {"Base64.decode_bin('!'):size()", "0"},
        {"Base64.encode(Memory(0))", ""},
        {"UTF8.encode('\\228')", "ä"},
        {"UTF8.decode('ä') == '\\228'", "true"},
        {"UTF8.encode('\\130\\160', 932)", "あ"},
        {"UTF8.decode('\\192\\128')", ""},
        {"ANSI.ansistr_len('\\228b')", "2"},
    });
}

TEST_F(NativeTest, FilesAreWorkedOnByTheirUtf8Names) {
    check({
        {"File.make_dir('C:\\\\ä\\\\b') and File.exists_dir('C:\\\\ä\\\\b')", "true"},
        {"File.exists('C:\\\\ä\\\\b\\\\f')", "false"},
    });
    ASSERT_TRUE(writeFileLocked(u"C:\\ä\\b\\f", {'1'}));
    ASSERT_TRUE(writeFileLocked(u"C:\\g", {'2'}));
    check({
        {"File.copy('C:\\\\g', 'C:\\\\ä\\\\b\\\\f')", "false"},
        {"File.copy('C:\\\\g', 'C:\\\\ä\\\\b\\\\f', true)", "true"},
        {"File.copy_dir('C:\\\\ä', 'C:\\\\c')", "true"},
        {"File.copy_dir('C:\\\\ä', 'C:\\\\c')", "false"},
        {"File.remove('C:\\\\c\\\\b\\\\f')", "true"},
        {"File.remove_dir('C:\\\\c')", "true"},
        {"File.remove_dir('C:\\\\c')", "false"},
    });
    Bytes bytes;
    EXPECT_TRUE(readFileLocked(u"C:\\ä\\b\\f", bytes));
    EXPECT_EQ(bytes, Bytes{'2'});
}

}  // namespace
