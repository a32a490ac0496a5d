#pragma once

#include <memory>
#include <vector>

#include "model/item_detail.h"

class CapsDatabase;
class CapsExtensionHost;
class PrinterInfoAccessor;

// An item that an extension module declares.
struct ExtensionItemDefinition {
    std::u16string name;
    std::u16string category = u"feature";
    std::u16string defaultValue;
    bool hidden = false;
    LONG order = 800;
    std::u16string kind;
    bool resettable = false;
};

// A module that adds items of its own to the database and keeps their values. Until it is opened,
// and when it is closed again, it has no items and refuses everything.
class CapsExtension {
public:
    CapsExtension(std::u16string name, CapsExtensionHost& host)
        : name_(std::move(name)), host_(host) {}

    // Once. The host's databases for `modelName` also learn how to ask for item values.
    void open(CapsDatabase& database, const std::u16string& modelName,
              const PrinterInfoAccessor& printer);
    void close();
    bool notify(DWORD argument);

    std::vector<ExtensionItemDefinition> itemDefinitions() const;
    // Without a name while the module isn't open.
    ItemDetail itemDetail(const std::u16string& itemName) const;
    std::u16string currentValue(const std::u16string& itemName) const;
    bool setItemValue(const std::u16string& itemName, std::u16string_view value);
    // True when the value changed.
    bool evaluateItem(const std::u16string& itemName);

private:
    std::u16string name_;
    CapsExtensionHost& host_;
    bool opened_ = false;
};

using CapsExtensions = std::vector<std::unique_ptr<CapsExtension>>;

// One for each module that the host names; none without a host.
CapsExtensions createCapsExtensions(CapsExtensionHost* host);
