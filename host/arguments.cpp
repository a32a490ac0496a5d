#include "arguments.h"

#include <algorithm>
#include <utility>

#include "errors.h"
#include "foundation/text/text_conversion.h"

namespace {

void refuseOption(const std::u16string& word) {
    if (word.starts_with(u"--"))
        throw UsageError("unknown option " + wideToUtf8(word));
}

}  // namespace

std::optional<std::u16string> Arguments::takeOption(std::string_view name) {
    auto option = std::find(words_.begin(), words_.end(), u"--" + utf8ToWide(name));
    if (option == words_.end())
        return std::nullopt;
    if (option + 1 == words_.end() || option[1].empty())
        throw UsageError("--" + std::string(name) + " needs a value");
    std::u16string value = std::move(option[1]);
    words_.erase(option, option + 2);
    return value;
}

bool Arguments::takeFlag(std::string_view name) {
    return std::erase(words_, u"--" + utf8ToWide(name)) > 0;
}

std::u16string Arguments::take(std::string_view what) {
    if (words_.empty())
        throw UsageError(std::string(what) + " is missing");
    refuseOption(words_.front());
    std::u16string word = std::move(words_.front());
    words_.erase(words_.begin());
    return word;
}

std::vector<std::u16string> Arguments::takeRest() {
    std::for_each(words_.begin(), words_.end(), refuseOption);
    return std::exchange(words_, {});
}

void Arguments::finish() const {
    if (words_.empty())
        return;
    refuseOption(words_.front());
    throw UsageError("unexpected " + wideToUtf8(words_.front()));
}
