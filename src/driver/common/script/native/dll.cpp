#include "script/native/dll.h"

#include <windows.h>

#include <algorithm>
#include <utility>

#include "foundation/text/text_conversion.h"

namespace Native {
namespace {

template <std::size_t... Index>
std::uint32_t callWith(FARPROC procedure, const std::uintptr_t* words,
                       std::index_sequence<Index...>) {
    using Function = std::uint32_t(WINAPI*)(decltype((void)Index, std::uintptr_t())...);
    return reinterpret_cast<Function>(procedure)(words[Index]...);
}

}  // namespace

Dll::Dll(const std::string& name) {
    const std::u16string wideName = multiByteToWide(name, CP_ACP);
    module_ = LoadLibraryW(wideName.c_str());
    if (!module_)
        module_ = LoadLibraryW((wideName + u".dll").c_str());
}

Dll::~Dll() {
    if (module_)
        FreeLibrary(module_);
}

void Dll::api(std::string name) {
    if (!module_)
        return;
    if (name.ends_with('W'))
        name.back() = 'A';
    procedure_ = GetProcAddress(module_, name.c_str());
    if (!procedure_)
        procedure_ = GetProcAddress(module_, (name + 'A').c_str());
}

void Dll::with_string(const std::string& text) {
    const std::size_t position = arguments_.size();
    // One too many to be called anyway.
    if (position >= texts_.size())
        return arguments_.push_back(0);
    texts_[position] = allocateScriptBlock(static_cast<std::uint32_t>(text.size() + 1));
    std::ranges::copy(text, texts_[position].get());
    arguments_.push_back(scriptAddress(texts_[position]));
}

std::uint32_t Dll::invoke() {
    const FARPROC procedure = std::exchange(procedure_, nullptr);
    const std::vector<std::uint32_t> arguments = std::exchange(arguments_, {});
    if (!procedure || arguments.size() > maximumArguments)
        return 0;
    // A function takes as many as it has; the caller clears the stack here.
    std::array<std::uintptr_t, maximumArguments> words{};
    std::ranges::copy(arguments, words.begin());
    try {
        return callWith(procedure, words.data(), std::make_index_sequence<maximumArguments>());
    } catch (...) {
        return 0;
    }
}

}  // namespace Native
