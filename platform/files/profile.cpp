// Profile files: "[section]", then "key=value" lines. Every call reads the file anew.
#include <fcntl.h>
#include <unistd.h>
#include <windows.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

#include "files/entries.h"
#include "files/host_file.h"
#include "files/paths.h"
#include "system/last_error.h"
#include "text/code_page.h"
#include "text/fold_name.h"
#include "text/utf.h"

namespace {

using namespace platform;

constexpr std::string_view wideMark = "\xFF\xFE";

struct Line {
    enum Kind { Other, Section, Entry };

    // As it stands in the file, so that what isn't changed is written back unchanged.
    std::string bytes;
    Kind kind = Other;
    std::u16string name;
    std::u16string value;

    bool is(Kind wanted, std::u16string_view wantedName) const {
        return kind == wanted && sameName(name, wantedName);
    }
};
using Lines = std::vector<Line>;

std::u16string_view trim(std::u16string_view text) {
    constexpr std::u16string_view blanks = u" \t\r\n";
    const std::size_t first = std::min(text.find_first_not_of(blanks), text.size());
    return text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

std::u16string_view unquote(std::u16string_view text) {
    const bool isQuoted = text.size() >= 2 && text.front() == text.back() &&
                          (text.front() == u'"' || text.front() == u'\'');
    return isQuoted ? text.substr(1, text.size() - 2) : text;
}

// A file that begins with the mark of 16-bit text keeps that form; every other holds ANSI text.
class Profile {
public:
    explicit Profile(const std::string& path) {
        std::ifstream file(path, std::ios::binary);
        isThere_ = file.is_open();
        std::string content{std::istreambuf_iterator<char>(file), {}};
        isWide_ = content.starts_with(wideMark);
        if (isWide_) {
            std::u16string text(content.size() / sizeof(WCHAR) - 1, 0);
            content.copy(reinterpret_cast<char*>(text.data()), text.size() * sizeof(WCHAR),
                         wideMark.size());
            content = toUtf8(text);
        }
        for (std::size_t at = 0, end = 0; at < content.size(); at = end) {
            end = std::min(content.find('\n', at), content.size() - 1) + 1;
            lines.push_back(parse(content.substr(at, end - at)));
        }
    }

    bool isThere() const { return isThere_; }

    std::string content() const {
        std::string content;
        for (const Line& line : lines)
            content += line.bytes;
        if (!isWide_)
            return content;
        const std::u16string text = toWide(content);
        return std::string(wideMark) +
               std::string(reinterpret_cast<const char*>(text.data()), text.size() * sizeof(WCHAR));
    }

    Line parse(std::string bytes) const {
        Line line;
        line.bytes = std::move(bytes);
        bool isExact;
        const std::u16string whole =
            isWide_ ? toWide(line.bytes) : ansi().decode(line.bytes, isExact);
        const std::u16string_view text = trim(whole);
        if (text.starts_with(u'[')) {
            line.kind = Line::Section;
            line.name = trim(text.substr(1, text.find(u']') - 1));
        } else if (const std::size_t sign = text.find(u'=');
                   sign != text.npos && !text.starts_with(u';')) {
            line.kind = Line::Entry;
            line.name = trim(text.substr(0, sign));
            line.value = unquote(trim(text.substr(sign + 1)));
        }
        return line;
    }

    Line make(std::u16string_view text) const {
        bool isExact;
        return parse((isWide_ ? toUtf8(text) : ansi().encode(text, "?", isExact)) + "\r\n");
    }

    Lines::iterator findSection(std::u16string_view name) {
        return std::find_if(lines.begin(), lines.end(),
                            [&](const Line& line) { return line.is(Line::Section, name); });
    }
    Lines::iterator endOfSection(Lines::iterator section) {
        return std::find_if(section == lines.end() ? section : section + 1, lines.end(),
                            [](const Line& line) { return line.kind == Line::Section; });
    }

    Lines lines;

private:
    static const CodePage& ansi() { return *CodePage::find(systemCodePage()); }

    bool isThere_;
    bool isWide_;
};

Lines::iterator findEntry(Lines::iterator first, Lines::iterator last, std::u16string_view key) {
    return std::find_if(first, last, [&](const Line& line) { return line.is(Line::Entry, key); });
}

// Without a text the key goes; without a key the whole section does.
void change(Profile& profile, std::u16string_view section, LPCWSTR key, LPCWSTR text) {
    Lines& lines = profile.lines;
    auto first = profile.findSection(section);
    auto last = profile.endOfSection(first);
    if (!key) {
        lines.erase(first, last);
        return;
    }
    const auto entry = findEntry(first, last, key);
    if (!text) {
        if (entry != last)
            lines.erase(entry);
        return;
    }
    Line line = profile.make(std::u16string(key) + u'=' + text);
    if (entry != last) {
        *entry = std::move(line);
        return;
    }
    if (!lines.empty() && !lines.back().bytes.ends_with('\n'))
        lines.back().bytes += "\r\n";
    if (first == lines.end()) {
        lines.push_back(profile.make(u'[' + std::u16string(section) + u']'));
        last = lines.end();
    }
    // Blank lines at a section's end part it from the next.
    while (trim(toWide((last - 1)->bytes)).empty())
        --last;
    lines.insert(last, std::move(line));
}

// With the attributes of the file that it is to replace.
BOOL writeWhole(const std::string& path, const std::string& content, const std::string& replaced) {
    const FileDescriptor file(open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666));
    if (const auto status = statusOf(replaced); status && file.isOpen())
        fchmod(file.number(), status->st_mode & 07777);
    return (file.isOpen() && write(file.number(), content.data(), content.size()) ==
                                 static_cast<ssize_t>(content.size())) ||
           failWithHostError();
}

// A bare name means a file in the Windows folder.
std::u16string profilePath(std::u16string_view file) {
    return file.find_first_of(u"\\/:") == file.npos
               ? std::u16string(windowsFolder) + u'\\' + std::u16string(file)
               : std::u16string(file);
}

// Names of one kind, each with its closing zero.
std::u16string listNames(Lines::iterator first, Lines::iterator last, Line::Kind kind) {
    std::u16string names;
    for (; first != last; ++first) {
        if (first->kind == kind)
            (names += first->name) += u'\0';
    }
    return names;
}

}  // namespace

