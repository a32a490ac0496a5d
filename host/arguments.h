#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The words behind a command's name. A command takes what it knows; what is left over, or missing,
// is a usage error.
class Arguments {
public:
    explicit Arguments(std::vector<std::u16string> words) : words_(std::move(words)) {}

    // The word behind "--<name>". Take options first: the rest is then told by its place alone.
    std::optional<std::u16string> takeOption(std::string_view name);
    bool takeFlag(std::string_view name);
    // `what` names the missing word, as in the usage text.
    std::u16string take(std::string_view what);
    std::vector<std::u16string> takeRest();
    void finish() const;

private:
    std::vector<std::u16string> words_;
};
