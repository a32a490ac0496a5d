#pragma once

#include <windef.h>

#include <string>

enum class FileDialogMode { Open, Save };

// Has the user choose a file. Empty when they don't. The name is proposed without its extension;
// without a folder the dialog opens on the desktop.
std::u16string showFileDialog(FileDialogMode mode, HWND owner,
                              const std::u16string& filterDescription,
                              const std::u16string& defaultName, const std::u16string& extension,
                              const std::u16string& initialFolder);
