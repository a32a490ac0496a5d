#include "services/install/zan_db_ini.h"

#include <errhandlingapi.h>
#include <sysinfoapi.h>
#include <winbase.h>

#include "foundation/files/local_file_access.h"
#include "foundation/files/locked_files.h"
#include "foundation/json/json_helper.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/ini_configuration.h"
#include "services/log/trace_logger.h"

namespace {

std::u16string getModelRegistryIniPath() {
    WCHAR folder[MAX_PATH]{};
    const UINT length = GetWindowsDirectoryW(folder, MAX_PATH);
    return length && length < MAX_PATH ? std::u16string(folder) + u"\\zandb.ini" : u"";
}

void logFailure(const PrinterEnvironment& environment, const std::string& key, DWORD error) {
    if (!environment.printer || !environment.lock)
        return;
    char code[9];
    std::snprintf(code, sizeof code, "%x", error);
    TraceLogger logger;
    logger.initialize(environment.module);
    logger.logError(environment.printer->getHandle(), environment.lock,
                    u"ZanDBIni::actWriteIniFile",
                    ("WritePrivateProfileString__" + key + " : GetLastError = " + code).c_str());
}

// Every upgrade comes here again: what stands there isn't written anew.
bool writeValue(const std::u16string& path, const std::u16string& model, const std::u16string& name,
                const std::u16string& value) {
    WCHAR stored[MAX_PATH]{};
    GetPrivateProfileStringW(model.c_str(), name.c_str(), u"?", stored, MAX_PATH, path.c_str());
    return stored == value ||
           WritePrivateProfileStringW(model.c_str(), name.c_str(), value.c_str(), path.c_str());
}

}  // namespace

bool registerModels(const PrinterEnvironment& environment) try {
    const std::u16string description =
        getModuleFolder(environment.module) + getModuleBaseName(environment.module) + u".rdj";
    if (!fileExistsLocked(description))
        return true;
    LocalFileAccess files;
    const auto document = JsonHelper::create(&files, description);
    const std::u16string path = getModelRegistryIniPath();
    if (!document || path.empty())
        return false;
    bool written = false;
    const Json::Value& root = document->root();
    const std::uint32_t groups = getJsonSize(root, u".ini_list");
    for (std::uint32_t group = 0; group < groups; ++group)
        for (const std::u16string& model :
             getJsonStringArray(root, u".ini_list[%].PrinterModelName", {group})) {
            for (const std::string key : {"LoadDll", "ResDll", "Version"}) {
                const std::u16string name(key.begin(), key.end());
                const std::u16string value = getJsonString(root, u".ini_list[%].%", {group, name});
                if (!writeValue(path, model, name, value))
                    logFailure(environment, key, GetLastError());
            }
            written = true;
        }
    return written;
} catch (const std::bad_alloc&) {
    throw;
} catch (const std::exception&) {
    return false;
}
