#include "services/plugins/hook_settings.h"

#include <algorithm>

#include "foundation/files/locked_files.h"
#include "services/printer_storage.h"

namespace {

// A plug-in that is closed holds this file, however large, in the printer's folder.
bool isLocked(PrinterHandle& printer) {
    const std::u16string folder = getPrinterFolder(&printer, nullptr);
    return !folder.empty() && fileExistsLocked(folder + u"api_lock");
}

}  // namespace

ExtensionName_S* CapsDBHookSetting::extensionNames() {
    ExtensionName_S* first = nullptr;
    const std::vector<HookModule*> modules = modules_.ofKind(u"capsdb");
    for (auto module = modules.rbegin(); module != modules.rend(); ++module)
        first = new ExtensionName_S{(*module)->name().c_str(), first};
    return first;
}

void CapsDBHookSetting::releaseNames(ExtensionName_S* names) {
    while (names)
        delete std::exchange(names, names->next);
}

void CapsDBHookSetting::open(const WCHAR* module, const CapsExtensionCallbacks_S* callbacks) {
    if (HookModule* const found = modules_.find(module))
        found->call(100, callbacks);
}

void CapsDBHookSetting::close(const WCHAR* module) {
    if (HookModule* const found = modules_.find(module))
        found->call(101);
}

ExtensionItemDefinition_S* CapsDBHookSetting::itemDefinitions(const WCHAR* module) {
    HookModule* const found = modules_.find(module);
    return found ? found->ask<ExtensionItemDefinition_S*>(102).value_or(nullptr) : nullptr;
}

DWORD CapsDBHookSetting::setItemValue(const WCHAR* module, const WCHAR* itemName,
                                      const WCHAR* value) {
    HookModule* const found = modules_.find(module);
    return found ? found->ask<DWORD>(103, itemName, value).value_or(0) : 1;
}

ExtensionItem_S* CapsDBHookSetting::itemDetail(const WCHAR* module, const WCHAR* itemName) {
    HookModule* const found = modules_.find(module);
    return found ? found->ask<ExtensionItem_S*>(104, itemName).value_or(nullptr) : nullptr;
}

void CapsDBHookSetting::evaluateItem(const WCHAR* module, const WCHAR* itemName, DWORD* changed) {
    if (HookModule* const found = modules_.find(module))
        found->call(105, itemName, changed);
}

void CapsDBHookSetting::notify(const WCHAR* module, DWORD argument) {
    if (HookModule* const found = modules_.find(module))
        found->call(106, argument);
}

void CapsDBHookSetting::releaseNode(const WCHAR* module, void* node) {
    if (HookModule* const found = modules_.find(module))
        found->call(107, node);
}

void GuiHookSetting::callFunction300(const WCHAR* plugIn) {
    if (HookModule* const found = modules_.find(plugIn))
        found->succeeds(300, true);
}

void GuiHookSetting::callFunction301(const WCHAR* plugIn) {
    if (HookModule* const found = modules_.find(plugIn))
        found->call(301);
}

void GuiHookSetting::callFunction302(const WCHAR* plugIn, const WCHAR* page, HWND owner,
                                     MetaDataIF* settings, bool rightToLeft) {
    if (HookModule* const found = modules_.find(plugIn))
        found->showPage(page, owner, settings, rightToLeft);
}

void RenderHookSetting::callFunction200() {
    for (HookModule* const module : modules_.ofKind(u"render"))
        module->succeeds(200, true);
}

void RenderHookSetting::callFunction201() {
    for (HookModule* const module : modules_.ofKind(u"render"))
        module->call(201);
}

bool RenderHookSetting::callFunction202(ULONG_PTR a, ULONG_PTR b, ULONG_PTR c, ULONG_PTR d,
                                        ULONG_PTR e) {
    return std::ranges::all_of(modules_.ofKind(u"render"), [&](HookModule* module) {
        return module->succeeds(202, !module->isRequired(), a, b, c, d, e);
    });
}

bool UiEventHook::dispatchEvent(const WCHAR* event, UiEventHookSettingIF* setting,
                                JobDataReceiver* job, PrinterHandle* printer) {
    const std::u16string_view name = event;
    bool succeeded = true;
    for (bool previewAgain = true; previewAgain;) {
        previewAgain = false;
        for (HookModule* const module : modules_.ofKind(u"uievent")) {
            succeeded = module->succeeds(402, true, event, setting);
            if (module->name() != u"faxpreview" || name != u"enddocpre") {
                if (succeeded)
                    continue;
                previewAgain = false;
                break;
            }
            previewAgain = !succeeded;
            if (succeeded)
                break;
            if (printer && isLocked(*printer)) {
                previewAgain = false;
                break;
            }
        }
        if (job && (name == u"startdocpost" || name == u"enddocpre"))
            job->commitJobData(succeeded);
    }
    return succeeded;
}

bool UiEventHook::callEvent(const WCHAR* event, UiEventHookSettingIF* setting) {
    return std::ranges::all_of(modules_.ofKind(u"uievent"), [&](HookModule* module) {
        return module->succeeds(402, true, event, setting);
    });
}

void UiEventHook::callDriverEvent(const WCHAR* event, UiEventHookSettingIF* setting) {
    for (HookModule* const module : modules_.ofKind(u"uievent"))
        if (!module->succeeds(400, true, event, setting))
            return;
}

bool UiEventHook::callCoverLetter(ULONG_PTR a, ULONG_PTR b) {
    HookModule* const found = modules_.find(u"coverletter");
    return found && found->succeeds(500, false, a, b);
}
