// What windows need of drawing: pictures that their procedures draw into, and the fonts, brushes
// and pictures behind handles.
#pragma once

#include <wingdi.h>

#include <QBrush>
#include <QFont>
#include <QImage>
#include <memory>

#include "ui/gdi/stock.h"

namespace platform {

class DeviceContext;

// A transparent picture with a device context over it, which lives as long. A window procedure
// draws into it inside the paint event; then the picture is put on the widget.
class Surface {
public:
    // In a mirrored one places count from the right edge.
    explicit Surface(QSize size, bool isMirrored = false);
    ~Surface();
    Surface(const Surface&) = delete;
    Surface& operator=(const Surface&) = delete;

    HDC context() const { return handle_; }
    const QImage& image() const;

    // What the procedure set.
    QColor textColour() const;
    void setFont(HFONT font);

private:
    std::shared_ptr<DeviceContext> context_;
    HDC handle_;
};

// The dialogs' own font when the handle is none.
QFont fontOf(HFONT font);
// No brush when the handle is none.
QBrush brushOf(HBRUSH brush);

}  // namespace platform
