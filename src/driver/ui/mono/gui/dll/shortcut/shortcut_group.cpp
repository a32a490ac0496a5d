/*
 * Holds one arranged set of shortcuts in memory and writes it back to storage in steps. load
 * collects shortcuts from the storages that the ordering calls for and sorts them by the stored
 * order; edits then change only shortcuts_, order_, removed_ and changed_. An identifier may stand
 * in order_ without an entry in shortcuts_, and a removed one keeps its entry until deleteRemoved.
 * Writing goes from the shortcuts to the index and ends with the deletion, which also clears
 * changed_.
 */
#include "shortcut/shortcut_group.h"

#include <algorithm>

#include "foundation/json/json_path.h"

namespace {

const std::u16string perUserDocument = u"shortcut_settings_displayorder_peruser";

bool contains(const WideStrings& ids, const std::u16string& id) {
    return std::ranges::find(ids, id) != ids.end();
}

// Keeps the first place of each identifier: a, b with b, c, c appended gives a, b, c.
void append(WideStrings& ids, const WideStrings& more) {
    for (const std::u16string& id : more) {
        if (!contains(ids, id))
            ids.push_back(id);
    }
}

void subtract(WideStrings& ids, const WideStrings& others) {
    std::erase_if(ids, [&](const std::u16string& id) { return contains(others, id); });
}

// What the reference lacks comes last.
void sortLike(WideStrings& ids, const WideStrings& reference) {
    // With a, b, c and the reference c, a the result is c, a, b. An identifier that the reference
    // names twice counts at its first place.
    std::map<std::u16string, std::size_t> positions;
    for (std::size_t i = 0; i < reference.size(); ++i)
        positions.emplace(reference[i], i);
    // An unknown identifier gets the reference's size, one past the last position. The sort has to
    // be stable so that several of those keep their order among themselves.
    std::ranges::stable_sort(ids, {}, [&](const std::u16string& id) {
        const auto position = positions.find(id);
        return position == positions.end() ? reference.size() : position->second;
    });
}

}  // namespace

ShortcutGroup::ShortcutGroup(std::shared_ptr<ShortcutContext> context, ShortcutKind ownKind)
    : context_(std::move(context)),
      storage_(ownKind == ShortcutKind::Shared ? context_->storages().shared
                                               : context_->storages().personal) {
    load();
}

// The copied map still points to the same shortcuts, so each is replaced by a copy of its own. The
// context and the storage stay common to both groups.
std::unique_ptr<ShortcutGroup> ShortcutGroup::clone() const {
    auto copy = std::make_unique<ShortcutGroup>(*this);
    for (auto& [id, shortcut] : copy->shortcuts_)
        shortcut = std::make_shared<StoredShortcut>(*shortcut);
    return copy;
}

void ShortcutGroup::load() {
    const ShortcutStorages& storages = context_->storages();
    const bool isPersonal = storage_ == storages.personal;
    const bool isPerUser = context_->ordering() == ShortcutOrdering::PerUser;
    // Everything is in the personal group then.
    if (isPerUser && !isPersonal)
        return;
    // This list only says in which sequence and, for shipped shortcuts, whether something is
    // shown. An identifier in it that no storage lists doesn't get into order_.
    WideStrings order =
        isPerUser ? loadPerUserOrder() : storage_->readList(shortcutIndex, shortcutOrder);
    if (isPersonal && context_->ordering() == ShortcutOrdering::Common)
        endPerUserOrder(order);

    std::vector<std::shared_ptr<ShortcutStorage>> shown = {storage_};
    if (isPerUser)
        shown = {storages.factory, storages.shared, storages.personal};
    else if (!isPersonal)
        shown = {storages.factory, storages.shared};
    // The storages are read in this order, and the first that yields a readable shortcut for an
    // identifier wins. One that can't be opened but exists gets a place in order_ without an entry
    // in shortcuts_; one that doesn't exist is passed over.
    for (const std::shared_ptr<ShortcutStorage>& storage : shown) {
        for (const std::u16string& id : storage->shortcutIds()) {
            if (shortcuts_.contains(id) || isHiddenFromAll(*storage, id, order))
                continue;
            if (auto shortcut = open(id, storage))
                shortcuts_.emplace(id, std::move(shortcut));
            else if (!storage->exists(id))
                continue;
            else if (storage == storage_)
                unreadable_.push_back(id);
            append(order_, {id});
        }
    }
    sortLike(order_, order);
}

