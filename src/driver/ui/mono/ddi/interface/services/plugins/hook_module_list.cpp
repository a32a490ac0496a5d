#include "services/plugins/hook_module_list.h"

#include <algorithm>

#include "foundation/files/paths.h"
#include "foundation/json/json_path.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/module_entry.h"
#include "foundation/storage/printer_data_store.h"
#include "services/driver_archive.h"

std::unique_ptr<HookModuleList> HookModuleList::create(const PrinterEnvironment& environment,
                                                       const DriverContext* context) try {
    Bytes bytes;
    Json::Value document;
    std::u16string messages;
    if (!openDriverStorage(environment)
             ->readData(bytes, u"metadata/config", u"hookmodules.json",
                        StorageLayer::UserThenPackage) ||
        !parseJsonText(textUpToZero(bytes), document, messages))
        return nullptr;
    const std::u16string language =
        PrinterDataStore(environment.printer, environment.lock).getPageLanguage();
    ModuleEntry package(environment.lock, environment.module, environment.printer,
                        getPackageFileName(environment.module, PackageKind::PluginRepository),
                        u"dlz");
    std::unique_ptr<HookModuleList> list(new HookModuleList);
    // Whatever the one member is called.
    const WideStrings members = getJsonMemberNames(document, u".");
    const std::uint32_t count =
        members.empty() ? 0 : getJsonSize(document, u".%", {members.front()});
    for (std::uint32_t i = 0; i < count; ++i) {
        const JsonPathArgs entry{members.front(), i};
        HookDescription description{getJsonString(document, u".%[%].hookname", entry),
                                    {},
                                    getJsonStringArray(document, u".%[%].support", entry),
                                    getJsonBool(document, u".%[%].required", entry)};
        const std::u16string file = getJsonString(document, u".%[%].filename", entry);
        if (!description.name.empty() && !file.empty() && isSafeRelativePath(file))
            description.path = package.extract(u"", file, u"");
        if (!description.path.empty())
            list->modules_.push_back(std::make_unique<HookModule>(std::move(description), language,
                                                                  environment, context));
    }
    return list;
} catch (const std::exception&) {
    return nullptr;
}

std::vector<HookModule*> HookModuleList::ofKind(std::u16string_view kind) const {
    std::vector<HookModule*> modules;
    for (const auto& module : modules_)
        if (module->serves(kind))
            modules.push_back(module.get());
    return modules;
}

HookModule* HookModuleList::find(std::u16string_view name) const {
    const auto found =
        std::ranges::find(modules_, name, [](const auto& one) { return one->name(); });
    return found == modules_.end() ? nullptr : found->get();
}
