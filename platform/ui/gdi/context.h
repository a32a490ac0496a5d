// A device context: a bitmap, and how to draw on it.
#pragma once

#include <QPainter>

#include "ui/gdi/objects.h"

namespace platform {

class DeviceContext : public DrawingObject {
public:
    enum class Kind { memory, window };

    // A window's context holds the picture that is put on the window later.
    DeviceContext(Kind kind, std::shared_ptr<Bitmap> surface);
    ~DeviceContext() override;
    DeviceContext(const DeviceContext&) = delete;
    DeviceContext& operator=(const DeviceContext&) = delete;

    // Answers the handle of the object before it; null for one that can't be selected.
    HANDLE select(HANDLE handle);
    HANDLE selected(UINT kind) const;

    // In right-to-left layout places count from the right edge.
    bool isMirrored() const { return layout & LAYOUT_RTL; }
    // Whether bitmaps turn round with the layout.
    bool mirrorsBitmaps() const {
        return isMirrored() && !(layout & LAYOUT_BITMAPORIENTATIONPRESERVED);
    }
    QPoint place(int x, int y) const;
    QRect place(const QRect& area) const;

    const Kind kind;
    std::shared_ptr<Bitmap> bitmap;
    std::shared_ptr<Pen> pen;
    std::shared_ptr<Brush> brush;
    std::shared_ptr<Font> font;

    COLORREF textColour = RGB(0, 0, 0);
    COLORREF backgroundColour = RGB(255, 255, 255);
    int backgroundMode = OPAQUE;
    int stretchMode = BLACKONWHITE;
    DWORD layout = 0;
    POINT position{};
    POINT brushOrigin{};

private:
    template <class Object>
    HANDLE exchange(std::shared_ptr<Object>& place, HANDLE& placeHandle,
                    const std::shared_ptr<Object>& object, HANDLE handle);

    HANDLE bitmapHandle_;
    HANDLE penHandle_;
    HANDLE brushHandle_;
    HANDLE fontHandle_;
};

// The toolkit must work before anything is drawn or measured. False when it can't be started.
bool startDrawing();

inline std::shared_ptr<DeviceContext> findContext(HDC context) {
    return findDrawingObject<DeviceContext>(context);
}

// Draws on a context's bitmap for the length of one call.
class Canvas {
public:
    explicit Canvas(DeviceContext& context);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    QPainter* operator->() { return &painter_; }
    QPainter& painter() { return painter_; }

private:
    Bitmap& bitmap_;
    QPainter painter_;
};

}  // namespace platform
