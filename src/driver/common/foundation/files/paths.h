// Path texts, with either separator.
#pragma once

#include <windef.h>

#include <string>
#include <string_view>
#include <utility>

// Makes any name usable as one file name. Not reversible.
std::u16string escapeFileName(std::u16string_view name);

std::u16string unifyPathSeparators(std::u16string_view path, WCHAR separator);
std::u16string appendPathSeparator(std::u16string_view path, WCHAR separator);
std::pair<std::u16string, std::u16string> splitPathAtLastSeparator(std::u16string_view path,
                                                                   WCHAR separator);
std::u16string resolveRelativePath(std::u16string_view base, std::u16string_view relative);

// Whether a name from outside may become part of a path: no "..", no root, no drive.
bool isSafeRelativePath(std::u16string_view path);
