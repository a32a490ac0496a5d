// Dialogs in which a file is chosen.
#include <commdlg.h>
#include <platform/file_dialogs.h>
#include <windows.h>

#include <QDir>
#include <QFileDialog>
#include <QFileInfo>
#include <QMessageBox>
#include <algorithm>

#include "files/paths.h"
#include "system/handler.h"
#include "ui/controls/text.h"
#include "ui/dialogs/toolkit_dialog.h"

namespace platform {
namespace {

Handler<std::u16string(const FileDialogCall&)> fileDialogHandler;
// Each thread reads the error of its own last dialog.
thread_local DWORD lastDialogError = 0;

std::u16string textOrEmpty(LPCWSTR text) {
    return text ? text : u"";
}

// Descriptions and patterns in turn, each ended by a zero, then an empty text.
QStringList readFilters(LPCWSTR filters) {
    QStringList result;
    while (filters && *filters) {
        // For "Text (*.txt)" with "*.txt;*.log", the lengths 12 and 11 plus two zeros move the
        // pointer by 25, to the next description or the final zero. The result is "Text (*.txt
        // *.log)".
        const std::u16string description = filters;
        const std::u16string patterns = filters + description.size() + 1;
        filters += description.size() + patterns.size() + 2;
        // Without a bracket indexOf() gives -1, for which left() keeps the whole description.
        QString shown = toQt(description);
        // A pattern that the description names already would be shown twice.
        shown = shown.left(shown.indexOf('(')).trimmed();
        result += shown + " (" + toQt(patterns).replace(';', ' ') + ")";
    }
    return result;
}

// A Qt file dialog that takes its settings from the program's request. prepare() has to come
// before the dialog runs, since accept() relies on the flags it keeps.
class FileDialog : public ToolkitDialogOf<QFileDialog> {
public:
    using ToolkitDialogOf::ToolkitDialogOf;

    void prepare(const OPENFILENAMEW& request, bool isSave) {
        flags_ = request.Flags;
        // Qt wants this option set before the dialog's other properties.
        setOption(DontUseNativeDialog);
        setAcceptMode(isSave ? AcceptSave : AcceptOpen);
        setFileMode(isSave ? AnyFile : ExistingFile);
        setOption(DontConfirmOverwrite, !(flags_ & OFN_OVERWRITEPROMPT));
        if (request.lpstrTitle)
            setWindowTitle(toQt(request.lpstrTitle));
        setNameFilters(readFilters(request.lpstrFilter));
        // The request counts filters from 1. With 0 or a number past the end, Qt's own choice
        // stays.
        if (request.nFilterIndex > 0 && request.nFilterIndex <= DWORD(nameFilters().size()))
            selectNameFilter(nameFilters()[request.nFilterIndex - 1]);
        if (request.lpstrDefExt)
            setDefaultSuffix(toQt(request.lpstrDefExt));
        const std::u16string folder = textOrEmpty(request.lpstrInitialDir);
        // A folder that is missing from the request or can't be found is replaced by the user's
        // home.
        const HostPath host = folder.empty() ? HostPath() : findHostPath(folder);
        setDirectory(host.exists ? QString::fromStdString(host.path) : QDir::homePath());
        // A pattern is no name to begin with.
        const QString name = toQt(textOrEmpty(request.lpstrFile));
        if (!name.contains('*'))
            selectFile(name);
    }

    std::u16string chosenPath() const {
        return pathFromHost(selectedFiles().value(0).toStdString());
    }

protected:
    void accept() override {
        const QFileInfo file(selectedFiles().value(0));
        // A file that doesn't exist yet can be written if its folder can.
        const bool isWritable =
            file.exists() ? file.isWritable() : QFileInfo(file.absolutePath()).isWritable();
        // Folders pass, because accepting one only opens it in the dialog. Returning without the
        // base class's accept() keeps the dialog open for another choice.
        if (acceptMode() == AcceptSave && flags_ & OFN_NOREADONLYRETURN && !file.isDir() &&
            !isWritable) {
            QMessageBox::warning(this, windowTitle(),
                                 tr("%1\nThis file can't be written.").arg(file.fileName()));
            return;
        }
        QFileDialog::accept();
    }

private:
    DWORD flags_ = 0;
};

const WindowClass fileDialogClass(
    u"FileDialog",
    [](Window& window, QWidget* parent) {
        return std::unique_ptr<Control>(new FileDialog(window, parent));
    },
    false);

BOOL fail(DWORD error) {
    lastDialogError = error;
    return FALSE;
}

BOOL returnPath(OPENFILENAMEW& request, const std::u16string& path) {
    // nMaxFile includes the ending zero: a path of 20 characters needs 21, so a buffer of 20 fails
    // and gets 21 as its first character.
    if (path.size() >= request.nMaxFile) {
        // The size that is needed.
        if (request.nMaxFile)
            request.lpstrFile[0] = static_cast<WCHAR>(path.size() + 1);
        return fail(FNERR_BUFFERTOOSMALL);
    }
    *std::copy(path.begin(), path.end(), request.lpstrFile) = 0;
    // In "C:\docs\a.txt" the last backslash is at 7, so the name starts at 8. Without a backslash,
    // npos + 1 wraps to 0, the start of the path.
    request.nFileOffset = static_cast<WORD>(path.rfind(u'\\') + 1);
    // The dot at 9 in that path puts the extension at 10. A dot before the name belongs to a
    // folder and counts as no extension, which gives 0.
    const std::size_t dot = path.rfind(u'.');
    request.nFileExtension =
        static_cast<WORD>(dot == path.npos || dot < request.nFileOffset ? 0 : dot + 1);
    return TRUE;
}

BOOL chooseFile(OPENFILENAMEW* request, bool isSave) {
    constexpr DWORD wrongSize = 1;
    // Cleared at the start, so that a cancelled dialog returns FALSE with error 0 and a program
    // can tell it from a failure.
    lastDialogError = 0;
    if (!request || request->lStructSize != sizeof *request || !request->lpstrFile)
        return fail(wrongSize);
    // A handler takes the place of the dialog. An empty path from it counts as cancelled, and
    // nFilterIndex keeps the program's value.
    if (const auto handler = fileDialogHandler.get()) {
        const std::u16string path =
            handler({request->hwndOwner, isSave, textOrEmpty(request->lpstrInitialDir),
                     request->lpstrFile, textOrEmpty(request->lpstrDefExt)});
        return !path.empty() && returnPath(*request, path);
    }
    std::u16string path;
    useDialog(fileDialogClass, request->hwndOwner, [&](Control& control) {
        auto& dialog = static_cast<FileDialog&>(control);
        dialog.prepare(*request, isSave);
        // When the user cancels, path stays empty and the request's filter index isn't touched.
        if (!runDialog(dialog, control.record.handle))
            return;
        path = dialog.chosenPath();
        // Back to counting from 1. If no filter is found, indexOf() gives -1 and the program gets
        // 0.
        request->nFilterIndex =
            static_cast<DWORD>(dialog.nameFilters().indexOf(dialog.selectedNameFilter()) + 1);
    });
    return !path.empty() && returnPath(*request, path);
}

}  // namespace

void setFileDialogHandler(std::function<std::u16string(const FileDialogCall&)> handler) {
    fileDialogHandler.set(std::move(handler));
}

}  // namespace platform

BOOL GetOpenFileNameW(OPENFILENAMEW* request) {
    return platform::chooseFile(request, false);
}

BOOL GetSaveFileNameW(OPENFILENAMEW* request) {
    return platform::chooseFile(request, true);
}

DWORD CommDlgExtendedError() {
    return platform::lastDialogError;
}
