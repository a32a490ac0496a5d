#include <aclapi.h>
#include <sys/xattr.h>
#include <winbase.h>
#include <winerror.h>

#include <cerrno>
#include <cstring>
#include <string>
#include <vector>

#include "files/paths.h"

namespace {

constexpr char ownerAttribute[] = "user.platform.owner";
// The control word and the list; the control word alone stands for no list, which lets everyone in.
constexpr char daclAttribute[] = "user.platform.dacl";

DWORD write(const std::string& file, const char* attribute, const std::vector<BYTE>& value) {
    if (setxattr(file.c_str(), attribute, value.data(), value.size(), 0) == 0)
        return ERROR_SUCCESS;
    return errno == ENOTSUP ? ERROR_NOT_SUPPORTED : ERROR_ACCESS_DENIED;
}

// Empty for a file that has none.
std::vector<BYTE> read(const std::string& file, const char* attribute) {
    std::vector<BYTE> value(0x10000);
    ssize_t size = getxattr(file.c_str(), attribute, value.data(), value.size());
    value.resize(size > 0 ? static_cast<std::size_t>(size) : 0);
    return value;
}

}  // namespace

DWORD SetNamedSecurityInfoW(LPWSTR path, SE_OBJECT_TYPE, SECURITY_INFORMATION information,
                            PSID owner, PSID, PACL dacl, PACL) {
    platform::HostPath file = platform::findHostPath(path);
    if (!file.exists)
        return ERROR_FILE_NOT_FOUND;
    if (information & OWNER_SECURITY_INFORMATION) {
        auto* bytes = static_cast<const BYTE*>(owner);
        DWORD error = write(file.path, ownerAttribute, {bytes, bytes + GetLengthSid(owner)});
        if (error != ERROR_SUCCESS)
            return error;
    }
    if (information & DACL_SECURITY_INFORMATION) {
        const bool isProtected = (information & PROTECTED_DACL_SECURITY_INFORMATION) != 0;
        const WORD control = SE_DACL_PRESENT | (isProtected ? SE_DACL_PROTECTED : 0);
        std::vector<BYTE> value(sizeof control);
        std::memcpy(value.data(), &control, sizeof control);
        if (dacl) {
            auto* bytes = reinterpret_cast<const BYTE*>(dacl);
            value.insert(value.end(), bytes, bytes + dacl->AclSize);
        }
        return write(file.path, daclAttribute, value);
    }
    return ERROR_SUCCESS;
}

DWORD GetNamedSecurityInfoW(LPCWSTR path, SE_OBJECT_TYPE, SECURITY_INFORMATION, PSID* ownerOut,
                            PSID*, PACL* daclOut, PACL*, PSECURITY_DESCRIPTOR* descriptorOut) {
    platform::HostPath file = platform::findHostPath(path);
    if (!file.exists)
        return ERROR_FILE_NOT_FOUND;
    std::vector<BYTE> owner = read(file.path, ownerAttribute);
    std::vector<BYTE> dacl = read(file.path, daclAttribute);
    WORD control = 0;
    if (dacl.size() >= sizeof control) {
        std::memcpy(&control, dacl.data(), sizeof control);
        dacl.erase(dacl.begin(), dacl.begin() + sizeof control);
    }
    auto* block = static_cast<BYTE*>(
        LocalAlloc(LPTR, sizeof(SECURITY_DESCRIPTOR) + dacl.size() + owner.size()));
    if (!block)
        return ERROR_NOT_ENOUGH_MEMORY;
    auto& descriptor = *reinterpret_cast<SECURITY_DESCRIPTOR*>(block);
    InitializeSecurityDescriptor(&descriptor, SECURITY_DESCRIPTOR_REVISION);
    descriptor.Control = control;
    block += sizeof(SECURITY_DESCRIPTOR);
    if (!dacl.empty())
        descriptor.Dacl = static_cast<PACL>(std::memcpy(block, dacl.data(), dacl.size()));
    if (!owner.empty())
        descriptor.Owner = std::memcpy(block + dacl.size(), owner.data(), owner.size());
    if (ownerOut)
        *ownerOut = descriptor.Owner;
    if (daclOut)
        *daclOut = descriptor.Dacl;
    *descriptorOut = &descriptor;
    return ERROR_SUCCESS;
}
