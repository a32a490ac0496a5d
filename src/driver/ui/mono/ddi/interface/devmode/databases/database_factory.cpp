#include "devmode/databases/database_factory.h"

#include "foundation/capabilities/feature_values.h"

namespace {

template <class Database, class Create>
Database* makeOnce(std::unique_ptr<Database>& database, Create create) try {
    if (!database)
        database = create();
    return database.get();
} catch (...) {
    return nullptr;
}

}  // namespace

std::unique_ptr<DatabaseFactory> DatabaseFactory::create(const PrinterEnvironment& environment,
                                                         const DriverContext* context,
                                                         const CapsDBDll* binding) {
    if (!environment.complete() || !context)
        return nullptr;
    return std::unique_ptr<DatabaseFactory>(new (std::nothrow)
                                                DatabaseFactory(environment, context, binding));
}

CapsDBIF* DatabaseFactory::getCapsDB() {
    return makeOnce(capsDB_, [&] {
        return CapsDB::create(environment_, binding_, context_,
                              context_->has(pluginCall) ? getCapsDBHookSetting() : nullptr);
    });
}

LangDBIF* DatabaseFactory::getLangDB() {
    return makeOnce(langDB_, [&] { return LangDB::create(environment_, getCapsDB()); });
}

PaperDB* DatabaseFactory::getPaperDB() {
    return makeOnce(paperDB_, [&] { return createPaperDB(environment_, getCapsDB()); });
}

DeviceDBIF* DatabaseFactory::getDeviceDB() {
    return makeOnce(deviceDB_,
                    [&] { return DeviceDB::create(environment_, context_->has(everybodyCall)); });
}

MediaTypeDB* DatabaseFactory::getMediaTypeDB() {
    return makeOnce(mediaTypeDB_, [&] {
        const std::u16string platform =
            getItemCurrentValueString(getCapsDB(), u"controllerplatformtype");
        return MediaTypeDB::create(environment_, platform == u"2");
    });
}

template <class Setting>
Setting* DatabaseFactory::makeHookSetting(std::unique_ptr<Setting>& setting) {
    const HookModuleList* const modules =
        makeOnce(hookModules_, [&] { return HookModuleList::create(environment_, context_); });
    return modules ? makeOnce(setting, [&] { return std::make_unique<Setting>(*modules); })
                   : nullptr;
}

CapsExtensionHost* DatabaseFactory::getCapsDBHookSetting() {
    return makeHookSetting(capsDBHooks_);
}

GuiHookSettingIF* DatabaseFactory::getGuiHookSetting() {
    return makeHookSetting(guiHooks_);
}

RenderHookSettingIF* DatabaseFactory::getRenderHookSetting() {
    return makeHookSetting(renderHooks_);
}

UiEventHookIF* DatabaseFactory::getUiEventHook() {
    return makeHookSetting(uiEventHooks_);
}
