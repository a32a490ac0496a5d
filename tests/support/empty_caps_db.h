/*
 * Serves as a base for test devices: it has a model name but no items, and it refuses or ignores
 * changes, so a derived class overrides only what its test needs. Texts go out through lend and
 * come back through ReleaseStream, items come back through ReleaseList, and `lent` is 0 again once
 * everything was returned.
 */
#pragma once

#include <string>

#include "foundation/capabilities/caps_db_if.h"

// A device without items, for those that a test describes. It counts what was taken and not given
// back.
class EmptyCapsDB : public CapsDBIF {
public:
    std::u16string model = u"Model";
    int lent = 0;

    void setValueQuery(const CDB_ValueQuery_S*) override {}
    CDB_Name_S* GetExtendDLLFileNameList() override { return nullptr; }
    const CDB_Name_S* GetFeatureNameList() override { return nullptr; }
    const CDB_Name_S* GetOptionNameList() override { return nullptr; }
    const CDB_Name_S* GetAttributeNameList() override { return nullptr; }
    WCHAR* GetItemCurrentValue(const WCHAR*) override { return nullptr; }
    CDB_Item_S* GetItem(const WCHAR*) override { return nullptr; }
    WCHAR* GetDisplayString(const WCHAR*, const WCHAR*) override { return nullptr; }
    CDB_ItemStaticInfo_S* GetItemStaticInfo(const WCHAR*) override { return nullptr; }
    CDB_DataItem_S* GetDataItemList(const WCHAR*) override { return nullptr; }
    // Only for texts from lend, whose new[] matches this delete[]. A null lowers the count too.
    void ReleaseStream(void* text) override {
        --lent;
        delete[] static_cast<WCHAR*>(text);
    }
    // Expects an item made with plain new. Nothing here lends items, so a derived class that does
    // must raise `lent` itself.
    void ReleaseList(void* item) override {
        --lent;
        delete static_cast<CDB_Item_S*>(item);
    }
    // Doesn't count, as the getters for these two kinds of list return null here.
    void ReleaseList(CDB_ItemStaticInfo_S*) override {}
    void ReleaseList(CDB_DataItem_S*) override {}
    bool SetItemCurrentValue(const WCHAR*, const WCHAR*, DWORD) override { return false; }
    void SetMultiItemCurrentValue(const WCHAR*) override {}
    void ResetItemCurrentValue(const WCHAR*) override {}
    void ResetMultiItemCurrentValue(const WCHAR*) override {}
    INT DoUpdateNow(bool) override { return notUpdated; }
    // An empty name is reported as null. Otherwise the pointer leads into `model`: it isn't lent,
    // and it holds only until the name is changed.
    const WCHAR* GetModelName() override { return model.empty() ? nullptr : model.c_str(); }
    bool ReopenForModel(const WCHAR*) override { return false; }
    bool UpdateExtPSZ(const WCHAR*) override { return false; }

protected:
    // The braces zero the whole array, which supplies the terminator that copy() doesn't write:
    // "ab" takes three characters, the last one 0.
    WCHAR* lend(const std::u16string& text) {
        ++lent;
        auto* copy = new WCHAR[text.size() + 1]{};
        text.copy(copy, text.size());
        return copy;
    }
};
