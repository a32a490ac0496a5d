#pragma once

#include <algorithm>
#include <random>

#include "devmode/capabilities/item_values.h"
#include "foundation/text/strings.h"
#include "support/opened_settings.h"

// Makes choices that a person could make.
class RandomUser {
public:
    explicit RandomUser(unsigned seed) : random_(seed) {}

    // Changes some of the items, each to a value that the device allows at that moment.
    void changeSome(OpenedSettings& settings, WideStrings items) {
        std::ranges::shuffle(items, random_);
        items.resize(pick(items.size()) + 1);
        for (const std::u16string& name : items) {
            const CapsItem item = getCapsItem(settings.getCapsDB(), name.c_str());
            const std::u16string value = item && item->kindData ? valueFor(*item) : u"";
            if (!value.empty())
                settings.set(name.c_str(), value);
        }
    }

    std::size_t pick(std::size_t count) { return random_() % count; }

private:
    std::u16string valueFor(const CDB_Item_S& item) {
        if (isItemKind(item.kind, u"pickone")) {
            const WideStrings options = getPickOneElementNames(&item, true);
            return options.empty() ? u"" : options[pick(options.size())];
        }
        if (isItemKind(item.kind, u"range")) {
            const auto& range = *static_cast<const CDB_RangeInfo_S*>(item.kindData);
            return toWideNumber(range.minimum + pick(range.maximum - range.minimum + 1));
        }
        if (!isItemKind(item.kind, u"string"))
            return {};
        const auto& limits = *static_cast<const CDB_StringInfo_S*>(item.kindData);
        // Refused where the item wants other characters.
        const std::u16string_view alphabet = alphabets[pick(std::size(alphabets))];
        std::u16string text(std::min<std::size_t>(pick(limits.maximumLength + 1), 40), u' ');
        for (WCHAR& character : text)
            character = alphabet[pick(alphabet.size())];
        return text;
    }

    static constexpr std::u16string_view alphabets[] = {u"0123456789", u"abcXYZ789",
                                                        u"aZ \"\\/{}:;,\n\t\u00e4\u65e5"};
    std::mt19937 random_;
};
