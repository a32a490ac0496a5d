#include "services/plugins/hook_module.h"

#include <algorithm>
#include <span>

#include "services/plugins/lent_message_box.h"

HookModule::~HookModule() {
    try {
        if (const auto end =
                library_ ? library_->function<InActivateHookFunction>("InActivateHook") : nullptr)
            end(pluginContext_);
    } catch (...) {
        // What a plug-in throws at its end would end the host as well.
    }
}

bool HookModule::serves(std::u16string_view kind) const {
    return std::ranges::find(description_.kinds, kind) != description_.kinds.end();
}

void HookModule::showPage(const WCHAR* page, HWND owner, MetaDataIF* settings, bool rightToLeft) {
    DWORD status = presetStatus();
    const auto function = find<void, const WCHAR*, HWND, MetaDataIF*, DWORD*, DWORD>(302);
    if (!function)
        return;
    const LentMessageBox messageBox(library_->module(), environment_.module);
    function(pluginContext_, page, owner, settings, &status, rightToLeft);
}

void (*HookModule::getFunction(DWORD id))() {
    if (!pluginContext_ && !activate())
        return nullptr;
    const std::span functions(functions_->functions, functions_->count);
    const auto found = std::ranges::find(functions, id, &HookFunction::id);
    return found == functions.end() ? nullptr : found->function;
}

// A library that can't be loaded is tried again, one that refused isn't.
bool HookModule::activate() try {
    if (functions_)
        return false;
    if (!library_)
        library_ = DllFile::create(description_.path.c_str(), false);
    if (!library_)
        return false;
    const auto listFunctions =
        library_->function<GetEventHookFuncListFunction>("GetEventHookFuncList");
    const auto begin = library_->function<ActivateHookFunction>("ActivateHook");
    if (!listFunctions || !begin || !library_->function<InActivateHookFunction>("InActivateHook"))
        return false;
    functions_ = EventHookFunctionList{};
    if (!listFunctions(1, &*functions_))
        return false;
    if (!functions_->functions)
        functions_->count = 0;
    DWORD reserved = 0;
    pluginContext_ = begin(environment_.module, environment_.lock, context_, environment_.printer,
                           description_.name.c_str(), printerLanguage_.c_str(), &reserved);
    return pluginContext_ != nullptr;
} catch (...) {
    return false;
}
