/*
 * Keeps a JSON document of two parallel arrays, printers and their users. The constructor takes
 * the lock and loads both arrays, the other methods work on these copies, and nothing reaches the
 * file until save is called. The static query reads the document directly.
 */
#include "entry/printer_user_list.h"

#include <algorithm>

#include "foundation/json/json_path.h"
#include "foundation/storage/storage_names.h"
#include "services/driver_archive.h"

namespace {

const std::u16string documentName = u"printer_user_list";

std::unique_ptr<LocalStorage> openSharedStorage(const PrinterEnvironment& environment) {
    auto storage = openDriverStorage(environment);
    storage->setModeFlag();
    return storage;
}

}  // namespace

// The lock is taken before the arrays are read and held until the object goes, so that reading,
// changing and saving form one step for other processes that use it.
PrinterUserList::PrinterUserList(const PrinterEnvironment& environment)
    : storage_(openSharedStorage(environment)),
      lock_(storage_->getDataFolder() + appendJsonExtension(documentName)) {
    const Json::Value& document = *storage_->getDocument(u"", documentName);
    printers_ = getJsonStringArray(document, u".printericonname");
    users_ = getJsonStringArray(document, u".username");
    // Evens out a damaged file: with three printers and two users the third user becomes empty,
    // and surplus users are dropped.
    users_.resize(printers_.size());
}

bool PrinterUserList::isListed(const PrinterEnvironment& environment,
                               const std::u16string& printer) {
    const auto storage = openSharedStorage(environment);
    const WideStrings printers =
        getJsonStringArray(*storage->getDocument(u"", documentName), u".printericonname");
    return std::ranges::find(printers, printer) != printers.end();
}

bool PrinterUserList::contains(const std::u16string& printer) const {
    return std::ranges::find(printers_, printer) != printers_.end();
}

bool PrinterUserList::hasOtherPrinter(const std::u16string& printer) const {
    return std::ranges::any_of(printers_, [&](const auto& listed) { return listed != printer; });
}

bool PrinterUserList::isUserListed(const std::u16string& user) const {
    return std::ranges::find(users_, user) != users_.end();
}

// Doesn't look for duplicates; a caller that wants one entry for each printer asks contains first.
void PrinterUserList::add(const std::u16string& printer, const std::u16string& user) {
    printers_.push_back(printer);
    users_.push_back(user);
}

std::u16string PrinterUserList::remove(const std::u16string& printer) {
    const auto found = std::ranges::find(printers_, printer);
    if (found == printers_.end())
        return {};
    const auto user = users_.begin() + (found - printers_.begin());
    // Copied before the erase, which destroys the string that the iterator points to.
    const std::u16string name = *user;
    printers_.erase(found);
    users_.erase(user);
    return name;
}

void PrinterUserList::keepOnly(const WideStrings& printers) {
    // Goes through a copy, since remove changes printers_ during the loop. A printer listed twice
    // is also twice in the copy, so both entries go.
    for (const std::u16string& listed : WideStrings(printers_))
        if (std::ranges::find(printers, listed) == printers.end())
            remove(listed);
}

void PrinterUserList::save() {
    // Written anew: everybody may have changed the file to anything.
    Json::Value& document = *storage_->getDocument(u"", documentName);
    document = Json::Value(Json::objectValue);
    setJsonStringArray(document, u".printericonname", printers_);
    setJsonStringArray(document, u".username", users_);
    storage_->saveDocument(u"", documentName, false);
}
