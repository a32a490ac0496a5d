// Items as a description of a model has them.
#pragma once

#include <string>
#include <vector>

// The first option is the default.
inline std::string pickOne(const std::string& name, const std::vector<std::string>& options,
                           const std::string& category = "feature") {
    std::string text = "<item name='" + name + "' category='" + category +
                       "' type='pickone' default='" + options.front() + "'>";
    for (const std::string& option : options)
        text += "<pickone name='" + option + "'/>";
    return text + "</item>";
}
