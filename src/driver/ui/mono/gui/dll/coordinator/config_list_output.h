#pragma once

#include <string>

// Turns the rows of a configuration list into the content of a control.
class ConfigListOutput {
public:
    virtual ~ConfigListOutput() = default;
    virtual void clear() = 0;
    // `path` holds the keys of the row's ancestors, each preceded by "/"; the first row has none.
    virtual void add(const std::u16string& path, const std::u16string& key,
                     const std::u16string& text) = 0;
    // All rows are there.
    virtual void finish() = 0;
};
