#include "script/di/type_pattern.h"

TypePattern::TypePattern(std::u16string_view pattern) : literal_(pattern) {
    if (literal_.ends_with(u".*")) {
        literal_.remove_suffix(2);
        isPrefix_ = true;
    }
    if (literal_.find_first_of(u"\\^$.|?*+()[]{}") != literal_.npos)
        regex_.emplace(pattern);
}

bool TypePattern::matches(std::u16string_view typeName) const {
    if (regex_)
        return regex_->matches(typeName);
    return isPrefix_ ? typeName.starts_with(literal_) : typeName == literal_;
}
