// Files that the command line names. Each operation throws what went wrong.
#pragma once

#include <windef.h>

#include <string>
#include <vector>

std::vector<BYTE> readFile(const std::u16string& name);
void writeFile(const std::u16string& name, const std::vector<BYTE>& bytes);
