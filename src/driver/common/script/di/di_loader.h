#pragma once

#include "script/di/di_definition_set.h"

// Reads one format of descriptions. What is wrong in one is shown to the user, and false answered.
class DILoader {
public:
    virtual ~DILoader() = default;

    // The text is UTF-8.
    virtual bool loadText(DIDefinitionSet& definitions, const std::u16string& descriptionName,
                          std::string_view text) = 0;
    // The file of that name, with the loader's extension, in a folder of the shipped package.
    virtual bool load(DIDefinitionSet& definitions, const std::u16string& folder,
                      const std::u16string& descriptionName) = 0;
    virtual std::u16string extension() const = 0;
};
