#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

// An ini file as text, with values of any length. Sections and keys are found without regard to
// case.
class IniText {
public:
    explicit IniText(std::u16string_view text);
    std::optional<std::u16string> find(const std::u16string& section,
                                       const std::u16string& key) const;

private:
    using Values = std::map<std::u16string, std::u16string>;
    std::map<std::u16string, Values> sections_;
};
