/*
 * Turns item values into compressed JSON objects and back, for the streams in a DEVMODE and for
 * the settings stored outside it. makeStream and readStream work on plain maps, Deserialize hands
 * a stream's text to the capabilities, and Serialize collects current values from them. filter_
 * decides which stream an item goes to, and loadFilter fills it before create gives the writer
 * out. The build methods gather names by category and end in buildStream, which keeps the last
 * text and bytes of each stream so that an unchanged text isn't compressed again.
 */
#include "devmode/record/settings_streams.h"

#include "devmode/capabilities/item_values.h"
#include "foundation/capabilities/secret_features.h"
#include "foundation/json/json_path.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/compressed_blob.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/system/environment.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "services/driver_archive.h"
#include "services/json_members.h"

Bytes makeStream(const ItemValues& values) {
    const std::string text = wideToUtf8(makeQuotedPairList(values));
    Bytes stream;
    compressBuffer({text.begin(), text.end()}, stream);
    return stream;
}

// Whatever fails on the way gives an empty map, so a caller can't tell a broken stream from one
// that names nothing.
ItemValues readStream(const Bytes& stream) {
    Bytes text;
    Json::Value document;
    std::u16string messages;
    ItemValues values;
    if (!uncompressBuffer(stream, text) || !parseJsonText(textUpToZero(text), document, messages))
        return values;
    for (const std::u16string& item : getJsonMemberNames(document, u"."))
        values[item] = getJsonMemberStringOrEmpty(document, item);
    return values;
}

const std::u16string settingsModelKey = u"PrinterModelName";
const std::u16string decidedKey = u"OnlyDecided";

bool holdsValue(const ItemValues& values, const ItemValues::value_type& value) {
    const auto found = values.find(value.first);
    return found != values.end() && found->second == value.second;
}

// Compares `after` with `before`, not with what is stored, so a value that was stored meanwhile
// survives unless it was changed here. With stored {a=9, b=2}, before {a=1, b=2} and after {a=1,
// c=4}, a stays 9, b is erased and c is added, which gives {a=9, c=4}. An empty `before` lays all
// of `after` over the stored values.
ItemValues applyChanges(ItemValues stored, const ItemValues& before, const ItemValues& after) {
    for (const auto& [item, value] : before) {
        if (!after.contains(item))
            stored.erase(item);
    }
    for (const auto& value : after) {
        if (!holdsValue(before, value))
            stored[value.first] = value.second;
    }
    return stored;
}

bool Deserialize::applyStream(const Bytes& stream) {
    Bytes text;
    if (!uncompressBuffer(stream, text))
        return false;
    // An empty text can be read but names nothing, so it counts as success and the capabilities
    // aren't touched.
    if (!text.empty()) {
        const std::string_view utf8(reinterpret_cast<const char*>(text.data()), text.size());
        capsDB_->SetMultiItemCurrentValue(utf8ToWide(utf8).c_str());
    }
    return true;
}

std::unique_ptr<Serialize> Serialize::create(const PrinterEnvironment& environment,
                                             CapsDBIF* capsDB) {
    if (!environment.printer || !capsDB)
        return nullptr;
    std::unique_ptr<Serialize> writer(new Serialize(capsDB));
    return writer->loadFilter(environment) ? std::move(writer) : nullptr;
}

// Prefers the printer's cache file, which is checked against the time of the driver archive. A
// cache without entries counts as none, and the package's own list is read instead.
bool Serialize::loadFilter(const PrinterEnvironment& environment) {
    const auto storage = openDriverStorage(environment);
    const DateTime archiveTime = getArchiveTime(*storage);
    const StringHashCacheFile cache(u"stream_filter.dat", environment.printer);
    if (cache.load(filter_, archiveTime) && filter_.count() != 0)
        return true;

    // Each member of the document is a category with an array of item names.
    // {"devmode":["A","B"],"jobcode":["B"]} puts A into devmode and B into jobcode.
    const Json::Value* const document =
        storage->getReadOnly()->getDocument(u"metadata/config/", u"stream_filter.json");
    if (!document)
        return false;
    // An item of several categories belongs to the last one.
    for (const std::u16string& category : getJsonMemberNames(*document, u"."))
        for (const std::u16string& item : getJsonStringArray(*document, u".%", {category}))
            if (!category.empty() && !item.empty())
                filter_.set(item, category);
    // Checked before saving, so that an empty filter never gets into the cache.
    if (filter_.count() == 0)
        return false;
    cache.save(filter_, 8192, archiveTime);
    return true;
}

// Keeps the order of the list. A null list adds nothing, and items that the filter doesn't know
// are passed over.
void Serialize::appendNamesOf(std::u16string_view category, const CDB_Name_S* list,
                              WideStrings& names) {
    for (; list; list = list->next) {
        const std::u16string* const itemCategory = list->name ? filter_.get(list->name) : nullptr;
        if (itemCategory && *itemCategory == category)
            names.push_back(list->name);
    }
}

bool Serialize::isDeviceSetting(const std::u16string& item) const {
    const std::u16string* const category = filter_.get(item);
    return category && *category == u"registory";
}

