/*
 * Builds the folder paths, file names and keys under which stored data is found, and shows JSON
 * syntax errors to the user.
 */
#include "foundation/storage/storage_names.h"

#include <windows.h>

#include "foundation/files/paths.h"
#include "foundation/system/environment.h"

std::u16string makePrinterDataFolderPath(const std::u16string& name, const std::u16string& scope,
                                         bool shared) {
    std::u16string path = getCommonAppDataFolder() + u"\\MORVA_DRV\\";
    // Each level needs the one before it, so a scope without a name is ignored. Name `P1`, scope
    // `S` and user `ann` end in `P1\S\ann\`, or in `P1\S\` when shared.
    if (name.empty())
        return path;
    path += escapeFileName(name) + u"\\";
    if (scope.empty())
        return path;
    path += escapeFileName(scope) + u"\\";
    if (!shared)
        path += escapeFileName(getUserName(false)) + u"\\";
    return path;
}

// A dot anywhere counts as an extension: `main` becomes `main.json`, while `main.dij` and `v1.2`
// stay.
std::u16string appendJsonExtension(const std::u16string& name) {
    return name.find(u'.') == name.npos ? name + u".json" : name;
}

std::u16string normalizeFolderPath(const std::u16string& folder) {
    return appendPathSeparator(unifyPathSeparators(folder, u'\\'), u'\\');
}

std::u16string joinKeyPath(const std::u16string& scope, const std::u16string& name) {
    return scope + u"/" + appendJsonExtension(name);
}

// The box has no owner window and holds up the calling thread until it is closed.
void reportJsonSyntaxError(const std::u16string& path, const std::u16string& messages) {
    MessageBoxW(nullptr, (path + u"\n\n" + messages).c_str(), u"JSON Syntax Error",
                MB_OK | MB_ICONWARNING | MB_TOPMOST);
}