std::shared_ptr<StoredShortcut> ShortcutGroup::open(
    const std::u16string& id, const std::shared_ptr<ShortcutStorage>& storage) {
    auto shortcut = StoredShortcut::open(id, storage, context_->state());
    if (shortcut && storage->kind() == ShortcutKind::Factory &&
        !context_->state()->isOffered(shortcut->settings()))
        return nullptr;
    return shortcut;
}

// An administrator takes a shipped shortcut away by leaving it out of the order for all.
bool ShortcutGroup::isHiddenFromAll(const ShortcutStorage& storage, const std::u16string& id,
                                    const WideStrings& order) const {
    // Without an index in the shared storage nobody has arranged anything yet, so a missing
    // identifier hides nothing.
    return storage.kind() == ShortcutKind::Factory && !contains(order, id) &&
           context_->storages().shared->exists(shortcutIndex);
}

// The user's own order, brought up to date with what there is.
WideStrings ShortcutGroup::loadPerUserOrder() {
    const ShortcutStorages& storages = context_->storages();
    WideStrings available = storages.shared->readList(shortcutIndex, shortcutOrder);
    // An index that exists but lists nothing means that all were taken away, so the shipped ones
    // stand in only when there is no index at all.
    if (available.empty() && !storages.shared->exists(shortcutIndex))
        available = storages.factory->shortcutIds();
    append(available, storages.personal->readList(shortcutIndex, shortcutOrder));
    const WideStrings stored = storages.personal->readList(perUserDocument, shortcutOrder);
    // Stored p1, x, s1 with s1, s2, p1 available becomes p1, s1, s2: x is gone, and s2 is new and
    // goes last.
    WideStrings order = stored;
    std::erase_if(order, [&](const std::u16string& id) { return !contains(available, id); });
    append(order, available);
    // A user who has arranged nothing gets no document here and so goes on following the common
    // order. Otherwise it is written only when something differs.
    if (!stored.empty() && order != stored)
        writePerUserOrder(order);
    return order;
}

// Users may no longer arrange everything: of their order, that of their own shortcuts stays.
void ShortcutGroup::endPerUserOrder(WideStrings& order) {
    const ShortcutStorages& storages = context_->storages();
    WideStrings perUser = storage_->readList(perUserDocument, shortcutOrder);
    if (perUser.empty())
        return;
    // From s1, p2, p1 only p2, p1 remain when s1 is shared. A personal index of p1, p2, p3 is then
    // sorted to p2, p1, p3.
    subtract(perUser, storages.shared->readList(shortcutIndex, shortcutOrder));
    subtract(perUser, storages.factory->shortcutIds());
    sortLike(order, perUser);
    Json::Value index = storage_->document(shortcutIndex);
    setJsonStringArray(index, u".%", order, {shortcutOrder});
    // The old document goes only after the index is saved; if saving fails, the next load finds it
    // and tries again.
    if (storage_->save(shortcutIndex, index))
        storage_->remove(perUserDocument);
}

// Leaves out the places held for what can't be shown now, so positions here may differ from those
// in order_.
WideStrings ShortcutGroup::order() const {
    WideStrings shown = order_;
    std::erase_if(shown, [this](const std::u16string& id) { return !shortcuts_.contains(id); });
    return shown;
}

// A removed shortcut is still in the map, but counts as missing for callers.
std::shared_ptr<StoredShortcut> ShortcutGroup::find(const std::u16string& id) const {
    const auto found = shortcuts_.find(id);
    return found == shortcuts_.end() || contains(removed_, id) ? nullptr : found->second;
}

