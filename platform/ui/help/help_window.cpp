// The window that shows help pages.
#include <htmlhelp.h>

#include <QCloseEvent>
#include <QKeyEvent>
#include <QTextBrowser>
#include <QToolBar>
#include <QVBoxLayout>

#include "files/paths.h"
#include "text/utf.h"
#include "ui/controls/text.h"
#include "ui/dialogs/toolkit_dialog.h"
#include "ui/gdi/surface.h"
#include "ui/help/help_file.h"
#include "ui/window/control.h"

namespace platform {
namespace {

class PageBrowser : public QTextBrowser {
public:
    using QTextBrowser::QTextBrowser;

    // Null until the first showPage; links and pictures of the page are read from it too.
    std::unique_ptr<HelpFile> file;

protected:
    QVariant loadResource(int type, const QUrl& name) override {
        if (!file || !name.isRelative())
            return {};
        // path() leaves out the part behind a #, so "/a.htm#b" reads "/a.htm". A missing page
        // becomes a message, while a missing picture or style sheet stays empty.
        const QByteArray contents = file->read(name.path().toStdString());
        return type == QTextDocument::HtmlResource && contents.isEmpty()
                   ? QVariant(tr("The page \"%1\" isn't in the help file.").arg(name.path()))
                   : QVariant(contents);
    }
};

class HelpWindow : public ToolkitDialogOf<QWidget> {
public:
    // The browser is made without a parent; adding it to the layout below gives it to this window,
    // which then deletes it.
    HelpWindow(Window& owner, QWidget* parent)
        : ToolkitDialogOf(owner, parent), pages_(new PageBrowser) {
        // Makes it a window of its own although it has a parent.
        setWindowFlags(Qt::Window);
        setFont(fontOf(dialogFont()));
        pages_->setOpenExternalLinks(true);
        auto* tools = new QToolBar;
        // A tool starts disabled and then follows the browser's signal, so it can be used just
        // while there is a page to go to.
        const auto addTool = [&](const QString& text, auto action, auto signal) {
            QAction* tool = tools->addAction(text, pages_, action);
            tool->setEnabled(false);
            connect(pages_, signal, tool, &QAction::setEnabled);
        };
        addTool(tr("Back"), &QTextBrowser::backward, &QTextBrowser::backwardAvailable);
        addTool(tr("Forward"), &QTextBrowser::forward, &QTextBrowser::forwardAvailable);
        auto* layout = new QVBoxLayout(this);
        layout->setContentsMargins({});
        layout->setSpacing(0);
        layout->addWidget(tools);
        layout->addWidget(pages_);
        // The title is known once the page is loaded. It goes into the record as well, so both
        // hold the same text.
        connect(pages_, &QTextBrowser::sourceChanged, this, [this] {
            const QString title = pages_->documentTitle();
            setWindowTitle(title.isEmpty() ? tr("Help") : title);
            record.text = windowTitle().toStdU16String();
        });
        constexpr QSize size(560, 520);
        resize(size);
    }

    void showPage(std::unique_ptr<HelpFile> file, const std::string& page) {
        // Has to come before setSource, which reads the page through loadResource from this file.
        pages_->file = std::move(file);
        pages_->clearHistory();
        const QUrl address(QString::fromStdString(page.starts_with('/') ? page : "/" + page));
        // The same name can stand for a page of another file.
        pages_->setSource({});
        // Naming the type makes the page HTML whatever its name ends with.
        pages_->setSource(address, QTextDocument::HtmlResource);
        // Takes the empty page from above out of the history, so that Back doesn't lead to it.
        pages_->clearHistory();
    }

protected:
    void closeEvent(QCloseEvent* event) override {
        // The widget doesn't close by itself: the request is posted as WM_CLOSE, and the window
        // stays until that message is handled. Escape comes this way too, through close().
        event->ignore();
        PostMessageW(record.handle, WM_CLOSE, 0, 0);
    }

    void keyPressEvent(QKeyEvent* event) override {
        if (event->matches(QKeySequence::Cancel))
            close();
        else
            ToolkitDialogOf::keyPressEvent(event);
    }

private:
    PageBrowser* pages_;
};

// Its address marks the help windows: findHelpWindow compares it, and the cast in HtmlHelpW relies
// on this class making a HelpWindow.
const WindowClass helpWindowClass(
    u"HelpWindow",
    [](Window& window, QWidget* parent) {
        return std::unique_ptr<Control>(new HelpWindow(window, parent));
    },
    false);

// Each window has one help window, which shows what was asked for last.
Window* findHelpWindow(HWND owner) {
    // A control inside a window counts as its top-level window, so all controls of one window
    // share its help window. Calls without an owner share the one that has no parent.
    Window* const owning = owner ? Window::find(owner) : nullptr;
    for (Window* window : Window::topLevels())
        if (&window->windowClass == &helpWindowClass &&
            window->parent == (owning ? &owning->topLevel() : nullptr))
            return window;
    return openToolkitWindow(helpWindowClass, owner);
}

}  // namespace
}  // namespace platform

HWND HtmlHelpW(HWND owner, LPCWSTR file, UINT command, DWORD_PTR) {
    using namespace platform;
    const std::u16string_view place = file ? file : u"";
    // Splits "help.chm::/page.htm" at 8: the file is "help.chm", and the page starts two places
    // further, at "/page.htm". Without the separator the call fails.
    const std::size_t separator = place.find(u"::");
    if (command != HH_DISPLAY_TOPIC || separator == place.npos)
        return nullptr;
    const HostPath path = findHostPath(place.substr(0, separator));
    // The file is opened before a window is looked for, so one that can't be read neither opens an
    // empty window nor changes the page already shown.
    auto helpFile = path.exists ? HelpFile::open(path.path) : nullptr;
    const Window* window = helpFile ? findHelpWindow(owner) : nullptr;
    if (!window)
        return nullptr;
    static_cast<HelpWindow&>(*window->control)
        .showPage(std::move(helpFile), toUtf8(place.substr(separator + 2)));
    ShowWindow(window->handle, SW_SHOWNORMAL);
    window->control->widget().activateWindow();
    return window->handle;
}
