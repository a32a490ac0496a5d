#include "entry/installation/printer_removal.h"

#include <algorithm>

#include "entry/printer_user_list.h"
#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/printer/printer_folders.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/system/environment.h"
#include "services/printer_storage.h"
#include "services/spooler_queries.h"

namespace {

std::u16string userFolder(const std::u16string& shared, const std::u16string& user) {
    return shared + escapeFileName(user) + u"\\";
}

// False, too, when it can't be told: then only the user's own data go.
bool holdsOnlyOwnUserData(const std::u16string& folder) {
    const std::u16string user = escapeFileName(getUserName(false));
    const WideStrings files = listFilesLocked(folder);
    if (files.empty())
        return folderTreeHasNoFiles(folder);
    return std::ranges::all_of(files, [&](const std::u16string& file) {
        const std::u16string below = file.substr(std::min(folder.size(), file.size()));
        const std::u16string first = below.substr(0, below.find(u'/'));
        return first.starts_with(u"FileCache@") || first.starts_with(u"printer_user_list") ||
               first == user;
    });
}

// Empty when all of it is still in use.
std::u16string findFolderToRemove(const PrinterEnvironment& environment,
                                  const std::u16string& shared) {
    PrinterUserList list(environment);
    // A printer that got another name may have left the old one to a printer with another folder.
    if (const auto printers =
            findPrintersByFolder(environment.printer->getDriverName(), environment.lock)) {
        const std::u16string folder =
            getPrinterDirectoryName(environment.printer, environment.lock);
        WideStrings names;
        for (const auto& [usedFolder, name] : *printers)
            if (usedFolder == folder)
                names.push_back(name);
        list.keepOnly(names);
    }
    const std::u16string printer = environment.printer->getPrinterName();
    const bool isShared = list.hasOtherPrinter(printer);
    const std::u16string user = list.remove(printer);
    list.save();
    if (!isShared)
        return shared;
    return user.empty() || list.isUserListed(user) ? std::u16string() : userFolder(shared, user);
}

}  // namespace

void removePrinterData(const PrinterEnvironment& environment) {
    const std::u16string shared = getPrinterFolder(environment.printer, environment.lock);
    if (shared.empty())
        return;
    const std::u16string target = isRemotePrinter(environment) && !holdsOnlyOwnUserData(shared)
                                      ? userFolder(shared, getUserName(false))
                                      : findFolderToRemove(environment, shared);
    if (!target.empty())
        removeDirectoryTreeLocked(target);
}
