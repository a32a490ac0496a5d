// Log files, to which many processes append at once: no text gets into another one.
#pragma once

#include <string>

void appendToLog(const std::u16string& path, std::u16string_view text);
// Keeps the file small: what is too long becomes the backup, in place of the last one.
void appendToLimitedLog(const std::u16string& path, const std::u16string& backupPath,
                        std::u16string_view text);
