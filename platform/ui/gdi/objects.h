// Pens, brushes, fonts, bitmaps and device contexts behind their handles.
#pragma once

#include <windows.h>

#include <QBrush>
#include <QFont>
#include <QImage>
#include <QPen>
#include <memory>
#include <vector>

#include "ui/gdi/dib.h"

namespace platform {

class DrawingObject {
public:
    virtual ~DrawingObject() = default;

    // In how many contexts it is selected; it can't be deleted meanwhile.
    int uses = 0;
    // The system's own are never deleted.
    bool isStock = false;
};

class Pen : public DrawingObject {
public:
    Pen(int style, int width, COLORREF colour);
    const QPen pen;
};

class Brush : public DrawingObject {
public:
    explicit Brush(QBrush value) : brush(std::move(value)) {}
    const QBrush brush;
};

class Font : public DrawingObject {
public:
    explicit Font(const LOGFONTW& value);
    const LOGFONTW description;
    const QFont font;
};

// The pixels are held with 32 bits, also those of a monochrome bitmap, which are black or white.
class Bitmap : public DrawingObject {
public:
    Bitmap(QImage pixels, bool monochrome) : image(std::move(pixels)), isMonochrome(monochrome) {}
    explicit Bitmap(DibFormat format);

    // A DIB section's rows can change at any time: these carry them over before and after a call.
    void load();
    void store();

    QImage image;
    const bool isMonochrome;
    // Of a DIB section alone.
    const DibFormat format;
    std::vector<BYTE> rows;
};

// Answers the object's new handle: a small number that doesn't come again.
HANDLE addDrawingObject(std::shared_ptr<DrawingObject> object);
std::shared_ptr<DrawingObject> findDrawingObject(HANDLE handle);
std::shared_ptr<DrawingObject> takeDrawingObject(HANDLE handle);

template <class Object>
std::shared_ptr<Object> findDrawingObject(HANDLE handle) {
    return std::dynamic_pointer_cast<Object>(findDrawingObject(handle));
}

}  // namespace platform
