// Answers the dialogs in which files and folders are chosen, in a person's place.
#pragma once

#include <windef.h>

#include <functional>
#include <string>

#pragma GCC visibility push(default)
namespace platform {

struct FileDialogCall {
    HWND owner;
    bool isSave;
    // Where it starts, and the name that it proposes.
    std::u16string folder;
    std::u16string name;
    std::u16string defaultExtension;
};
// Answers the chosen file, or an empty text for a cancelled dialog. Without a handler the dialog is
// shown.
void setFileDialogHandler(std::function<std::u16string(const FileDialogCall&)> handler);

struct FolderDialogCall {
    HWND owner;
    std::u16string title;
};
void setFolderDialogHandler(std::function<std::u16string(const FolderDialogCall&)> handler);

}  // namespace platform
#pragma GCC visibility pop
