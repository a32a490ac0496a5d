#pragma once

#include <string>

// The description of one model, "Generated", with items of the usual mix and rules between them.
std::string generateDescription(int itemCount);

// Filters of every kind for that model.
std::string generateActionDescription(int itemCount);
