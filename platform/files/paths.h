// Between the driver's paths ("C:\Windows") and the host's. A drive is the folder of its letter
// below the root; drive Z: is the host's own file system, so that every host file has a path.
#pragma once

#include <windef.h>

#include <string>
#include <string_view>

namespace platform {

inline constexpr std::u16string_view windowsFolder = u"C:\\Windows";
inline constexpr std::u16string_view systemFolder = u"C:\\Windows\\System32";
inline constexpr std::u16string_view commonDataFolder = u"C:\\ProgramData";

// The absolute form with drive and single backslashes; "." and ".." are resolved and never lead
// out of the drive. Empty when the text can't be a path.
std::u16string fullPath(std::u16string_view path);

struct HostPath {
    // Where the file lies, or would lie. Empty for a text that can't be a path.
    std::string path;
    bool exists = false;
    // Whether the folder that holds it is there.
    bool folderExists = false;
};
// Finds names without regard to case, the exact spelling first.
HostPath findHostPath(std::u16string_view path);
// Why nothing is there, for a path that doesn't exist.
DWORD missingError(const HostPath& host);

std::u16string pathFromHost(std::string_view hostPath);

}  // namespace platform
