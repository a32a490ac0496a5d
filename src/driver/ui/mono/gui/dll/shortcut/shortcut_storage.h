#pragma once

#include <json/json.h>

#include <map>
#include <memory>

#include "foundation/system/basic_types.h"
#include "shortcut/shortcut_rights.h"

class DriverInfo;
class LocalStorage;

// The document that lists a storage's shortcuts, and its arrays.
inline const std::u16string shortcutIndex = u"shortcut_settings";
inline const std::u16string shortcutOrder = u"order";

// The JSON documents of the shortcuts of one kind: an index, and one for each shortcut, named by
// its identifier. Whatever the user's rights forbid is refused.
class ShortcutStorage {
public:
    ShortcutStorage(ShortcutKind kind, std::shared_ptr<const ShortcutAuth> auth)
        : kind_(kind), auth_(std::move(auth)) {}
    virtual ~ShortcutStorage() = default;
    ShortcutStorage(const ShortcutStorage&) = delete;
    ShortcutStorage& operator=(const ShortcutStorage&) = delete;

    ShortcutKind kind() const { return kind_; }
    ShortcutRights rights() const { return auth_->get(kind_); }

    virtual bool exists(const std::u16string& name) = 0;
    // A null value when there is none, or none that can be read. Good until the next call.
    virtual const Json::Value& document(const std::u16string& name) = 0;
    // The document takes the place of the one that `document` gave.
    virtual bool save(const std::u16string& name, const Json::Value& document) = 0;
    virtual bool remove(const std::u16string& name) = 0;

    WideStrings readList(const std::u16string& name, const std::u16string& list);
    // Of the shortcuts that the index says to be here.
    WideStrings shortcutIds() { return readList(shortcutIndex, idList()); }
    // "shared_shortcuts" and the like: the index's array of them.
    std::u16string idList() const;

private:
    ShortcutKind kind_;
    std::shared_ptr<const ShortcutAuth> auth_;
};

struct ShortcutStorages {
    std::shared_ptr<ShortcutStorage> factory;
    std::shared_ptr<ShortcutStorage> shared;
    std::shared_ptr<ShortcutStorage> personal;
};

// Those of the printer and the present user. `repository` is where people keep their own:
// "currentuser" is the registry, anything else the printer's data folder.
ShortcutStorages openShortcutStorages(const std::shared_ptr<const ShortcutAuth>& auth,
                                      const std::shared_ptr<LocalStorage>& localStorage,
                                      const std::shared_ptr<DriverInfo>& driverInfo,
                                      const std::u16string& repository);