std::u16string ShortcutGroup::add(const StoredShortcut& shortcut) {
    if (!storage_->rights().create)
        return {};
    std::u16string id = shortcut.id();
    const auto held = shortcuts_.find(id);
    // Adding back exactly what was removed just cancels the removal, so the stored shortcut isn't
    // deleted later.
    if (held != shortcuts_.end() && contains(removed_, id) && held->second->equals(shortcut)) {
        std::erase(removed_, id);
    } else {
        // The identifier is taken, either by a shown shortcut or by a removed one that is still to
        // be deleted. Reusing it would overwrite the first or let deleteRemoved delete the
        // newcomer.
        if (held != shortcuts_.end())
            id = context_->newId();
        shortcuts_[id] = shortcut.copyAs(id, storage_);
    }
    order_.push_back(id);
    changed_ = true;
    return id;
}

std::u16string ShortcutGroup::addNew(const ShortcutSettings& settings,
                                     const StoredShortcut::Properties& properties) {
    if (!storage_->rights().create || properties.empty())
        return {};
    return add(
        StoredShortcut(context_->newId(), storage_, context_->state(), settings, properties));
}

std::u16string ShortcutGroup::registerCurrent(const StoredShortcut::Properties& properties) {
    const std::u16string id = addNew(context_->state()->changedValues(), properties);
    if (id.empty() || !context_->replacesByName())
        return id;
    const std::u16string name = shortcuts_[id]->property(u"name");
    // The new shortcut is in order_ already and has the same name, so it must be kept from
    // matching itself. Only personal shortcuts are replaced, and of several with that name the
    // first one.
    const auto replaced = std::ranges::find_if(order_, [&](const std::u16string& other) {
        const std::shared_ptr<StoredShortcut> shortcut = find(other);
        return shortcut && other != id && shortcut->type() == ShortcutKind::Personal &&
               shortcut->property(u"name") == name;
    });
    if (replaced != order_.end() && storage_->rights().remove) {
        // From a, b, c, n, where n is new and b has its name, b's place is given to n and the last
        // entry dropped, leaving a, n, c. This relies on add having put n at the end. Without the
        // right to remove, both stay.
        removed_.push_back(*replaced);
        *replaced = id;
        order_.pop_back();
    }
    return id;
}

bool ShortcutGroup::remove(const std::u16string& id) {
    const std::shared_ptr<StoredShortcut> shortcut = find(id);
    if (!shortcut || !storage_->rights().remove)
        return false;
    // Among the user's own, those for all belong to others still.
    if (storage_->kind() == ShortcutKind::Personal && !shortcut->storage()->rights().remove)
        return false;
    // The entry in shortcuts_ stays, as deleteRemoved needs it to find the storage, and add to
    // recognise a shortcut that comes back.
    std::erase(order_, id);
    removed_.push_back(id);
    return changed_ = true;
}

bool ShortcutGroup::moveUp(const std::u16string& id) {
    return move(id, -1);
}

bool ShortcutGroup::moveDown(const std::u16string& id) {
    return move(id, 1);
}

bool ShortcutGroup::move(const std::u16string& id, std::ptrdiff_t distance) {
    const WideStrings shown = order();
    const std::ptrdiff_t from = std::ranges::find(shown, id) - shown.begin();
    const std::ptrdiff_t to = from + distance;
    const std::ptrdiff_t count = std::ssize(shown);
    // An unknown identifier gives a from equal to count. The first can't go up, nor the last down.
    if (!storage_->rights().modify || from == count || to < 0 || to == count)
        return false;
    // Neighbours are taken from what is shown but swapped in order_. With a, x, b and x not shown,
    // moving b up gives b, x, a, so x keeps its place.
    std::iter_swap(std::ranges::find(order_, id), std::ranges::find(order_, shown[to]));
    return changed_ = true;
}

bool ShortcutGroup::restoreFactory() {
    const std::shared_ptr<ShortcutStorage>& factory = context_->storages().factory;
    const bool isPerUser = context_->ordering() == ShortcutOrdering::PerUser;
    // Only the group that shows the shipped shortcuts can restore them: the personal one when each
    // user arranges all, else the shared one.
    if (!storage_->rights().create || isPerUser != (storage_->kind() == ShortcutKind::Personal))
        return false;
    WideStrings restored;
    for (const std::u16string& id : factory->shortcutIds()) {
        // What the administrator took away doesn't come back for one user.
        if (!contains(order_, id) && isPerUser)
            continue;
        // One hidden from all was never loaded and is opened now. If the device can't follow it,
        // it still gets its place in the order.
        if (!shortcuts_.contains(id)) {
            if (auto shortcut = open(id, factory))
                shortcuts_.emplace(id, std::move(shortcut));
        }
        restored.push_back(id);
    }
    subtract(removed_, restored);
    // With f1, f2 shipped and p1, f2 in the shared order, the result is f1, f2, p1. Removals of
    // shipped ones were cancelled just before.
    append(restored, order_);
    order_ = std::move(restored);
    return changed_ = true;
}

