// A module that tells the debugger what happens to it.
#include <windows.h>

#include <string>
#include <vector>

namespace {

HINSTANCE ownHandle;

void tell(const std::u16string& event) {
    OutputDebugStringW(event.c_str());
}

struct Witness {
    ~Witness() { tell(u"destroyed"); }
};
Witness witness;

// Templates' static members and inline statics are what most easily keeps a library loaded.
template <class>
struct Counter {
    static inline int value = 0;
};

inline std::vector<std::string>& texts() {
    static std::vector<std::string> list;
    return list;
}

}  // namespace

MODULE_EXPORT BOOL WINAPI DllMain(HINSTANCE handle, DWORD reason, LPVOID reserved) {
    const char16_t* const events[] = {u"detached", u"attached", u"thread begins", u"thread ends"};
    tell(std::u16string(events[reason]) + (reserved ? u" at exit" : u""));
    ownHandle = handle;
    std::u16string path(MAX_PATH, 0);
    path.resize(GetModuleFileNameW(handle, path.data(), MAX_PATH));
    return !path.ends_with(u"refusing.dll");
}

MODULE_EXPORT int nextNumber() {
    texts().push_back("some text that is too long for a small string");
    return ++Counter<int>::value;
}

MODULE_EXPORT HINSTANCE handleInDllMain() {
    return ownHandle;
}

MODULE_EXPORT HMODULE loadLibrary(LPCWSTR name) {
    HMODULE module = LoadLibraryW(name);
    // Keeps the call from becoming a jump, which would hide who asks.
    asm volatile("");
    return module;
}

MODULE_EXPORT int ask() {
    return MessageBoxW(nullptr, u"Really?", u"Probe", MB_YESNO);
}

MODULE_EXPORT void loseMemory() {
    // Several, as a copy of the last address may linger on the stack.
    static char* block;
    for (int i = 0; i < 10; ++i) {
        block = new char[100];
        block[0] = 'x';
    }
    block = nullptr;
}
