/*
 * Owns the items of a model, finds them by name, evaluates them by priority, and reads and writes
 * them as one stream. items_ holds the items, while itemsByName_ points to them and borrows their
 * names as keys, so an item must live as long as its entry. add() and replace() raise revision_,
 * which makes conditions look their item up again. add() only marks the list as unsorted; begin()
 * and end() sort it when needed.
 */
#include "model/item_table.h"

#include <algorithm>
#include <stdexcept>

#include "model/pick_one_item.h"
#include "model/range_item.h"
#include "model/record_context.h"
#include "model/storage_item.h"
#include "model/string_item.h"

namespace {

constexpr std::u16string_view formatInfoWord = u"itemformatinfo";

struct ElementVersion {
    std::u16string_view tag;
    DWORD version;
};

// In the order in which they are stored. Version 1 of "rle" held the texts of every rule the other
// way round.
constexpr ElementVersion elementVersions[] = {{u"apoe", 1}, {u"rle", 2}, {u"sle", 1}};

// Gives every item class a reader of the same signature, so that one table can map kind words to
// classes.
template <class Item>
std::unique_ptr<CapsItem> readItem(RecordContext& record) {
    return std::make_unique<Item>(record);
}

struct ItemReader {
    std::u16string_view kindWord;
    std::unique_ptr<CapsItem> (*read)(RecordContext& record);
};

constexpr ItemReader itemReaders[] = {
    {u"pickone", readItem<PickOneItem>}, {u"pickonenoreset", readItem<PickOneNoResetItem>},
    {u"string", readItem<StringItem>},   {u"range", readItem<RangeItem>},
    {u"storage", readItem<StorageItem>},
};

ElementFormatInfo readElementFormatInfo(ByteStream& stream) {
    const DWORD count = stream.requireU32();
    ElementFormatInfo info;
    for (DWORD i = 0; i < count; ++i) {
        const std::u16string tag = stream.requireWString();
        const DWORD version = stream.requireU32();
        // The pairs are told apart by tag, not by position. The exception for an old "rle" ends in
        // readItemTable(), which then returns null.
        if (tag == u"sle")
            info.sleVersion = version;
        else if (tag == u"apoe")
            info.apoeVersion = version;
        else if (tag == u"rle" && version < 2)
            throw std::runtime_error("the stored model is outdated");
    }
    // The number of pairs tells which records had a version, whatever their tags say.
    if (count == 0 || count > 3)
        return {};
    // One pair sets apoeVersion to 0, two keep the version read but leave hasRle false, and three
    // set hasRle.
    if (count < 2)
        info.apoeVersion = 0;
    info.hasRle = count == 3;
    return info;
}

// False at the end of the records; up to four bytes may follow them.
bool readKindWord(ByteStream& stream, std::u16string& word) {
    if (stream.remaining() <= sizeof(DWORD))
        return false;
    word = stream.requireWString();
    return true;
}

void readItems(RecordContext& record) {
    std::u16string word;
    bool more = readKindWord(record.stream, word);
    // The format record is optional. Without it, the word just read is already the kind of the
    // first item, so the loop below starts with a word in hand.
    if (more && word == formatInfoWord) {
        record.formats = readElementFormatInfo(record.stream);
        more = readKindWord(record.stream, word);
    }
    for (; more; more = readKindWord(record.stream, word)) {
        const auto* reader = std::find_if(std::begin(itemReaders), std::end(itemReaders),
                                          [&](const auto& r) { return r.kindWord == word; });
        // The records of other kinds aren't skipped: their texts pass as unknown words.
        if (reader == std::end(itemReaders))
            continue;
        auto item = reader->read(record);
        item->resetCurrentValue();
        record.table.add(std::move(item));
    }
}

}  // namespace

CapsItem* ItemTable::find(std::u16string_view name) const {
    const auto found = itemsByName_.find(name);
    return found == itemsByName_.end() ? nullptr : found->second;
}

void ItemTable::add(std::unique_ptr<CapsItem> item) {
    if (!item)
        return;
    items_.push_back(std::move(item));
    // The key must come from the stored item, as `item` is empty after the move. emplace() leaves
    // an existing key alone, so a second item of the same name is evaluated but never found by
    // name.
    itemsByName_.emplace(items_.back()->name(), items_.back().get());
    sorted_ = false;
    ++revision_;
}

std::unique_ptr<CapsItem> ItemTable::replace(const CapsItem& item,
                                             std::unique_ptr<CapsItem> filter) {
    const auto place = std::find_if(items_.begin(), items_.end(), [&](const auto& candidate) {
        return candidate.get() == &item;
    });
    // For an item that isn't in the table nothing changes, and the filter is destroyed on return.
    if (place == items_.end())
        return nullptr;
    const auto named = itemsByName_.find(item.name());
    // Of several items with one name, only the first is in the map; replacing another must not
    // redirect the name. The key still views the old item's text, which is why the filter has to
    // keep that item alive.
    if (named->second == &item)
        named->second = filter.get();
    ++revision_;
    // After the swap `filter` holds the old item, which goes back to the caller.
    place->swap(filter);
    return filter;
}

ItemTable::Items::const_iterator ItemTable::begin() {
    sort();
    return items_.cbegin();
}

ItemTable::Items::const_iterator ItemTable::end() {
    sort();
    return items_.cend();
}

void ItemTable::sort() {
    if (sorted_)
        return;
    // Only the owning pointers move, not the items, so the pointers in itemsByName_ stay valid.
    std::stable_sort(items_.begin(), items_.end(),
                     [](const auto& a, const auto& b) { return a->priority() < b->priority(); });
    sorted_ = true;
}

void ItemTable::evaluateAllItems() {
    cascade_.evaluate([this] {
        // Goes by priority, so a later item's conditions read the values that earlier items have
        // after their turn in the same pass.
        for (const auto& item : *this)
            item->evaluate();
    });
}

// The order must match readItemTable(): the mismatch flag, the format record, then the items. The
// three version pairs are what make the reader set hasRle.
void ItemTable::serialize(ByteStream& stream) {
    stream.writeU8(checkFileMismatch_);
    stream.writeWString(formatInfoWord);
    stream.writeU32(static_cast<DWORD>(std::size(elementVersions)));
    for (const auto& [tag, version] : elementVersions) {
        stream.writeWString(tag);
        stream.writeU32(version);
    }
    for (const auto& item : *this)
        item->serialize(stream);
}

std::unique_ptr<ItemTable> readItemTable(ByteStream& stream, const PrinterInfoAccessor* user) {
    try {
        auto table = std::make_unique<ItemTable>();
        // The empty last member leaves the default formats in force when the stream has no format
        // record.
        RecordContext record{stream, *table, user, {}};
        table->setCheckFileMismatch(stream.requireU8());
        readItems(record);
        return table;
    } catch (const std::exception&) {
        // The items read so far go with the table when it is destroyed.
        return nullptr;
    }
}
