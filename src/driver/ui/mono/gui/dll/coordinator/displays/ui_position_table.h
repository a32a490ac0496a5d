#pragma once

#include <json/json.h>

#include <map>
#include <set>

#include "foundation/storage/local_storage.h"

// Where a model's settings stand in the user interface: the pages and groups that lead to each.
class UiPositionTable {
public:
    // What the package tells of the model goes before what it tells of all models.
    static UiPositionTable load(LocalStorage::ReadOnly& storage, const std::u16string& model);

    // Outermost first; empty when unknown.
    WideStrings featurePosition(const std::u16string& feature) const;
    // The name under which a screen stands in the positions.
    std::u16string substitute(const std::u16string& name) const;
    bool isNotDisplayed(const std::u16string& name) const { return notDisplayed_.contains(name); }

private:
    // Leaves what is known already.
    void add(const Json::Value& document);

    std::map<std::u16string, WideStrings> featurePositions_;
    std::map<std::u16string, std::u16string> substitutes_;
    std::set<std::u16string> notDisplayed_;
};
