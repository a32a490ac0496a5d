// A plug-in that takes part in documents. The printer's user "refuse" fails it at the start of a
// job, "silent" has nothing to tell, "throw" ends it badly; what it was called for lies in a file.
#include <windows.h>

#include "entry/document/personal_data_storage.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/meta_data_if.h"
#include "foundation/files/locked_files.h"
#include "foundation/system/environment.h"
#include "services/plugins/hook_module.h"
#include "services/plugins/ui_event_hook_setting.h"

namespace {

constexpr const WCHAR* logFile = u"C:\\plugin.log";

void log(std::u16string_view text) {
    Bytes bytes;
    readFileLocked(logFile, bytes);
    for (const WCHAR unit : text)
        bytes.push_back(static_cast<BYTE>(unit));
    bytes.push_back('\n');
    writeFileLocked(logFile, bytes);
}

void onDocument(void*, const WCHAR* event, UiEventHookSettingIF* setting, DWORD* status) {
    const std::u16string_view name = event;
    auto* const settings = reinterpret_cast<MetaDataIF*>(setting->getArgument1());
    log(std::u16string(name) + u" copies=" +
        getItemCurrentValueString(settings->getCapsDB(), u"copies"));
    if (name == u"startdocpost" && getProcessUserName() != u"silent") {
        auto* const data = reinterpret_cast<PersonalDataStorageIF*>(setting->getArgument3());
        data->appendFragment(R"({"copies":"7"})");
        data->appendFragment("rubbish");
    }
    *status = getProcessUserName() == u"refuse" ? HookModule::failed : 1;
}

void onPage(void*, const WCHAR* page, HWND owner, MetaDataIF*, DWORD*, DWORD) {
    log(MessageBoxW(owner, page, nullptr, MB_YESNO) == IDYES ? u"yes" : u"no");
}

void onDriver(void*, const WCHAR* event, UiEventHookSettingIF*, DWORD*) {
    log(event);
}

}  // namespace

MODULE_EXPORT DWORD WINAPI GetEventHookFuncList(DWORD, EventHookFunctionList* list) {
    static const HookFunction functions[] = {{302, reinterpret_cast<void (*)()>(onPage)},
                                             {400, reinterpret_cast<void (*)()>(onDriver)},
                                             {402, reinterpret_cast<void (*)()>(onDocument)}};
    *list = {3, functions};
    return 1;
}
MODULE_EXPORT void* WINAPI ActivateHook(HMODULE, CriticalSection*, const DriverContext*,
                                        PrinterHandle*, const WCHAR*, const WCHAR*, DWORD*) {
    static int context;
    log(u"begin");
    return &context;
}
MODULE_EXPORT void WINAPI InActivateHook(void*) {
    log(u"end");
    if (getProcessUserName() == u"throw")
        throw 1;
}
