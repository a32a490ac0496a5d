/*
 * Parses a condition into a binary tree and evaluates it against the settings. Each constructor
 * call drops spaces and one enclosing pair of parentheses, then splits at the first operator
 * outside parentheses and hands both halves to new nodes. Text without such an operator becomes a
 * single test.
 */
#include "shortcut/pictures/machine_image/image_condition.h"

namespace {

// The first character outside parentheses that the predicate picks, counting one that closes them
// as outside.
template <class Predicate>
std::size_t findOutside(const std::u16string& text, Predicate predicate) {
    int depth = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        depth += (text[i] == u'(') - (text[i] == u')');
        if (depth == 0 && predicate(text[i]))
            return i;
    }
    return text.npos;
}

}  // namespace

ImageCondition::ImageCondition(std::u16string text) {
    std::erase(text, u' ');
    // The pair encloses the whole text if the first character outside is the last one.
    // "(a-1)&(b-1)" gets outside at its first closing parenthesis and stays as it is.
    if (text.starts_with(u'(') && text.size() > 1 &&
        findOutside(text, [](char16_t) { return true; }) == text.size() - 1)
        text = text.substr(1, text.size() - 2);
    // Splitting at the first operator groups to the right: "a-1&b-1|c-1" means a-1 and either of
    // the others, so it fails when a-1 does.
    const std::size_t position = findOutside(
        text, [](char16_t character) { return character == u'&' || character == u'|'; });
    if (position != text.npos) {
        operator_ = text[position];
        left_ = std::make_unique<ImageCondition>(text.substr(0, position));
        right_ = std::make_unique<ImageCondition>(text.substr(position + 1));
    } else if (const std::size_t separator = text.find(u'-'); separator != text.npos) {
        // The first hyphen separates, so a value may contain more of them: "x-y-z" tests x for
        // "y-z".
        name_ = text.substr(0, separator);
        value_ = text.substr(separator + 1);
    }
}

bool ImageCondition::evaluate(const Settings& settings) const {
    if (operator_ == u'&')
        return left_->evaluate(settings) && right_->evaluate(settings);
    if (operator_ == u'|')
        return left_->evaluate(settings) || right_->evaluate(settings);
    const auto setting = settings.find(name_);
    // A setting that is absent fails the test, even one for "off".
    return setting != settings.end() && setting->second == value_;
}
