// The module's version resource, in a section of its own that is read without loading the module:
// the translation, then names and values in turn, each ended by a zero, then an empty name. The
// texts come from the build.
#include <windef.h>

namespace {

#define VERSION_TEXTS \
    u"CompanyName\0" MODULE_COMPANY u"\0FileDescription\0" MODULE_DESCRIPTION      \
    u"\0FileVersion\0" MODULE_VERSION u"\0InternalName\0" MODULE_NAME              \
    u"\0OriginalFilename\0" MODULE_NAME u".dll\0ProductName\0" MODULE_PRODUCT      \
    u"\0ProductVersion\0" MODULE_VERSION u"\0"

struct VersionResource {
    // English (United States), Unicode.
    WORD language = 0x0409;
    WORD codePage = 0x04B0;
    WCHAR texts[sizeof(VERSION_TEXTS) / sizeof(WCHAR)] = VERSION_TEXTS;
};

[[gnu::section(".version_resource"), gnu::used]] constexpr VersionResource resource;

}  // namespace
