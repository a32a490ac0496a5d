#include "services/job_codes/job_code_module.h"

#include <cstring>

#include "foundation/storage/ini_configuration.h"
#include "foundation/text/base64.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"

std::u16string findJobCodeModule(HMODULE module) {
    const std::u16string name = readIniString(module, u"JobCode_DllName", u"common_scope");
    const bool isModule = toLowerString(name).find(u".dll") != name.npos;
    return !isModule ? makeSiblingModulePath(module, 7, u"cjc", u"dll")
                     : getModuleFolder(module) + name;
}

std::optional<JobCodeKey> readStorageKey(HMODULE module) {
    Bytes bytes;
    JobCodeKey key;
    if (!base64Decode(wideToUtf8(readIniString(module, u"JobCode_StorageKey", u"common_scope")),
                      bytes) ||
        bytes.size() != sizeof key)
        return std::nullopt;
    std::memcpy(&key, bytes.data(), sizeof key);
    return key;
}