// An item without any category answers false here: being unassigned is not being elsewhere.
bool Serialize::isElsewhere(const std::u16string& item, std::u16string_view category) const {
    const std::u16string* const own = filter_.get(item);
    return own && *own != category;
}

bool Serialize::isDocumentSetting(const std::u16string& item) const {
    return filter_.get(item) && !isDeviceSetting(item);
}

// Either of two signs is enough. For an item X, popup_X_display has the value loginname, whatever
// X itself holds now; or X is a text equal to the effective user's name.
bool Serialize::isLoginName(const std::u16string& name) {
    const std::u16string popup = u"popup_" + name + u"_display";
    if (getItemCurrentValueString(capsDB_, popup.c_str()) == u"loginname")
        return true;
    const CapsItem item = getCapsItem(capsDB_, name.c_str());
    return item && isItemKind(item->kind, u"string") &&
           getItemCurrentValueString(capsDB_, name.c_str()) == getEffectiveUserName();
}

Bytes Serialize::buildDevmodeStream(bool isForEverybody, const ItemValues& open) {
    const CDB_Name_S* const features = capsDB_->GetFeatureNameList();
    const CDB_Name_S* const attributes = capsDB_->GetAttributeNameList();
    WideStrings names;
    // Both lists have to be there. If one is missing, no name is gathered and the stream comes out
    // empty.
    if (features && attributes) {
        appendNamesOf(u"devmode", features, names);
        appendNamesOf(u"devmode", attributes, names);
    }
    if (isForEverybody)
        std::erase_if(names, [&](const std::u16string& name) { return isLoginName(name); });
    // An open item is left out only while it keeps the value given here. With X=Lab in `open`, X
    // is dropped while it is Lab and written once it is Ann.
    for (const auto& [item, value] : open) {
        if (getItemCurrentValueString(capsDB_, item.c_str()) == value)
            std::erase(names, item);
    }
    return buildStream(names, devmode_, {decidedKey, u"1"});
}

Bytes Serialize::buildRegistoryStream() {
    WideStrings names;
    appendNamesOf(u"registory", capsDB_->GetFeatureNameList(), names);
    appendNamesOf(u"registory", capsDB_->GetAttributeNameList(), names);
    // What is installed in the device always belongs to its settings.
    appendNameList(capsDB_->GetOptionNameList(), names);
    const WCHAR* const model = capsDB_->GetModelName();
    return buildStream(names, registory_, {settingsModelKey, textOrEmpty(model)});
}

Bytes Serialize::buildJobcodeStream() {
    WideStrings names;
    appendNamesOf(u"jobcode", capsDB_->GetFeatureNameList(), names);
    // jobcode_ doesn't count as lying in documents, so valueFor passes passwords on unaltered, in
    // use or not.
    return buildStream(names, jobcode_);
}

Bytes Serialize::buildPluginStream() {
    WideStrings names;
    appendNamesOf(u"plugin", capsDB_->GetFeatureNameList(), names);
    return buildStream(names, plugin_);
}

std::optional<std::u16string> Serialize::valueFor(const BuiltStream& stream,
                                                  const std::u16string& name) {
    auto value = findItemCurrentValue(capsDB_, name.c_str());
    if (!stream.isInDocuments || !value || value->empty() || secrecyOf(name) < Secrecy::Code)
        return value;
    // Programs save their DEVMODE with documents. A password that isn't in use stays out of them.
    const CapsItem item = getCapsItem(capsDB_, name.c_str());
    // The empty text keeps the item in the stream, so that reading it clears the value. Null would
    // drop the name, and a reader would keep what it had before.
    return item && item->constrained ? u"" : value;
}

// Writes the mark first, then the names in their order: the mark OnlyDecided=1 and an item X=Ann
// give {"OnlyDecided":"1","X":"Ann"}. Items without a value are skipped, those with an empty one
// are written. Without names there is no stream, even if there is a mark.
Bytes Serialize::buildStream(const WideStrings& names, BuiltStream& last,
                             const ItemValues::value_type& mark) {
    if (names.empty())
        return {};
    std::string text = "{";
    const auto append = [&](const std::u16string& name, const std::u16string& value) {
        const std::string escaped = wideToUtf8(escapeJsonText(value));
        // A value that is no valid text would spoil the whole stream.
        if (escaped.empty() != value.empty())
            return;
        // A size of 1 means that only the opening brace is there. Testing the text rather than
        // counting names keeps the commas right when the mark or an item was left out.
        text += text.size() > 1 ? ",\"" : "\"";
        text.append(wideToUtf8(name)).append("\":\"").append(escaped) += '"';
    };
    if (!mark.second.empty())
        append(mark.first, mark.second);
    for (const std::u16string& name : names) {
        if (const auto value = valueFor(last, name))
            append(name, *value);
    }
    text += '}';
    // A finished text has at least its two braces, so it differs from the initial empty one and
    // the first call compresses. `last` has to be the record of this very stream, or the
    // comparison would be with another one's text.
    if (text != last.text) {
        Bytes stream;
        compressBuffer(Bytes(text.begin(), text.end()), stream);
        last.text = std::move(text);
        last.stream = std::move(stream);
    }
    return last.stream;
}
