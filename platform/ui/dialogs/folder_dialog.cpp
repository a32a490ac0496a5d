// The dialog in which a folder is chosen.
#include <platform/file_dialogs.h>
#include <shlobj.h>

#include <QDialogButtonBox>
#include <QDir>
#include <QFileSystemModel>
#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QTreeView>
#include <QVBoxLayout>
#include <algorithm>
#include <cstring>

#include "files/paths.h"
#include "system/handler.h"
#include "ui/controls/text.h"
#include "ui/dialogs/toolkit_dialog.h"

// Holds the path of a folder, ended by a zero.
struct ITEMIDLIST {
    // Declared with one element, but makePlace allocates room for the whole path, so a place can't
    // be copied by value.
    WCHAR path[1];
};

namespace platform {
namespace {

// When one is set, chooseFolder asks it and opens no window.
Handler<std::u16string(const FolderDialogCall&)> folderDialogHandler;

// Places come from CoTaskMemAlloc and must go back through CoTaskMemFree, not delete.
struct FreePlace {
    void operator()(ITEMIDLIST* place) const { CoTaskMemFree(place); }
};
using UniquePlace = std::unique_ptr<ITEMIDLIST, FreePlace>;

// The size counts the ending zero: a path of 4 units takes (4 + 1) * 2 = 10 bytes. If the
// allocation fails, the result is null and nothing is copied.
UniquePlace makePlace(const std::u16string& path) {
    const std::size_t size = (path.size() + 1) * sizeof(WCHAR);
    UniquePlace place(static_cast<ITEMIDLIST*>(CoTaskMemAlloc(size)));
    if (place)
        std::memcpy(place->path, path.c_str(), size);
    return place;
}

// A tree of folders with a title, a status line and OK and Cancel. begin ties it to a program's
// request; from then on the request's callback hears of each change of the current folder.
class FolderDialog : public ToolkitDialogOf<QDialog> {
public:
    FolderDialog(Window& owner, QWidget* parent)
        : ToolkitDialogOf(owner, parent),
          title_(new QLabel),
          status_(new QLabel),
          tree_(new QTreeView),
          buttons_(new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel)) {
        setWindowTitle(tr("Select a folder"));
        status_->setTextFormat(Qt::PlainText);
        title_->setTextFormat(Qt::PlainText);
        title_->setWordWrap(true);
        folders_.setFilter(QDir::Dirs | QDir::NoDotAndDotDot);
        folders_.setRootPath("/");
        folders_.sort(0);
        tree_->setModel(&folders_);
        tree_->setHeaderHidden(true);
        // Column 0 holds the name; size, type and date are hidden.
        for (int column = 1; column < folders_.columnCount(); ++column)
            tree_->hideColumn(column);
        auto* layout = new QVBoxLayout(this);
        layout->addWidget(title_);
        layout->addWidget(status_);
        layout->addWidget(tree_);
        layout->addWidget(buttons_);
        constexpr QSize size(340, 400);
        resize(size);
        // accept and reject both emit finished, which is what ends the loop in runDialog.
        connect(buttons_, &QDialogButtonBox::accepted, this, &QDialog::accept);
        connect(buttons_, &QDialogButtonBox::rejected, this, &QDialog::reject);
        // setModel gives the tree a new selection model, so this connection has to come after it.
        connect(tree_->selectionModel(), &QItemSelectionModel::currentChanged, this,
                [this] { tellSelection(); });
    }

    // Programs change the status line by sending a message to the window; other messages go on to
    // the base class.
    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == BFFM_SETSTATUSTEXTW) {
            status_->setText(toQt(lParam));
            return 0;
        }
        return ToolkitDialogOf::answer(message, wParam, lParam);
    }

    // The home folder is chosen at first.
    void begin(const BROWSEINFOW& request) {
        // Only the address is kept, so the request must outlive the dialog's use. chooseFolder
        // holds it for that long.
        request_ = &request;
        title_->setText(toQt(request.lpszTitle));
        status_->setVisible(request.ulFlags & BIF_STATUSTEXT);
        // Sent before a folder is selected, so that the callback hears of the start before the
        // first BFFM_SELCHANGED.
        tell(BFFM_INITIALIZED, 0);
        const QModelIndex home = folders_.index(QDir::homePath());
        tree_->setCurrentIndex(home);
        tree_->scrollTo(home);
    }
    // Empty when no folder is current, which chooseFolder's caller takes as no choice.
    std::u16string chosenPath() const {
        const QString path = folders_.filePath(tree_->currentIndex());
        return path.isEmpty() ? std::u16string() : pathFromHost(path.toStdString());
    }

