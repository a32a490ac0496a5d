#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "database/interface/cdb.h"
#include "module.h"

// What the database has its host keep for a printer, by name.
using StoredValues = std::map<std::u16string, std::vector<BYTE>>;

// The model of the sample package that a printer is when nothing else is said.
extern const std::u16string usualModel;

// The capabilities of one printer model, asked from the driver's database as the printer interface
// does. The stored values must outlive it.
class Capabilities {
public:
    struct ListRelease {
        decltype(&CDB_ReleaseList) release;
        void operator()(void* list) const { release(list); }
    };
    using Item = std::unique_ptr<CDB_Item_S, ListRelease>;

    // Throws when the database doesn't know the model. Without a printer there is no device to ask.
    Capabilities(const std::u16string& modulePath, const std::u16string& modelName,
                 StoredValues& storedValues, std::u16string printerName = {});
    ~Capabilities();
    Capabilities(const Capabilities&) = delete;
    Capabilities& operator=(const Capabilities&) = delete;

    std::u16string modelName() const;
    std::vector<std::u16string> featureNames() const;
    std::vector<std::u16string> optionNames() const;
    std::vector<std::u16string> attributeNames() const;

    // Null for an unknown item.
    Item item(const std::u16string& name) const;
    // Of every item, by its name.
    std::map<std::u16string, std::u16string> currentValues() const;
    bool setCurrentValue(const std::u16string& name, const std::u16string& value);
    // Asks the device. False when it didn't answer; nothing changed then.
    bool updateFromDevice();

private:
    using Names = CDB_Name_S*(CapsDatabase*);
    std::vector<std::u16string> names(const char* function) const;

    std::u16string takeText(WCHAR* text) const;

    Module module_;
    const std::u16string printerName_;
    CapsDatabase* database_;
};
