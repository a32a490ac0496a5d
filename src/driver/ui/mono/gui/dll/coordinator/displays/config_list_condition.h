#pragma once

#include <optional>
#include <string>

class Application;

// When an entry of a configuration list is shown: "item==value", "item!=value", "exist(item)" or
// "notexist(item)".
class ConfigListCondition {
public:
    // None for any other text.
    static std::optional<ConfigListCondition> parse(const std::u16string& text);
    // A comparison with an unknown item holds.
    bool holds(Application& application) const;

private:
    std::u16string itemName_;
    std::u16string value_;
    bool isEqual_ = false;
    // Empty for a comparison.
    std::u16string function_;
};
