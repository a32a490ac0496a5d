#pragma once

#include <map>
#include <memory>
#include <string>

// What the settings must be for a part or an arrow of the machine's picture:
// "duplex-on&staple-off".
// "&" and "|" count the same and group to the right, unless parentheses group them otherwise.
class ImageCondition {
public:
    using Settings = std::map<std::u16string, std::u16string>;

    explicit ImageCondition(std::u16string text);
    bool evaluate(const Settings& settings) const;

private:
    std::unique_ptr<ImageCondition> left_;
    std::unique_ptr<ImageCondition> right_;
    // 0 for a single test.
    char16_t operator_ = 0;
    std::u16string name_;
    std::u16string value_;
};
