#pragma once

#include <string_view>

// Passwords, keys and codes: nothing that is written or shown holds their values. Names are
// compared exactly.
bool isSecretValuedFeature(std::u16string_view name);
