#include "files/wildcards.h"

#include "text/fold_name.h"

namespace platform {

bool matchesPattern(std::u16string_view name, std::u16string_view pattern) {
    if (pattern == u"*.*")
        return true;
    // Only the last "*" is ever reconsidered: what came before it has found its place.
    std::size_t at = 0, in = 0;
    std::size_t star = pattern.npos, starAt = 0;
    while (at < name.size()) {
        if (in < pattern.size() && pattern[in] == u'*') {
            star = in++;
            starAt = at;
        } else if (in < pattern.size() &&
                   (pattern[in] == u'?' || foldCharacter(pattern[in]) == foldCharacter(name[at]))) {
            ++in;
            ++at;
        } else if (star != pattern.npos) {
            in = star + 1;
            at = ++starAt;
        } else {
            return false;
        }
    }
    return pattern.find_first_not_of(u'*', in) == pattern.npos;
}

}  // namespace platform
