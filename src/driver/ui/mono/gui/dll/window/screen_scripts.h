#pragma once

#include <string>

class ScreenContext;

// Runs the Lua script at a resource URI for a screen; its errors are shown. Any other text runs
// nothing.
void runScreenScript(const ScreenContext& screen, const std::u16string& uri);
