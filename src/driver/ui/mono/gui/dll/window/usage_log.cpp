#include "window/usage_log.h"

#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/meta_data_if.h"
#include "foundation/storage/local_storage.h"
#include "foundation/text/wide_regex.h"

UsageLog::UsageLog(MetaDataIF* settings, std::shared_ptr<LocalStorage> storage,
                   std::u16string scope, std::u16string key, std::u16string excluded)
    : settings_(settings),
      storage_(std::move(storage)),
      scope_(std::move(scope)),
      key_(std::move(key)),
      excluded_(std::move(excluded)) {}

void UsageLog::collect() {
    CapsDBIF* capsDB = settings_->getCapsDB();
    Json::Value* document = storage_->getDocument(scope_, key_);
    if (!capsDB || !document)
        return;
    const WCHAR* modelName = capsDB->GetModelName();
    const std::u16string model = modelName ? modelName : u"";
    const auto count = [&](std::u16string_view path, const JsonPathArgs& keys) {
        setJsonInt(*document, path, getJsonInt(*document, path, keys) + 1, keys);
    };

    const WideRegex excluded(excluded_);
    for (const CDB_Name_S* name = capsDB->GetFeatureNameList(); name; name = name->next) {
        if (!name->name || (!excluded_.empty() && excluded.matches(name->name)))
            continue;
        const CapsItem item = getCapsItem(capsDB, name->name);
        if (item && isItemKind(item->kind, u"pickone") && item->currentValue)
            count(u".%.%.%.%", {model, u"pickone", name->name, item->currentValue});
    }
    if (const auto shortcut = findItemCurrentValue(capsDB, u"shortcut_current"))
        count(u".%.%.%", {model, u"shortcut", *shortcut});
    storage_->saveDocument(scope_, key_, false);
}