DWORD GetPrivateProfileStringW(LPCWSTR section, LPCWSTR key, LPCWSTR defaultText, LPWSTR text,
                               DWORD capacity, LPCWSTR file) {
    if (!text || !capacity || !file)
        return failWith(ERROR_INVALID_PARAMETER);
    Profile profile(findHostPath(profilePath(file)).path);
    Lines& lines = profile.lines;

    std::u16string answer;
    const bool isList = !section || !key;
    SetLastError(profile.isThere() ? ERROR_SUCCESS : ERROR_FILE_NOT_FOUND);
    if (!section) {
        answer = listNames(lines.begin(), lines.end(), Line::Section);
    } else {
        const auto first = profile.findSection(section);
        const auto last = profile.endOfSection(first);
        if (!key) {
            answer = listNames(first, last, Line::Entry);
        } else if (const auto entry = findEntry(first, last, key); entry != last) {
            answer = entry->value;
        } else {
            SetLastError(ERROR_FILE_NOT_FOUND);
            answer = defaultText ? defaultText : u"";
            answer.resize(answer.find_last_not_of(u' ') + 1);
        }
    }
    // A list ends with a second zero.
    const std::size_t closing = std::min<std::size_t>(isList ? 2 : 1, capacity);
    const std::size_t length = std::min(answer.size(), capacity - closing);
    std::fill_n(std::copy_n(answer.begin(), length, text), closing, u'\0');
    return static_cast<DWORD>(length);
}

BOOL WritePrivateProfileStringW(LPCWSTR section, LPCWSTR key, LPCWSTR text, LPCWSTR file) {
    if (!section || !file)
        return failWith(ERROR_INVALID_PARAMETER);
    const std::u16string path = profilePath(file);
    const HostPath place = findHostPath(path);
    if (!place.folderExists)
        return failWith(place.path.empty() ? ERROR_INVALID_NAME : ERROR_PATH_NOT_FOUND);

    // Read, changed and put back in one piece, whoever else writes; a process that is killed leaves
    // the old file or the new one.
    const FolderLock lock(place.path);
    const HostPath host = findHostPath(path);
    Profile profile(host.path);
    change(profile, section, key, text);
    const std::string unfinished = host.path + ".~new";
    if (writeWhole(unfinished, profile.content(), host.path) && replaceEntry(unfinished, host.path))
        return TRUE;
    const DWORD code = GetLastError();
    unlink(unfinished.c_str());
    return failWith(code);
}
