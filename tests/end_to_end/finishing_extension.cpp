/*
 * Plays an extension host from static tables, so that a test can follow what the database borrows,
 * stores and reports. Names, definitions and details go out through lend, which counts them in
 * nodesInUse, and the release methods count them down again. setItemValue writes to values, from
 * which itemDetail builds its answer. evaluateItem asks the database for duplex through the
 * callbacks that open stored, so open has to come first. The tables are shared by every instance,
 * and so is the mark that evaluateItem sets on comb.
 */
#include "finishing_extension.h"

#include <iterator>

namespace {

constexpr std::u16string_view moduleName = u"finishing";

ExtensionName_S idleName{u"idle", nullptr};
ExtensionName_S names{moduleName.data(), &idleName};

// Each entry points to the next in the array, so a new one needs its link set as well. The null in
// the last entry ends the list.
ExtensionItemDefinition_S definitions[] = {
    {0, &definitions[1], u"binding", nullptr, u"none", 0, 900, u"pickone", 1},
    {0, &definitions[2], u"bindingmargin", nullptr, u"5", 0, 901, u"range", 0},
    {0, &definitions[3], u"spinetext", nullptr, u"", 0, 902, u"string", 1},
    {0, &definitions[4], u"inserts", nullptr, u"", 0, 903, u"table", 1},
    {0, nullptr, u"unknown", nullptr, u"", 0, 904, u"storage", 1},
};

ExtensionCondition_S withoutDuplex{0, nullptr, u"duplex", u"off", u"==", 0};
ExtensionRule_S needsDuplex{0, nullptr, 1, &withoutDuplex};
WCHAR combCode[] = u"7";
CDB_DataValue_S combValue{0, nullptr, combCode};
ExtensionOption_S options[] = {
    {0, &options[1], u"none", u"No binding", 0, nullptr, nullptr},
    {0, nullptr, u"comb", u"Comb", 0, &combValue, &needsDuplex},
};
CDB_RangeInfo_S margin{0, 0, 20, 1, 0};
WCHAR ascii[] = u"printableascii";
CDB_StringInfo_S spine{0, 0, 8, ascii, 0, 0, 0};
WCHAR columns[] = u"page:tray";
CDB_TableInfo_S inserts{0, columns, 0, 2, 0};

}  // namespace

// Every node that the database asks for is to come back.
template <class Node>
Node* FinishingExtension::lend(Node& node) {
    ++nodesInUse;
    return &node;
}

ExtensionName_S* FinishingExtension::extensionNames() {
    return lend(names);
}

void FinishingExtension::releaseNames(ExtensionName_S*) {
    --nodesInUse;
}

void FinishingExtension::open(const WCHAR* module, const CapsExtensionCallbacks_S* callbacks) {
    calls.push_back(std::u16string(u"open ") + module);
    callbacks_ = *callbacks;
}

void FinishingExtension::close(const WCHAR* module) {
    calls.push_back(std::u16string(u"close ") + module);
}

void FinishingExtension::notify(const WCHAR* module, DWORD) {
    calls.push_back(std::u16string(u"notify ") + module);
}

ExtensionItemDefinition_S* FinishingExtension::itemDefinitions(const WCHAR* module) {
    // The string_view makes this a comparison of text, not of addresses. Any other module, such as
    // idle, gets null, which is not counted as lent.
    return module == moduleName ? lend(definitions[0]) : nullptr;
}

DWORD FinishingExtension::setItemValue(const WCHAR*, const WCHAR* itemName, const WCHAR* value) {
    values[itemName] = value;
    return 1;
}

ExtensionItem_S* FinishingExtension::itemDetail(const WCHAR*, const WCHAR* itemName) {
    const std::u16string_view name = itemName;
    // One object serves all calls: the next call overwrites what an earlier one returned. Its
    // value points into the map's own string.
    static ExtensionItem_S item;
    item = {0, nullptr, values[itemName].c_str(), 0, 0, nullptr, nullptr, 0, nullptr};
    if (name == u"binding") {
        item.kind = u"pickone";
        item.kindData = options;
        item.optionCount = std::size(options);
    } else if (name == u"bindingmargin") {
        item.kind = u"range";
        item.kindData = &margin;
        item.constrained = values[u"binding"] == u"none";
    } else if (name == u"spinetext") {
        item.kind = u"string";
        item.kindData = &spine;
    } else {
        item.kind = u"table";
        item.kindData = &inserts;
    }
    return lend(item);
}

void FinishingExtension::evaluateItem(const WCHAR*, const WCHAR* itemName, DWORD* changed) {
    if (std::u16string_view(itemName) != u"binding")
        return;
    // Both queries must be possible while the database evaluates its rules.
    WCHAR* duplex = callbacks_.values.query(callbacks_.values.handle, u"duplex");
    CDB_Item_S* item = callbacks_.getItem(callbacks_.values.handle, u"duplex");
    const bool isOff = duplex && item && std::u16string_view(duplex) == u"off" &&
                       std::u16string_view(item->currentValue) == u"off";
    callbacks_.values.release(duplex);
    callbacks_.releaseList(item);
    // Set on each evaluation, so comb becomes free again once duplex is on.
    options[1].constrained = isOff;
    // With duplex off, comb turns into none and is reported as changed. A second evaluation finds
    // none and reports nothing.
    if (isOff && values[u"binding"] != u"none") {
        values[u"binding"] = u"none";
        *changed = 1;
    }
}

void FinishingExtension::releaseNode(const WCHAR*, void* node) {
    // Null was never lent, so it must not lower the count.
    if (node)
        --nodesInUse;
}
