/*
 * Serves the version information that a module carries in an ELF section named .version_resource.
 * GetFileVersionInfoSizeW and GetFileVersionInfoW each read that section from the file anew, and
 * the latter copies it into the caller's block behind a BlockHeader. VerQueryValueW then works on
 * the block alone and hands out pointers into it, so they last no longer than the block. The
 * section is read as a Translation followed by pairs of zero-ended UTF-16 texts, a key and its
 * value, up to an empty key or the end.
 */
#include <elf.h>
#include <errhandlingapi.h>
#include <winerror.h>
#include <winver.h>

#include <cstring>
#include <fstream>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "files/paths.h"
#include "system/last_error.h"
#include "text/fold_name.h"

namespace platform {
namespace {

// More than any resource needs; a damaged file must not decide how much memory is taken.
constexpr std::size_t largestTable = 1 << 20;

std::optional<std::vector<char>> readAt(std::ifstream& file, std::uint64_t offset,
                                        std::uint64_t size) {
    // The limit is checked before the allocation. For a section table it allows 1048576 / 64 =
    // 16384 entries.
    if (size > largestTable)
        return std::nullopt;
    std::vector<char> bytes(size);
    if (!file.seekg(static_cast<std::streamoff>(offset)) ||
        !file.read(bytes.data(), static_cast<std::streamsize>(size)))
        return std::nullopt;
    return bytes;
}

// Empty for a file without the section, or that is no module at all.
std::vector<char> readSection(const std::string& path, std::string_view name) {
    std::ifstream file(path, std::ios::binary);
    Elf64_Ehdr header;
    // The entry size must match because the table is copied straight into Elf64_Shdr objects. The
    // index check also ensures at least one section, so sections[e_shstrndx] exists.
    if (!file.read(reinterpret_cast<char*>(&header), sizeof header) ||
        std::memcmp(header.e_ident, ELFMAG, SELFMAG) != 0 ||
        header.e_ident[EI_CLASS] != ELFCLASS64 || header.e_shentsize != sizeof(Elf64_Shdr) ||
        header.e_shstrndx >= header.e_shnum)
        return {};
    auto table = readAt(file, header.e_shoff, header.e_shnum * sizeof(Elf64_Shdr));
    if (!table)
        return {};
    std::vector<Elf64_Shdr> sections(header.e_shnum);
    std::memcpy(sections.data(), table->data(), table->size());
    const Elf64_Shdr& namesSection = sections[header.e_shstrndx];
    auto names = readAt(file, namesSection.sh_offset, namesSection.sh_size);
    if (!names)
        return {};
    // A name that runs to the end of the table stops at this zero instead of being read past the
    // buffer.
    names->push_back('\0');
    for (const Elf64_Shdr& section : sections)
        if (section.sh_name < names->size() && names->data() + section.sh_name == name)
            return readAt(file, section.sh_offset, section.sh_size).value_or(std::vector<char>());
    return {};
}

std::vector<char> readVersionResource(LPCWSTR path) {
    HostPath file = findHostPath(path);
    return file.exists ? readSection(file.path, ".version_resource") : std::vector<char>();
}

// What GetFileVersionInfoW leaves in the caller's block, in front of the resource's own bytes.
struct BlockHeader {
    // Bytes of the resource, without this header; VerQueryValueW isn't given the block's length
    // and takes it from here.
    DWORD size;
};

struct Translation {
    WORD language;
    WORD codePage;
};

// The next text of the resource; empty at its end.
std::u16string_view takeText(std::u16string_view& texts) {
    std::u16string_view text = texts.substr(0, texts.find(u'\0'));
    // Steps over the zero too: "ab\0cd\0" gives "ab" and leaves "cd\0". Without a zero the rest is
    // taken whole, and min keeps the step inside the view.
    texts.remove_prefix(std::min(text.size() + 1, texts.size()));
    return text;
}

// Four digits for each word, the high one first: 0x0409 and 0x04b0 give 040904b0.
std::u16string hexadecimal(Translation translation) {
    std::u16string text;
    for (WORD word : {translation.language, translation.codePage})
        for (int shift = 12; shift >= 0; shift -= 4)
            text += u"0123456789abcdef"[word >> shift & 0xF];
    return text;
}

}  // namespace
}  // namespace platform

using namespace platform;

DWORD GetFileVersionInfoSizeW(LPCWSTR path, LPDWORD handle) {
    if (handle)
        *handle = 0;
    std::size_t size = readVersionResource(path).size();
    if (size < sizeof(Translation)) {
        SetLastError(ERROR_RESOURCE_TYPE_NOT_FOUND);
        return 0;
    }
    return static_cast<DWORD>(sizeof(BlockHeader) + size);
}

BOOL GetFileVersionInfoW(LPCWSTR path, DWORD, DWORD size, LPVOID block) {
    std::vector<char> resource = readVersionResource(path);
    if (resource.size() < sizeof(Translation))
        return failWith(ERROR_RESOURCE_TYPE_NOT_FOUND);
    if (size < sizeof(BlockHeader) + resource.size())
        return failWith(ERROR_INSUFFICIENT_BUFFER);
    BlockHeader header{static_cast<DWORD>(resource.size())};
    std::memcpy(block, &header, sizeof header);
    std::memcpy(static_cast<char*>(block) + sizeof header, resource.data(), resource.size());
    return TRUE;
}

BOOL VerQueryValueW(LPCVOID block, LPCWSTR name, LPVOID* value, UINT* length) {
    BlockHeader header;
    std::memcpy(&header, block, sizeof header);
    auto* start = static_cast<const char*>(block) + sizeof header;
    if (sameName(name, u"\\VarFileInfo\\Translation")) {
        *value = const_cast<char*>(start);
        *length = sizeof(Translation);
        return TRUE;
    }
    Translation translation;
    std::memcpy(&translation, start, sizeof translation);
    std::u16string_view wanted = name;
    const std::u16string table = u"\\StringFileInfo\\" + hexadecimal(translation) + u'\\';
    if (sameName(wanted.substr(0, table.size()), table)) {
        // From \StringFileInfo\040904b0\FileVersion the 25 characters of table go, and the key
        // FileVersion stays.
        wanted.remove_prefix(table.size());
        // The subtraction can't go below zero, because GetFileVersionInfoW refuses a resource
        // shorter than a Translation.
        std::u16string_view texts(reinterpret_cast<const WCHAR*>(start + sizeof translation),
                                  (header.size - sizeof translation) / sizeof(WCHAR));
        while (!texts.empty()) {
            std::u16string_view key = takeText(texts);
            std::u16string_view text = takeText(texts);
            // An empty value is still a hit, with length 1; an empty key ends the list.
            if (key.empty())
                break;
            // Only a text with its final zero inside the block can be handed out.
            if (sameName(key, wanted) && text.data() + text.size() < texts.data() + texts.size()) {
                *value = const_cast<WCHAR*>(text.data());
                *length = static_cast<UINT>(text.size() + 1);
                return TRUE;
            }
        }
    }
    return failWith(ERROR_RESOURCE_TYPE_NOT_FOUND);
}
