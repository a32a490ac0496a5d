// Settings streams: the current values of capability items as compressed JSON objects.
#pragma once

#include <map>
#include <memory>
#include <optional>

#include "devmode/databases/string_hash.h"
#include "foundation/capabilities/caps_db_if.h"
#include "foundation/system/basic_types.h"

using ItemValues = std::map<std::u16string, std::u16string>;
// A stream of values that come from elsewhere than a device's capabilities; empty without any.
Bytes makeStream(const ItemValues& values);
// Empty for a stream that can't be read.
ItemValues readStream(const Bytes& stream);
// Names the model in a stream of device settings. Streams of former releases lack it.
extern const std::u16string settingsModelKey;
// Stands in job codes and in the settings of DEVMODEs whose values somebody decided: what is open
// follows what is installed for everybody. Streams of former releases, which lack it, hold
// installed values and those of the model, too.
extern const std::u16string decidedKey;
// Whether the item has that very value among them.
bool holdsValue(const ItemValues& values, const ItemValues::value_type& value);
// The stored values with what changed from the one state to the other.
ItemValues applyChanges(ItemValues stored, const ItemValues& before, const ItemValues& after);

// Sets the items that streams name; what a stream doesn't name stays.
class Deserialize {
public:
    explicit Deserialize(CapsDBIF* capsDB) : capsDB_(capsDB) {}

    // False, with nothing changed, for a stream that can't be read.
    bool applyStream(const Bytes& stream);

private:
    CapsDBIF* capsDB_;
};

// Collects the items' values, each in the stream to which the driver package assigns it.
class Serialize {
public:
    // Null without capabilities and when the package assigns no item to any stream.
    static std::unique_ptr<Serialize> create(const PrinterEnvironment& environment,
                                             CapsDBIF* capsDB);

    // Whether the item belongs to the device, whoever prints what on it.
    bool isDeviceSetting(const std::u16string& item) const;
    // Whether the package assigns it to another stream than to that of the category.
    bool isElsewhere(const std::u16string& item, std::u16string_view category) const;
    // Whether it is stored for a document or its user.
    bool isDocumentSetting(const std::u16string& item) const;

    // Each answers an empty stream when there is no item for it.
    // For everybody, texts that are the present user's login name are left out: each user's own
    // takes their place where an administrator fills them with it.
    // Items that still have their value in `open` are left out, too.
    Bytes buildDevmodeStream(bool isForEverybody = false, const ItemValues& open = {});
    Bytes buildRegistoryStream();
    Bytes buildJobcodeStream();
    Bytes buildPluginStream();

private:
    // Applications ask for the same settings again and again, and compressing them takes longer
    // than collecting them.
    struct BuiltStream {
        bool isInDocuments = false;
        std::string text = {};
        Bytes stream = {};
    };

    explicit Serialize(CapsDBIF* capsDB) : capsDB_(capsDB) {}

    bool loadFilter(const PrinterEnvironment& environment);
    bool isLoginName(const std::u16string& name);
    void appendNamesOf(std::u16string_view category, const CDB_Name_S* list, WideStrings& names);
    // The mark, a key and its value, is left out when the value is empty.
    Bytes buildStream(const WideStrings& names, BuiltStream& last,
                      const ItemValues::value_type& mark = {});
    // Null for an item without a value.
    std::optional<std::u16string> valueFor(const BuiltStream& stream, const std::u16string& name);

    CapsDBIF* capsDB_;
    StringHash filter_;  // categories by item names
    BuiltStream devmode_{.isInDocuments = true};
    BuiltStream registory_;
    BuiltStream jobcode_;
    BuiltStream plugin_{.isInDocuments = true};
};
