#include <iostream>

#include "capabilities.h"
#include "commands.h"
#include "errors.h"
#include "files.h"
#include "foundation/files/locked_files.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/text/text_conversion.h"
#include "input/data_access.h"
#include "language.h"
#include "policies.h"

namespace {

template <class Node, class Visit>
void forEachNode(const void* list, Visit visit) {
    for (auto* node = static_cast<const Node*>(list); node; node = node->next)
        visit(*node);
}

void printOptions(const CDB_Item_S& item) {
    std::string possible;
    std::string ruledOut;
    forEachNode<CDB_PickOneElement_S>(item.kindData, [&](const CDB_PickOneElement_S& option) {
        std::string& list = option.constrained || option.locked ? ruledOut : possible;
        list += " " + wideToUtf8(option.name);
        if (*option.displayText)
            list += " [" + wideToUtf8(option.displayText) + "]";
    });
    std::cout << "    options:" << possible << "\n";
    if (!ruledOut.empty())
        std::cout << "    not now:" << ruledOut << "\n";
}

// What the item may hold.
void printLimits(const CDB_Item_S& item) {
    const std::u16string_view kind = item.kind;
    if (kind == u"pickone") {
        printOptions(item);
    } else if (!item.kindData) {
        return;
    } else if (kind == u"range") {
        const auto& range = *static_cast<const CDB_RangeInfo_S*>(item.kindData);
        std::cout << "    from " << range.minimum << " to " << range.maximum << "\n";
    } else if (kind == u"string") {
        const auto& text = *static_cast<const CDB_StringInfo_S*>(item.kindData);
        std::cout << "    " << text.minimumLength << " to " << text.maximumLength << " characters, "
                  << wideToUtf8(text.characterType) << "\n";
    } else if (kind == u"table") {
        const auto& table = *static_cast<const CDB_TableInfo_S*>(item.kindData);
        std::cout << "    up to " << table.maximumRows << " rows of " << wideToUtf8(table.columns)
                  << "\n";
    }
}

// On one line, whatever it holds.
std::string shown(std::u16string_view value) {
    std::string text;
    for (const char c : wideToUtf8(value))
        text += c == '\n' ? std::string("\\n") : std::string(1, c);
    return text.empty() ? "(empty)" : text;
}

void printItem(const CDB_Item_S& item) {
    std::string notes;
    const auto note = [&notes](bool holds, const std::string& text) {
        if (holds)
            notes += (notes.empty() ? "" : ", ") + text;
    };
    note(*item.kind, wideToUtf8(item.kind));
    note(item.hidden, "hidden");
    note(item.constrained, "under a rule");
    note(item.customizationFixed, "locked");
    std::cout << wideToUtf8(item.name) << " = " << shown(item.currentValue);
    if (!notes.empty())
        std::cout << "  (" << notes << ")";
    std::cout << "\n";
    printLimits(item);
}

void printItems(const Capabilities& model, const char* title,
                const std::vector<std::u16string>& names) {
    std::cout << "== " << names.size() << " " << title << "\n";
    for (const std::u16string& name : names)
        if (const auto item = model.item(name))
            printItem(*item);
}

// Why the item refuses the value; null when it could never be.
const char* refusal(const CDB_Item_S& item, const std::u16string& value) {
    const char* const lock = "refused by a lock";
    const char* const rule = "refused by a rule";
    if (item.customizationFixed)
        return lock;
    if (std::u16string_view(item.kind) != u"pickone")
        return item.constrained ? rule : nullptr;
    const char* reason = nullptr;
    forEachNode<CDB_PickOneElement_S>(item.kindData, [&](const CDB_PickOneElement_S& option) {
        if (option.name == value)
            reason = option.locked ? lock : rule;
    });
    return reason;
}

// What the item made of the value, and how it is shown to the user.
void printOutcome(const CDB_Item_S& item, const std::u16string& value) {
    if (item.currentValue != value)
        std::cout << "    it became " << shown(item.currentValue) << "\n";
    if (std::u16string_view(item.kind) != u"pickone")
        return;
    forEachNode<CDB_PickOneElement_S>(item.kindData, [&](const CDB_PickOneElement_S& option) {
        if (std::u16string_view(option.name) == item.currentValue && *option.displayText)
            std::cout << "    shown as " << wideToUtf8(option.displayText) << "\n";
    });
}

void setValue(Capabilities& model, const std::u16string& setting) {
    const std::size_t sign = setting.find(u'=');
    if (sign == setting.npos)
        throw UsageError(wideToUtf8(setting) + " is no setting: name=value is needed");
    const std::u16string name = setting.substr(0, sign);
    const std::u16string value = setting.substr(sign + 1);
    const auto item = model.item(name);
    if (!item)
        throw std::runtime_error("there is no item " + wideToUtf8(name));

    const auto before = model.currentValues();
    const bool accepted = model.setCurrentValue(name, value);
    const char* const reason = accepted ? "accepted" : refusal(*item, value);
    if (!reason) {
        printItem(*item);
        throw std::runtime_error(wideToUtf8(name) + " can't be " + shown(value));
    }

    std::cout << wideToUtf8(setting) << ": " << reason << "\n";
    if (accepted)
        printOutcome(*model.item(name), value);
    for (const auto& [changedName, newValue] : model.currentValues()) {
        const auto old = before.find(changedName);
        if (changedName != name && old != before.end() && old->second != newValue)
            std::cout << "    " << wideToUtf8(changedName) << ": " << shown(old->second) << " -> "
                      << shown(newValue) << "\n";
    }
}

// The names that the operator of the sample printer gave to its media types.
void rememberMediaTypes(StoredValues& storedValues) {
    Bytes bytes;
    readFileLocked(getModuleFolder(nullptr) + u"custom_media_types.txt", bytes);
    const std::u16string lines = utf8ToWide(std::string(bytes.begin(), bytes.end()));
    const auto* begin = reinterpret_cast<const BYTE*>(lines.data());
    storedValues[customMediaTypesValue].assign(begin, begin + lines.size() * sizeof(WCHAR));
}

}  // namespace

void items(Arguments& arguments) {
    if (const auto language = arguments.takeOption("language"))
        setLanguage(*language);
    StoredValues storedValues;
    rememberMediaTypes(storedValues);
    if (arguments.takeFlag("policy"))
        followPolicies(storedValues);
    if (const auto file = arguments.takeOption("customisation"))
        storedValues[u"UI_Customize"] = readFile(*file);
    const std::u16string modelName = arguments.take("MODEL");
    const std::vector<std::u16string> settings = arguments.takeRest();

    Capabilities model(getModuleFolder(nullptr) + u"lumbexcd.dll", modelName, storedValues);
    if (settings.empty()) {
        printItems(model, "features", model.featureNames());
        printItems(model, "installable options", model.optionNames());
        printItems(model, "facts of the model", model.attributeNames());
    }
    for (const std::u16string& setting : settings)
        setValue(model, setting);
}
