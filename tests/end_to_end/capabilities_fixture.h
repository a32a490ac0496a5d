/*
 * Loads the capabilities module for a test, keeps one database open in it and turns its raw
 * answers into values that can be compared. SetUp loads the module and opens the sample model;
 * TearDown releases the database before the module goes. The helpers copy what they need out of a
 * block and then give it back to the module. The fields at the end are the host's side: a test
 * changes them first and then calls open() or create(), which hand them to the new database.
 */
#pragma once

#include <libloaderapi.h>

#include <map>

#include "database/interface/cdb.h"
#include "foundation/storage/ini_configuration.h"
#include "support/memory_host.h"
#include "support/platform_test.h"

// Every call goes through GetProcAddress: CALL(CDB_GetItem)(database, u"duplex").
#define CALL(function) reinterpret_cast<decltype(&function)>(GetProcAddress(module, #function))

class CapabilitiesDatabase : public PlatformTest {
protected:
    void SetUp() override {
        module = LoadLibraryW((getModuleFolder(nullptr) + u"lumbexcd.dll").c_str());
        ASSERT_TRUE(module);
        open(u"MORVA Sample");
    }

    void TearDown() override {
        // The database has to go first: its code is in the module, and what it still held would
        // count as lost memory.
        CALL(CDB_ReleaseObject)(database);
        // The platform looks for lost memory when the module goes.
        setenv("PLATFORM_LEAK_CHECK", "1", 1);
        FreeLibrary(module);
        // The check is meant for this one unload, so later ones run without it.
        unsetenv("PLATFORM_LEAK_CHECK");
    }

    // Returns null if the module refuses. Otherwise the caller owns the result and gives it to
    // CDB_ReleaseObject.
    CapsDatabase* create(const WCHAR* model) {
        const CDB_DataAccess_S data = host.dataAccess();
        CDB_PrinterInfoAccess_S printer{};
        printer.context = this;
        // A lambda without captures converts to a plain function pointer, so the fixture has to
        // come in through context. The returned pointer is good until driverName changes.
        printer.printerText1 = [](void* test) {
            return static_cast<CapabilitiesDatabase*>(test)->driverName.data();
        };
        printer.getAccessMode = [](void* test) {
            return static_cast<CapabilitiesDatabase*>(test)->accessMode;
        };
        return CALL(CDB_CreateObject)(model, &data, &printer, u"tester", printTime, 0, extensions);
    }

    // In place of the one that is open.
    void open(const WCHAR* model) {
        CALL(CDB_ReleaseObject)(database);
        database = create(model);
        // A failed ASSERT leaves just this function; the calling test goes on with a null
        // database.
        ASSERT_TRUE(database);
    }

    std::u16string take(WCHAR* text) {
        // Null gets a text of its own, so that a missing item can be told from an empty value.
        if (!text)
            return u"(null)";
        const std::u16string copy = text;
        CALL(CDB_ReleaseStream)(text);
        return copy;
    }

    WideStrings take(CDB_Name_S* names) {
        WideStrings copy;
        for (const CDB_Name_S* node = names; node; node = node->next)
            copy.push_back(node->name);
        CALL(CDB_ReleaseList)(names);
        return copy;
    }

    std::u16string value(const WCHAR* item) {
        return take(CALL(CDB_GetItemCurrentValue)(database, item));
    }

    bool set(const WCHAR* item, const WCHAR* value, DWORD mode = 0) {
        return CALL(CDB_SetItemCurrentValue)(database, item, value, mode) == 1;
    }

    // The options that can't be chosen now.
    WideStrings ruledOut(const WCHAR* name) {
        // The item must exist and be of the kind "pickone", as its kindData is read as a list of
        // options.
        CDB_Item_S* item = CALL(CDB_GetItem)(database, name);
        WideStrings options;
        for (auto* option = static_cast<CDB_PickOneElement_S*>(item->kindData); option;
             option = option->next) {
            if (option->constrained || option->locked)
                options.push_back(option->name);
        }
        CALL(CDB_ReleaseList)(item);
        return options;
    }

    // What the database says of every item, by its name.
    std::map<std::u16string, std::u16string> describeItems() {
        std::map<std::u16string, std::u16string> descriptions;
        // The three lists are fetched before the loop begins, and take() gives each back in its
        // turn.
        for (CDB_Name_S* names :
             {CALL(CDB_GetFeatureNameList)(database), CALL(CDB_GetOptionNameList)(database),
              CALL(CDB_GetAttributeNameList)(database)}) {
            for (const std::u16string& name : take(names)) {
                CDB_Item_S* item = CALL(CDB_GetItem)(database, name.c_str());
                descriptions[name] = describe(*item);
                CALL(CDB_ReleaseList)(item);
            }
        }
        return descriptions;
    }

    // For copies in the sample model the text begins with "range 1/1": kind, current value, reset
    // value. Rules, the hidden mark and the options follow.
    static std::u16string describe(const CDB_Item_S& item) {
        std::u16string text = std::u16string(item.kind) + u" " + item.currentValue + u"/" +
                              item.resetValue + describe(item.constraints);
        if (item.hidden)
            text += u" hidden";
        // Other kinds keep a different struct in kindData, so the cast below would misread it.
        if (std::u16string_view(item.kind) != u"pickone")
            return text;
        for (auto* option = static_cast<const CDB_PickOneElement_S*>(item.kindData); option;
             option = option->next) {
            text += u"; " + std::u16string(option->name) + u" " + option->displayText +
                    describe(option->constraints);
            for (const CDB_DataValue_S* value = option->dataValues; value; value = value->next)
                text += u" " + std::u16string(value->value);
        }
        return text;
    }
    // A rule on duplex being off becomes " if duplex==off"; a null list gives an empty text.
    static std::u16string describe(const CDB_ConstraintRule_S* rules) {
        std::u16string text;
        for (; rules; rules = rules->next) {
            text += u" if";
            for (const CDB_Condition_S* node = rules->conditions; node; node = node->next)
                text += u" " + std::u16string(node->itemName) + node->operation + node->value;
        }
        return text;
    }

    HMODULE module = nullptr;
    CapsDatabase* database = nullptr;
    // Outlives each open() within a test, so a later database finds what an earlier one stored.
    MemoryHost host;
    std::u16string driverName;
    DWORD accessMode = 1;
    BOOL printTime = FALSE;
    CapsExtensionHost* extensions = nullptr;
};
