/*
 * Shows the system's dialog for opening or saving a file and returns the chosen path, or an empty
 * text on cancel or failure. The structure only points to the texts prepared before it, so they
 * must live until the dialog has closed.
 */
#include "window/file_dialog.h"

#include <commdlg.h>
#include <shlobj.h>
#include <windows.h>

#include <algorithm>
#include <array>

namespace {

// A longer name isn't shortened: the pattern is proposed in its place.
constexpr std::size_t longestName = 255;

std::u16string getDesktopFolder() {
    std::array<WCHAR, MAX_PATH> path{};
    return SHGetSpecialFolderPathW(nullptr, path.data(), CSIDL_DESKTOP, FALSE) ? path.data() : u"";
}

}  // namespace

std::u16string showFileDialog(FileDialogMode mode, HWND owner,
                              const std::u16string& filterDescription,
                              const std::u16string& defaultName, const std::u16string& extension,
                              const std::u16string& initialFolder) {
    // Leading dots are dropped, so ".txt" and "txt" both give "txt". An extension of nothing but
    // dots gives an empty ending.
    const std::u16string ending =
        extension.substr(std::min(extension.find_first_not_of(u'.'), extension.size()));
    const std::u16string pattern = u"*." + ending;
    const bool hasName = !defaultName.empty() && defaultName.size() <= longestName;
    const std::u16string proposal = hasName ? defaultName + u"." + ending : pattern;
    const std::u16string folder = initialFolder.empty() ? getDesktopFolder() : initialFolder;
    // Pairs of zero-terminated texts; an empty text ends them.
    const std::u16string filter = filterDescription + u'\0' + pattern + u'\0';

    std::array<WCHAR, 2048> file{};
    // The last element stays zero, so even a cut proposal is terminated. The dialog writes its
    // answer into the same buffer.
    std::copy_n(proposal.begin(), std::min(proposal.size(), file.size() - 1), file.begin());

    OPENFILENAMEW dialog{};
    dialog.lStructSize = sizeof(dialog);
    dialog.hwndOwner = owner;
    // The string's own terminator is the empty text that ends the list.
    dialog.lpstrFilter = filter.c_str();
    dialog.nFilterIndex = 1;
    dialog.lpstrFile = file.data();
    dialog.nMaxFile = static_cast<DWORD>(file.size());
    dialog.lpstrInitialDir = folder.c_str();
    dialog.lpstrDefExt = ending.c_str();
    // Browsing would otherwise change the current directory of the whole process.
    dialog.Flags = OFN_HIDEREADONLY | OFN_NOCHANGEDIR;
    BOOL confirmed = FALSE;
    if (mode == FileDialogMode::Open) {
        dialog.Flags |= OFN_PATHMUSTEXIST | OFN_FILEMUSTEXIST;
        confirmed = GetOpenFileNameW(&dialog);
    } else {
        dialog.Flags |= OFN_OVERWRITEPROMPT | OFN_NOREADONLYRETURN;
        confirmed = GetSaveFileNameW(&dialog);
    }
    return confirmed ? file.data() : u"";
}
