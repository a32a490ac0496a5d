#include "ui/window/application.h"

#include <errhandlingapi.h>
#include <winerror.h>

#include <QApplication>
#include <QThread>
#include <atomic>
#include <clocale>
#include <cstdio>
#include <memory>
#include <mutex>
#include <string>
#include <utility>

#include "modules/notices.h"
#include "system/last_error.h"
#include "ui/sheet/page.h"
#include "ui/window/hooks.h"
#include "ui/window/registry.h"
#include "ui/window/spoken_names.h"
#include "ui/window/style.h"

namespace platform {
namespace {

std::mutex lock;
QApplication* ownApplication = nullptr;
// Its address names the thread.
thread_local char threadMark;
// Null while no thread has windows.
std::atomic<const char*> windowThread = nullptr;

// That the program's first thread should have the windows is advice which a module can't follow.
void dropMessage(QtMsgType, const QMessageLogContext&, const QString&) {}

// The toolkit ends the process when it reaches no display, unless it has another one to fall back
// to. That one shows nothing, so only who asked for it gets it.
QApplication* startApplication() {
    static char program[] = "program", option[] = "-platform", displays[] = "xcb;offscreen";
    static char* arguments[] = {program, option, displays, nullptr};
    const bool isChosen = qEnvironmentVariableIsSet("QT_QPA_PLATFORM");
    static int count;
    count = isChosen ? 1 : 3;
    arguments[1] = isChosen ? nullptr : option;

    // The toolkit would give the process the user's locale; numbers are read and written without
    // it.
    const std::string locale = std::setlocale(LC_ALL, nullptr);
    const QtMessageHandler messages = qInstallMessageHandler(dropMessage);
    auto application = std::make_unique<QApplication>(count, arguments);
    qInstallMessageHandler(messages);
    std::setlocale(LC_ALL, locale.c_str());
    if (!isChosen && QGuiApplication::platformName() == QLatin1String("offscreen")) {
        std::fprintf(stderr, "No display can be reached: windows can't be shown.\n");
        return nullptr;
    }
    QApplication::setQuitOnLastWindowClosed(false);
    SheetStyle::install();
    return application.release();
}

// A module that is unloaded leaves none of its functions behind.
void forgetFunctions(const std::function<bool(const void*)>& isGone) {
    resetProcedures(isGone);
    SheetPage::resetProcedures(isGone);
    removeHooks(isGone);
}

}  // namespace

bool startWindows() {
    std::lock_guard guard(lock);
    if (windowThread)
        return hasWindows() || failWith(ERROR_BUSY);
    if (QCoreApplication* host = QCoreApplication::instance()) {
        // The program's own.
        if (!qobject_cast<QApplication*>(host))
            return failWith(ERROR_NOT_SUPPORTED);
        if (host->thread() != QThread::currentThread())
            return failWith(ERROR_BUSY);
    } else {
        ownApplication = startApplication();
        if (!ownApplication)
            return failWith(ERROR_REQUIRES_INTERACTIVE_WINDOWSTATION);
    }
    nameControlsForReaders();
    setUnloadListener(forgetFunctions);
    windowThread = &threadMark;
    return true;
}

bool hasWindows() {
    return windowThread.load(std::memory_order_relaxed) == &threadMark;
}

void endWindows() {
    std::lock_guard guard(lock);
    delete std::exchange(ownApplication, nullptr);
    windowThread = nullptr;
}

bool runOnWindowThread(const std::function<void()>& function) {
    if (hasWindows()) {
        function();
        return true;
    }
    QCoreApplication* application = QCoreApplication::instance();
    return application &&
           QMetaObject::invokeMethod(application, function, Qt::BlockingQueuedConnection);
}

}  // namespace platform
