#pragma once

#include <memory>
#include <string>

class ScreenContext;

// Runs the Lua script at a resource URI for a screen, and shows its errors. Any other text runs
// nothing.
void runScreenScript(std::shared_ptr<ScreenContext> screen, const std::u16string& uri);