private:
    void tell(UINT message, LPARAM parameter) {
        if (request_ && request_->lpfn)
            request_->lpfn(record.handle, message, parameter, request_->lParam);
    }
    // The place is freed on return, so a callback that wants the path later must copy it. Without
    // a current folder it holds just the ending zero.
    void tellSelection() {
        const UniquePlace place = makePlace(chosenPath());
        buttons_->button(QDialogButtonBox::Ok)->setEnabled(tree_->currentIndex().isValid());
        tell(BFFM_SELCHANGED, reinterpret_cast<LPARAM>(place.get()));
    }

    QFileSystemModel folders_;
    // The layout makes the dialog the parent of these widgets, so Qt deletes them with it.
    QLabel* title_;
    QLabel* status_;
    QTreeView* tree_;
    QDialogButtonBox* buttons_;
    // Null until begin; tell does nothing before that.
    const BROWSEINFOW* request_ = nullptr;
};

// The factory makes a FolderDialog and nothing else, on which the static_cast in chooseFolder
// relies.
const WindowClass folderDialogClass(
    u"FolderDialog",
    [](Window& window, QWidget* parent) {
        return std::unique_ptr<Control>(new FolderDialog(window, parent));
    },
    false);

// An empty result stands for a cancelled dialog as well as for a window that couldn't be made.
std::u16string chooseFolder(const BROWSEINFOW& request) {
    if (const auto handler = folderDialogHandler.get())
        return handler({request.hwndOwner, request.lpszTitle ? request.lpszTitle : u""});
    std::u16string path;
    useDialog(folderDialogClass, request.hwndOwner, [&](Control& control) {
        auto& dialog = static_cast<FolderDialog&>(control);
        dialog.begin(request);
        // The path has to be read in here, since useDialog destroys the dialog once the function
        // returns.
        if (runDialog(dialog, control.record.handle))
            path = dialog.chosenPath();
    });
    return path;
}

}  // namespace

void setFolderDialogHandler(std::function<std::u16string(const FolderDialogCall&)> handler) {
    folderDialogHandler.set(std::move(handler));
}

}  // namespace platform

// The caller owns the result and frees it with CoTaskMemFree. Null means that nothing was chosen.
ITEMIDLIST* SHBrowseForFolderW(BROWSEINFOW* request) {
    if (!request)
        return nullptr;
    const std::u16string path = platform::chooseFolder(*request);
    if (path.empty())
        return nullptr;
    // For "C:\Users\me" the last backslash is at 8, so the name is "me". Without a backslash rfind
    // gives npos, npos + 1 is 0, and the whole path is the name.
    const std::u16string name = path.substr(path.rfind(u'\\') + 1);
    // The strict comparison leaves room for the zero; for a longer name the program's buffer stays
    // as it was.
    if (request->pszDisplayName && name.size() < MAX_PATH)
        *std::copy(name.begin(), name.end(), request->pszDisplayName) = 0;
    return platform::makePlace(path).release();
}

// The program's buffer is taken to hold MAX_PATH units, so a path has to be shorter than that to
// fit with its zero. An empty path fails too, and on failure the buffer isn't written.
BOOL SHGetPathFromIDListW(const ITEMIDLIST* place, LPWSTR path) {
    if (!place || !path)
        return FALSE;
    const std::u16string_view text = place->path;
    if (text.empty() || text.size() >= MAX_PATH)
        return FALSE;
    *std::copy(text.begin(), text.end(), path) = 0;
    return TRUE;
}
