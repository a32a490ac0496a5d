#include "ui/window/loop.h"

#include <errhandlingapi.h>
#include <platform/person.h>
#include <sysinfoapi.h>
#include <winerror.h>

#include <QAbstractEventDispatcher>
#include <QCoreApplication>
#include <algorithm>
#include <deque>
#include <mutex>
#include <optional>

#include "ui/window/application.h"
#include "ui/window/registry.h"

namespace platform {
namespace {

std::mutex lock;
std::deque<MSG> posted;
int loops = 0;
// While a program asks for messages itself, they aren't delivered behind its back.
bool isPolling = false;

std::deque<std::function<void(HWND)>> dialogHandlers;

std::optional<MSG> takePosted(HWND window, UINT first, UINT last, bool remove) {
    std::lock_guard guard(lock);
    auto found = std::find_if(posted.begin(), posted.end(), [&](const MSG& message) {
        return (!window || message.hwnd == window) &&
               ((!first && !last) || (message.message >= first && message.message <= last));
    });
    if (found == posted.end())
        return std::nullopt;
    const MSG message = *found;
    if (remove)
        posted.erase(found);
    return message;
}

void deliverPosted() {
    if (isPolling)
        return;
    deleteDeadWindows();
    if (const auto message = takePosted(nullptr, 0, 0, true))
        DispatchMessageW(&*message);
}

// Each message has an event of its own in the toolkit's queue, so that input comes between them.
void wake() {
    if (QCoreApplication* application = QCoreApplication::instance())
        QMetaObject::invokeMethod(application, deliverPosted, Qt::QueuedConnection);
}

}  // namespace

ModalLoop::ModalLoop(HWND window) {
    // Between two events, before it waits for the next.
    if (++loops == 1)
        cleaning_ = QObject::connect(QAbstractEventDispatcher::instance(),
                                     &QAbstractEventDispatcher::aboutToBlock, deleteDeadWindows);
    if (!window || dialogHandlers.empty())
        return;
    const auto handler = std::move(dialogHandlers.front());
    dialogHandlers.pop_front();
    const auto work = [=] {
        // It gets the keyboard only now.
        letWindowsWork();
        handler(window);
    };
    QMetaObject::invokeMethod(QCoreApplication::instance(), work, Qt::QueuedConnection);
}

ModalLoop::~ModalLoop() {
    QObject::disconnect(cleaning_);
    --loops;
}

void whenDialogOpens(std::function<void(HWND)> function) {
    dialogHandlers.push_back(std::move(function));
}

void cleanUpWindows() {
    if (!hasWindows() || loops || ProcedureCall::depth())
        return;
    deleteDeadWindows();
    if (anyWindows())
        return;
    {
        std::lock_guard guard(lock);
        posted.clear();
    }
    endWindows();
}

}  // namespace platform

using namespace platform;

BOOL PostMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (!isLiving(window)) {
        SetLastError(ERROR_INVALID_WINDOW_HANDLE);
        return FALSE;
    }
    {
        std::lock_guard guard(lock);
        posted.push_back({window, message, wParam, lParam, 0, {}});
    }
    wake();
    return TRUE;
}

BOOL PeekMessageW(LPMSG message, HWND window, UINT first, UINT last, UINT remove) {
    if (!hasWindows())
        return FALSE;
    {
        // Nested calls come from procedures that the events run.
        const bool wasPolling = std::exchange(isPolling, true);
        ModalLoop mark;
        QCoreApplication::processEvents();
        isPolling = wasPolling;
    }
    deleteDeadWindows();
    const auto found = takePosted(window, first, last, remove & PM_REMOVE);
    std::size_t waiting;
    {
        std::lock_guard guard(lock);
        waiting = posted.size();
    }
    // Their events were used up above; a loop that comes later needs them.
    while (waiting--)
        wake();
    if (found)
        *message = *found;
    return found.has_value();
}

// Keys become characters where the toolkit's events become messages.
BOOL TranslateMessage(const MSG*) {
    return FALSE;
}

LRESULT DispatchMessageW(const MSG* message) {
    Window* window = Window::find(message->hwnd);
    return window ? window->send(message->message, message->wParam, message->lParam) : 0;
}
