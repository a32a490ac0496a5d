// Owners for what drawing takes.
#pragma once

#include <wingdi.h>
#include <winuser.h>

#include <memory>
#include <type_traits>

struct GdiDeleter {
    void operator()(void* object) const { DeleteObject(static_cast<HGDIOBJ>(object)); }
};
template <class Handle>
using UniqueGdiObject = std::unique_ptr<std::remove_pointer_t<Handle>, GdiDeleter>;
using UniqueBitmap = UniqueGdiObject<HBITMAP>;

// A window's device context, for measuring and for making bitmaps like it.
class WindowContext {
public:
    explicit WindowContext(HWND window) : window_(window), context_(GetDC(window)) {}
    ~WindowContext() {
        if (context_)
            ReleaseDC(window_, context_);
    }
    WindowContext(const WindowContext&) = delete;
    WindowContext& operator=(const WindowContext&) = delete;
    operator HDC() const { return context_; }

private:
    HWND window_;
    HDC context_;
};

// A bitmap to be drawn from, for a while.
class BitmapContext {
public:
    BitmapContext(HDC like, HBITMAP bitmap)
        : context_(CreateCompatibleDC(like)), previous_(SelectObject(context_, bitmap)) {}
    ~BitmapContext() {
        SelectObject(context_, previous_);
        DeleteDC(context_);
    }
    BitmapContext(const BitmapContext&) = delete;
    BitmapContext& operator=(const BitmapContext&) = delete;
    operator HDC() const { return context_; }

private:
    HDC context_;
    HGDIOBJ previous_;
};
