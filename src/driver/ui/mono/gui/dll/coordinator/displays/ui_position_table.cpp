/*
 * Builds a lookup table from JSON documents in storage. load reads an index that names one file
 * for the model and one for all models, and passes each to add; the queries then work on the table
 * alone. As add keeps the first entry for a key, the order of the files decides which one wins.
 */
#include "coordinator/displays/ui_position_table.h"

#include "foundation/json/json_path.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/text/text_conversion.h"

namespace {

const std::u16string folder = u"gui/uiposition";

}  // namespace

UiPositionTable UiPositionTable::load(LocalStorage::ReadOnly& storage,
                                      const std::u16string& model) {
    UiPositionTable table;
    const Json::Value* index = storage.getDocument(folder, u"uiposition.json");
    // Without an index the table is empty: positions are unknown, names stand for themselves and
    // nothing is hidden.
    if (!index)
        return table;
    const auto addFile = [&](const std::u16string& name) {
        if (const Json::Value* file = name.empty() ? nullptr : storage.getDocument(folder, name))
            table.add(*file);
    };
    if (!model.empty())
        addFile(getJsonString(*index, u".model.%", {model}));
    // Has to follow the model's file. The index is read again here, so it must still be valid
    // after the other document was fetched.
    addFile(getJsonString(*index, u".common"));
    return table;
}

void UiPositionTable::add(const Json::Value& document) {
    // A feature's list is kept or ignored as a whole; two files' lists are never joined.
    for (const std::u16string& feature : getJsonMemberNames(document, u".feature_position"))
        featurePositions_.try_emplace(
            feature, getJsonStringArray(document, u".feature_position.%", {feature}));
    for (const std::u16string& name : getJsonMemberNames(document, u".substitute_parent_ui"))
        substitutes_.try_emplace(name, getJsonString(document, u".substitute_parent_ui.%", {name}));
    // Unlike the maps, the hidden names add up, so a model's file can't show again what the common
    // one hides.
    const WideStrings hidden = getJsonStringArray(document, u".none_display_ui");
    notDisplayed_.insert(hidden.begin(), hidden.end());
}

WideStrings UiPositionTable::featurePosition(const std::u16string& feature) const {
    const auto found = featurePositions_.find(feature);
    return found == featurePositions_.end() ? WideStrings() : found->second;
}

std::u16string UiPositionTable::substitute(const std::u16string& name) const {
    const auto found = substitutes_.find(name);
    return found == substitutes_.end() ? name : found->second;
}
