/*
 * Turns capability items into lines of the system's option tree and carries the user's choices
 * back to the capabilities database. The factory reads an item, picks a class by its kind, fills
 * the line and leaves the object's address in the line's UserData. When a line changes, that
 * address tells its owner to write the value, while another item reads its own state again and
 * marks its line if it looks different. Lines and objects point at each other, so neither may move
 * or go while the sheet is open.
 */
#include "entry/option_tree/option_item.h"

#include <algorithm>
#include <vector>

#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/secret_features.h"
#include "foundation/text/strings.h"

namespace {

// A null wording and an empty one both count as missing, so a line or option shows its internal
// name instead of a blank.
std::u16string wordingOr(const WCHAR* wording, const std::u16string& otherwise) {
    return wording && *wording ? wording : otherwise;
}

// The tree puts a colon of its own between a name and its value.
std::u16string lineName(const WCHAR* wording, const std::u16string& otherwise) {
    return truncateAtAnyOf(wordingOr(wording, otherwise), u":\uFF1A");
}

// An item can be constrained and fixed by customisation at once; it then carries both overlay
// icons. OPTIF_CALLBACK is set in each case, as without it the system doesn't report changes of
// the line.
DWORD flagsOf(const CDB_Item_S& item) {
    DWORD flags = OPTIF_CALLBACK;
    if (item.constrained)
        flags |= OPTIF_DISABLED | OPTIF_OVERLAY_WARNING_ICON;
    if (item.customizationFixed)
        flags |= OPTIF_DISABLED | OPTIF_OVERLAY_STOP_ICON;
    if (item.hidden)
        flags |= OPTIF_HIDE;
    return flags;
}

BYTE flagsOf(const CDB_PickOneElement_S& option) {
    BYTE flags = 0;
    if (option.constrained)
        flags |= OPTPF_DISABLED | OPTPF_OVERLAY_WARNING_ICON;
    if (option.locked)
        flags |= OPTPF_DISABLED;
    return flags;
}

// What a line's control needs to know.
struct Control {
    OPTTYPE type{};
    std::vector<OPTPARAM> parameters;

    // The line keeps pointers to this object's type and parameters. So the parameters must not be
    // resized afterwards, and the Control must live as long as the line. Values set in the
    // parameters come after this call, which creates them.
    void attach(OPTITEM& line, BYTE kind, std::size_t count) {
        parameters.resize(count);
        for (OPTPARAM& parameter : parameters)
            parameter.cbSize = sizeof parameter;
        type.cbSize = sizeof type;
        type.Type = kind;
        type.Count = static_cast<WORD>(count);
        type.pOptParam = parameters.data();
        line.pOptType = &type;
    }
};

// The line's selection is an index into options_, which has the order of the item's element list.
// Flags are later matched to options by position alone, so both must keep that order.
class PickOneOptionItem : public OptionItem {
public:
    using OptionItem::OptionItem;

private:
    struct Option {
        std::u16string name;
        std::u16string displayText;
    };

    void setupOptType(const CDB_Item_S& item, OPTITEM& line) override {
        const auto* const first = static_cast<const CDB_PickOneElement_S*>(item.kindData);
        for (const auto* element = first; element; element = element->next) {
            const std::u16string name = element->name ? element->name : u"";
            // Without a match the selection stays as the line came in, which is 0, the first
            // option, for a zeroed line.
            if (item.currentValue && name == item.currentValue)
                line.Sel = static_cast<LONG>(options_.size());
            options_.push_back(
                {name,
                 wordingOr(langDB_->getElementWording(name_.c_str(), name.c_str(), 0), name)});
        }
        // Without options no control is attached, and the line stays a plain heading.
        if (options_.empty())
            return;
        control_.attach(line, TVOT_LISTBOX, options_.size());
        // The text pointers are taken only now that options_ is full: growing the vector moves its
        // strings and would leave earlier pointers dangling.
        for (std::size_t i = 0; i < options_.size(); ++i)
            control_.parameters[i].pData = options_[i].displayText.data();
        refreshOptions(item);
    }

    std::optional<std::u16string> chosenValue(const OPTITEM& line) override {
        // A negative selection becomes a huge index in the cast, so the one bounds check covers it
        // too and nothing is written.
        const auto index = static_cast<std::size_t>(line.Sel);
        return index < options_.size() ? std::optional(options_[index].name) : std::nullopt;
    }

    bool refreshOptions(const CDB_Item_S& item) override {
        bool changed = false;
        const auto* element = static_cast<const CDB_PickOneElement_S*>(item.kindData);
        // Walks parameters and elements side by side and stops at the shorter one, so a list that
        // has shrunk leaves the remaining flags as they were.
        for (OPTPARAM& parameter : control_.parameters) {
            if (!element)
                break;
            changed = changed || parameter.Flags != flagsOf(*element);
            parameter.Flags = flagsOf(*element);
            element = element->next;
        }
        return changed;
    }

