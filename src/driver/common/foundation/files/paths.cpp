#include "foundation/files/paths.h"

#include "foundation/text/strings.h"

namespace {

constexpr std::u16string_view reservedInFileNames = u"\t\"*/:<>?\\|";

// "." and "..", and their longer forms: the system drops dots and blanks at the end of a name.
bool isOnlyDots(std::u16string_view name) {
    return name.find(u'.') != name.npos && name.find_first_not_of(u". ") == name.npos;
}

}  // namespace

std::u16string escapeFileName(std::u16string_view name) {
    constexpr std::u16string_view digits = u"0123456789ABCDEF";
    const bool onlyDots = isOnlyDots(name);
    std::u16string result;
    for (const WCHAR unit : name) {
        if (reservedInFileNames.find(unit) != reservedInFileNames.npos ||
            (onlyDots && unit == u'.')) {
            result += u'_';
            result += digits[unit >> 4];
            result += digits[unit & 15];
        } else {
            result += unit;
        }
    }
    return result;
}

std::u16string unifyPathSeparators(std::u16string_view path, WCHAR separator) {
    if (separator == u'\\')
        return replaceChar(path, u'/', separator);
    if (separator == u'/')
        return replaceChar(path, u'\\', separator);
    return std::u16string(path);
}

std::u16string appendPathSeparator(std::u16string_view path, WCHAR separator) {
    std::u16string result(path);
    if (!result.empty() && result.back() != separator)
        result += separator;
    return result;
}

std::pair<std::u16string, std::u16string> splitPathAtLastSeparator(std::u16string_view path,
                                                                   WCHAR separator) {
    const std::size_t last = path.rfind(separator);
    if (last == path.npos)
        return {std::u16string(path), {}};
    return {std::u16string(path.substr(0, last)), std::u16string(path.substr(last + 1))};
}

std::u16string resolveRelativePath(std::u16string_view base, std::u16string_view relative) {
    const auto separatorOf = [](std::u16string_view path) -> std::u16string_view {
        return path.find(u'/') != path.npos ? u"/" : u"\\";
    };
    const std::u16string_view separator = separatorOf(relative);
    if (relative.starts_with(separator))
        return std::u16string(relative.substr(1));

    WideStrings folders = splitString(base, separatorOf(base), true);
    for (std::u16string& element : splitString(relative, separator, true)) {
        if (element == u"..") {
            if (!folders.empty())
                folders.pop_back();
        } else if (element != u".") {
            folders.push_back(std::move(element));
        }
    }
    std::u16string result = joinStrings(folders, separator);
    if (relative.ends_with(separator))
        result += separator;
    return result;
}

bool isSafeRelativePath(std::u16string_view path) {
    // A colon names a drive or a stream, and a zero would end the path early.
    if (path.starts_with(u'/') || path.starts_with(u'\\') || path.find(u':') != path.npos ||
        path.find(u'\0') != path.npos)
        return false;
    for (const std::u16string& element : splitString(unifyPathSeparators(path, u'/'), u"/"))
        if (element != u"." && isOnlyDots(element))
            return false;
    return true;
}
