#pragma once

#include <set>

#include "foundation/system/random_id.h"
#include "shortcut/shortcut_state.h"
#include "shortcut/shortcut_storage.h"

// Who arranges the shortcuts.
enum class ShortcutOrdering {
    // One order for all users, and one for each user's own.
    Common,
    // Each user arranges all that are shown.
    PerUser,
    // The printer's sheet, while each user has such an order.
    CommonBesidePerUser,
};

// What all shortcuts of one sheet share.
class ShortcutContext {
public:
    // Identifiers that are in use twice are told apart here. Throws when the driver has no
    // settings for shortcuts.
    ShortcutContext(const std::shared_ptr<ShortcutAuth>& auth,
                    const std::shared_ptr<Application>& application, ShortcutStorages storages,
                    const std::u16string& sheetKind, bool ignoreMissing);

    const ShortcutStorages& storages() const { return storages_; }
    const std::shared_ptr<ShortcutState>& state() const { return state_; }
    ShortcutOrdering ordering() const { return ordering_; }
    // Whether a new shortcut replaces one of the same name.
    bool replacesByName() const;
    // Never given before on this sheet.
    std::u16string newId();

private:
    void separateIds();

    ShortcutStorages storages_;
    std::shared_ptr<ShortcutState> state_;
    ShortcutOrdering ordering_;
    std::set<std::u16string> ids_;
    RandomIdSource randomIds_;
};