    std::vector<Option> options_;
    Control control_;
};

class RangeOptionItem : public OptionItem {
public:
    using OptionItem::OptionItem;

private:
    void setupOptType(const CDB_Item_S& item, OPTITEM& line) override {
        const auto* const range = static_cast<const CDB_RangeInfo_S*>(item.kindData);
        const auto value = parseWholeNumber<LONG>(item.currentValue ? item.currentValue : u"");
        control_.attach(line, TVOT_UDARROW, 2);
        // For an up-down control the system takes the lowest value from the second parameter's
        // IconID and the highest from its lParam.
        control_.parameters[1].IconID = static_cast<ULONG_PTR>(range->minimum);
        control_.parameters[1].lParam = range->maximum;
        // A missing value, or one that isn't a whole number, is shown as the minimum.
        line.Sel = value.value_or(range->minimum);
    }

    std::optional<std::u16string> chosenValue(const OPTITEM& line) override {
        return toWideNumber(line.Sel);
    }

    Control control_;
};

class StringOptionItem : public OptionItem {
public:
    using OptionItem::OptionItem;

private:
    void setupOptType(const CDB_Item_S& item, OPTITEM& line) override {
        const auto* const info = static_cast<const CDB_StringInfo_S*>(item.kindData);
        // One more than the limit, for the terminating null: a limit of 8 gives 9, and a negative
        // limit counts as 0 and gives 1.
        const std::size_t size =
            static_cast<std::size_t>(std::max<LONG>(info->maximumLength, 0)) + 1;
        // The control writes up to the limit; a longer value keeps its room.
        text_ = item.currentValue ? item.currentValue : u"";
        // A stored password never gets into the control's buffer; the mask goes there instead. An
        // empty password is shown as empty, so that the user can see that none is set.
        if (!text_.empty() && secrecyOf(name_) == Secrecy::Password) {
            secret_ = std::move(text_);
            text_ = mask;
        }
        // With a limit of 8, a value of 3 characters gets room for 9, and one of 12 gets 13. The
        // buffer must not be resized after pSel is taken.
        text_.resize(std::max(size, text_.size() + 1));
        control_.attach(line, TVOT_EDITBOX, 2);
        control_.parameters[1].IconID = size;
        line.pSel = text_.data();
    }

    // As long as the mask is there, it stands for the secret.
    std::optional<std::u16string> chosenValue(const OPTITEM& line) override {
        std::u16string text = line.pSel ? line.pSel : u"";
        // With the secret "abcd", the text "***" gives "abcd" and "***1" gives "abcd1". Once the
        // mask is broken, as in "**", the secret is forgotten, and a later "***" is taken
        // literally.
        const std::size_t start = secret_.empty() ? text.npos : text.find(mask);
        if (start == text.npos)
            secret_.clear();
        else
            text.replace(start, mask.size(), secret_);
        return text;
    }

    static constexpr std::u16string_view mask = u"***";
    std::u16string text_;
    std::u16string secret_;
    Control control_;
};

}  // namespace

std::unique_ptr<OptionItem> OptionItem::create(CapsDBIF* capsDB, LangDBIF* langDB,
                                               const std::u16string& name, OPTITEM& line) {
    const CapsItem item = getCapsItem(capsDB, name.c_str());
    if (!item)
        return nullptr;
    std::unique_ptr<OptionItem> option;
    // An item that its rules leave no valid value has no kind data.
    if (item->kindData && isItemKind(item->kind, u"pickone"))
        option = std::make_unique<PickOneOptionItem>(capsDB, langDB, name);
    else if (item->kindData && isItemKind(item->kind, u"range"))
        option = std::make_unique<RangeOptionItem>(capsDB, langDB, name);
    else if (item->kindData && isItemKind(item->kind, u"string"))
        option = std::make_unique<StringOptionItem>(capsDB, langDB, name);
    else
        option = std::make_unique<OptionItem>(capsDB, langDB, name);

    option->displayText_ = lineName(langDB->getWording(name.c_str(), 0), name);
    line.cbSize = sizeof line;
    line.Level = 1;
    line.Flags = flagsOf(*item);
    // The address marks the line as this object's; onSelectionChanged compares it to find the
    // owner of a changed line.
    line.UserData = reinterpret_cast<ULONG_PTR>(option.get());
    line.pName = option->displayText_.data();
    option->line_ = &line;
    option->setupOptType(*item, line);
    return option;
}

void OptionItem::onSelectionChanged(OPTITEM& changed) {
    if (changed.UserData == reinterpret_cast<ULONG_PTR>(this)) {
        const std::optional<std::u16string> value = chosenValue(changed);
        // The line is marked as changed only when the database has accepted the value.
        if (value && capsDB_->SetItemCurrentValue(name_.c_str(), value->c_str(), 0))
            changed.Flags |= OPTIF_CHANGED;
        return;
    }
    const CapsItem item = getCapsItem(capsDB_, name_.c_str());
    if (!item)
        return;
    // The flags that follow the item's state. They are cleared before being set anew, so that a
    // constraint that has gone doesn't leave its icon behind; other flags of the line stay.
    constexpr DWORD ownFlags = OPTIF_HIDE | OPTIF_DISABLED | OPTIF_OVERLAY_WARNING_ICON |
                               OPTIF_OVERLAY_STOP_ICON | OPTIF_CHANGED;
    const DWORD before = line_->Flags & ~DWORD(OPTIF_CHANGED);
    line_->Flags = (before & ~ownFlags) | flagsOf(*item);
    // refreshOptions has to come first: behind a true flag comparison it would be skipped, and the
    // options would keep outdated flags.
    if (refreshOptions(*item) || line_->Flags != before)
        line_->Flags |= OPTIF_CHANGED;
}
