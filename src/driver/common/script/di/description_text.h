#pragma once

#include "script/di/di_definition_set.h"

// Enters a text of a description: a "module::" reference to a component, a "call::" reference to a
// method, or a plain text.
void addDescribedText(DIDefinitionSet& definitions, std::string_view text,
                      std::u16string_view name);