bool ShortcutGroup::writeShortcuts() {
    // Ends at the first shortcut that can't be saved; those before it stay written.
    return std::ranges::all_of(order(),
                               [this](const std::u16string& id) { return shortcuts_[id]->save(); });
}

bool ShortcutGroup::writeIndex(const WideStrings& other, bool keepRemoved) {
    if (!changed_)
        return true;
    if (!writeCommonIndex(keepRemoved))
        return false;
    WideStrings perUser;
    if (context_->ordering() == ShortcutOrdering::PerUser) {
        perUser = order_;
    } else if (context_->ordering() == ShortcutOrdering::CommonBesidePerUser) {
        // The user's order covers both groups, so it is amended, not replaced. If it is empty
        // there is none to amend, and the common index is enough.
        perUser = context_->storages().personal->readList(perUserDocument, shortcutOrder);
        if (perUser.empty())
            return true;
        // An identifier removed here stays if the other group still has it.
        std::erase_if(perUser, [&](const std::u16string& id) {
            return contains(removed_, id) && !contains(other, id);
        });
        append(perUser, order_);
    } else {
        return true;
    }
    return writePerUserOrder(perUser);
}

bool ShortcutGroup::writeCommonIndex(bool keepRemoved) {
    const bool isPerUser = context_->ordering() == ShortcutOrdering::PerUser;
    WideStrings order = order_;
    if (keepRemoved)
        append(order, removed_);
    WideStrings ids;
    // Of the whole order, only what this storage holds is listed as its own. Unreadable ones have
    // no entry in shortcuts_ and are recognised by unreadable_; without that they would drop out
    // of the index.
    std::ranges::copy_if(order, std::back_inserter(ids), [this](const std::u16string& id) {
        const auto shortcut = shortcuts_.find(id);
        return shortcut == shortcuts_.end() ? contains(unreadable_, id)
                                            : shortcut->second->storage() == storage_;
    });
    if (isPerUser) {
        // The order for all is the administrator's; of the user's own, the common order stays.
        order = storage_->readList(shortcutIndex, shortcutOrder);
        // A stored order p1, p2 and own identifiers p3, p1 give p1, p3: p2 is gone and the new p3
        // goes last.
        std::erase_if(order, [&](const std::u16string& id) { return !contains(ids, id); });
        append(order, ids);
    }
    // Starting from the stored document keeps whatever else it contains; only the two arrays are
    // set.
    Json::Value index = storage_->document(shortcutIndex);
    setJsonStringArray(index, u".%", order, {shortcutOrder});
    setJsonStringArray(index, u".%", ids, {storage_->idList()});
    return storage_->save(shortcutIndex, index);
}

bool ShortcutGroup::writePerUserOrder(const WideStrings& order) {
    // Goes to the personal storage even when the shared group writes, as the order belongs to the
    // user.
    ShortcutStorage& personal = *context_->storages().personal;
    Json::Value document = personal.document(perUserDocument);
    setJsonStringArray(document, u".%", order, {shortcutOrder});
    setJsonStringArray(document, u".%", order, {personal.idList()});
    return personal.save(perUserDocument, document);
}

void ShortcutGroup::deleteRemoved() {
    for (const std::u16string& id : removed_) {
        // The entry is there for certain: identifiers get into removed_ only after find has
        // returned their shortcut.
        const auto removed = shortcuts_.find(id);
        removed->second->storage()->remove(id);
        shortcuts_.erase(removed);
    }
    removed_.clear();
    // From here writeIndex does nothing until the next change, so the index without the removed
    // shortcuts has to be written before.
    changed_ = false;
}
