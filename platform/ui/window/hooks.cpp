/*
 * Keeps the list of hooks and calls them around the messages of their thread. Setting and removing
 * change the list under a lock; callProcedureHooks and callMouseHooks run the newest matching
 * hook, and older ones run only when it calls CallNextHookEx with its handle. A hook procedure
 * runs without the lock, so it can call these functions itself.
 */
#include "ui/window/hooks.h"

#include <errhandlingapi.h>
#include <processthreadsapi.h>
#include <winerror.h>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <vector>

namespace platform {
namespace {

struct Hook {
    HHOOK handle;
    int kind;
    HOOKPROC procedure;
    DWORD thread;
};

std::mutex lock;
// The last one that was set is called first.
std::vector<Hook> hooks;
// Read without the lock at each message.
std::atomic<bool> anyHooks = false;
ULONG_PTR lastHandle = 0;

// The thread's first hook of the kind that comes after the one that runs.
Hook nextHook(int kind, HHOOK after) {
    std::lock_guard guard(lock);
    auto hook = hooks.begin();
    if (after)
        hook = std::find_if(hooks.begin(), hooks.end(),
                            [&](const Hook& other) { return other.handle == after; });
    // The chain goes on with the kind of the hook that runs, since CallNextHookEx passes 0. With
    // mouse hook C, B of the other kind and mouse hook A, the search after C starts at B and finds
    // A. A handle no longer in the list leaves the search at the end, and an empty Hook comes
    // back.
    if (after && hook != hooks.end())
        kind = hook++->kind;
    const DWORD thread = GetCurrentThreadId();
    hook = std::find_if(hook, hooks.end(), [&](const Hook& other) {
        return other.kind == kind && other.thread == thread;
    });
    return hook == hooks.end() ? Hook{} : *hook;
}

}  // namespace

void callProcedureHooks(const CWPRETSTRUCT& message) {
    if (!anyHooks)
        return;
    if (const Hook hook = nextHook(WH_CALLWNDPROCRET, nullptr); hook.procedure)
        hook.procedure(HC_ACTION, TRUE, reinterpret_cast<LPARAM>(&message));
}

bool callMouseHooks(UINT message, const MOUSEHOOKSTRUCTEX& record) {
    const Hook hook = nextHook(WH_MOUSE, nullptr);
    return hook.procedure &&
           hook.procedure(HC_ACTION, message, reinterpret_cast<LPARAM>(&record)) != 0;
}

void removeHooks(const std::function<bool(const void*)>& isGone) {
    // isGone runs under the lock and so must not set or remove hooks.
    std::lock_guard guard(lock);
    std::erase_if(hooks, [&](const Hook& hook) {
        return isGone(reinterpret_cast<const void*>(hook.procedure));
    });
    anyHooks = !hooks.empty();
}

}  // namespace platform

using namespace platform;

HHOOK SetWindowsHookExW(int kind, HOOKPROC procedure, HINSTANCE, DWORD thread) {
    if (!procedure || (kind != WH_MOUSE && kind != WH_CALLWNDPROCRET)) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    std::lock_guard guard(lock);
    // Counting starts at 1, so null stays free for failure.
    const auto handle = reinterpret_cast<HHOOK>(++lastHandle);
    hooks.insert(hooks.begin(), {handle, kind, procedure, thread});
    anyHooks = true;
    return handle;
}

BOOL UnhookWindowsHookEx(HHOOK handle) {
    std::lock_guard guard(lock);
    const auto removed =
        std::erase_if(hooks, [&](const Hook& hook) { return hook.handle == handle; });
    anyHooks = !hooks.empty();
    if (removed)
        return TRUE;
    SetLastError(ERROR_INVALID_HANDLE);
    return FALSE;
}

LRESULT CallNextHookEx(HHOOK handle, int code, WPARAM wParam, LPARAM lParam) {
    const Hook hook = handle ? nextHook(0, handle) : Hook{};
    return hook.procedure ? hook.procedure(code, wParam, lParam) : 0;
}
