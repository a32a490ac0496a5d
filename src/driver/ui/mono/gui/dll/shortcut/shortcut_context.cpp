#include "shortcut/shortcut_context.h"

#include <algorithm>

#include "foundation/json/json_path.h"
#include "foundation/system/scope_guard.h"
#include "shortcut/shortcut.h"
#include "window/application.h"

namespace {

ShortcutOrdering getOrdering(Application& application, const std::u16string& sheetKind) {
    if (application.getValue(u"shortcut_prohibitdisplayorderchanging").text() != u"off")
        return ShortcutOrdering::Common;
    return sheetKind == u"documentproperties" ? ShortcutOrdering::PerUser
                                              : ShortcutOrdering::CommonBesidePerUser;
}

}  // namespace

ShortcutContext::ShortcutContext(const std::shared_ptr<ShortcutAuth>& auth,
                                 const std::shared_ptr<Application>& application,
                                 ShortcutStorages storages, const std::u16string& sheetKind,
                                 bool ignoreMissing)
    : storages_(std::move(storages)),
      state_(std::make_shared<ShortcutState>(application, *storages_.factory, ignoreMissing)),
      ordering_(getOrdering(*application, sheetKind)) {
    auth->setLoading(true);
    const ScopeGuard loaded([&] { auth->setLoading(false); });
    separateIds();
}

bool ShortcutContext::replacesByName() const {
    return state_->application()->getValue(u"shortcut_overwrite").text() == u"on";
}

// A personal shortcut gives way to a factory's or a shared one.
void ShortcutContext::separateIds() {
    ids_ = {defaultShortcutId, untitledShortcutId};
    for (ShortcutStorage* storage : {storages_.factory.get(), storages_.shared.get()}) {
        const WideStrings ids = storage->shortcutIds();
        ids_.insert(ids.begin(), ids.end());
    }
    ShortcutStorage& personal = *storages_.personal;
    const WideStrings listed = personal.shortcutIds();
    WideStrings order = personal.readList(shortcutIndex, shortcutOrder);
    WideStrings ids;
    WideStrings renamed;
    for (const std::u16string& id : listed) {
        if (std::ranges::find(ids, id) != ids.end() ||
            std::ranges::find(renamed, id) != renamed.end())
            continue;
        if (ids_.insert(id).second) {
            ids.push_back(id);
            continue;
        }
        const Json::Value document = personal.document(id);
        const std::u16string otherId = newId();
        if (!document.isObject() || !personal.save(otherId, document)) {
            ids.push_back(id);
            continue;
        }
        ids.push_back(otherId);
        std::ranges::replace(order, id, otherId);
        renamed.push_back(id);
    }
    if (ids == listed)
        return;
    Json::Value index = personal.document(shortcutIndex);
    setJsonStringArray(index, u".%", ids, {personal.idList()});
    setJsonStringArray(index, u".%", order, {shortcutOrder});
    if (!personal.save(shortcutIndex, index))
        return;
    for (const std::u16string& id : renamed)
        personal.remove(id);
}

std::u16string ShortcutContext::newId() {
    std::u16string id = randomIds_.makeRandomId();
    while (!ids_.insert(id).second)
        id += randomIds_.makeRandomId().front();
    return id;
}
