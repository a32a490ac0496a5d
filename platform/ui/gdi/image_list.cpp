#include "ui/gdi/image_list.h"

#include <QPixmap>

#include "ui/gdi/colours.h"
#include "ui/gdi/objects.h"
#include "ui/gdi/pixels.h"

namespace platform {
namespace {

// Mirroring and colour depth need nothing here: pictures keep their colours, and a control that is
// laid out from right to left shows them as they are.
class ImageList : public DrawingObject {
public:
    explicit ImageList(QSize sizeOfOne) : size(sizeOfOne) {}
    const QSize size;
    std::vector<QImage> images;
};

}  // namespace

QIcon iconOf(HIMAGELIST handle, int index) {
    const auto list = findDrawingObject<ImageList>(handle);
    if (!list || index < 0 || static_cast<std::size_t>(index) >= list->images.size())
        return {};
    const auto pixmap = QPixmap::fromImage(list->images[static_cast<std::size_t>(index)]);
    QIcon icon(pixmap);
    // A selected or disabled item shows the same picture: programs bring others for these.
    for (const auto mode : {QIcon::Disabled, QIcon::Selected})
        icon.addPixmap(pixmap, mode);
    return icon;
}

QSize iconSizeOf(HIMAGELIST handle) {
    const auto list = findDrawingObject<ImageList>(handle);
    return list ? list->size : QSize();
}

}  // namespace platform

using platform::findDrawingObject;
using platform::ImageList;

HIMAGELIST ImageList_Create(int width, int height, UINT, int, int) {
    if (width <= 0 || height <= 0)
        return nullptr;
    return static_cast<HIMAGELIST>(
        platform::addDrawingObject(std::make_shared<ImageList>(QSize(width, height))));
}

BOOL ImageList_Destroy(HIMAGELIST handle) {
    return findDrawingObject<ImageList>(handle) && platform::takeDrawingObject(handle);
}

int ImageList_AddMasked(HIMAGELIST handle, HBITMAP bitmapHandle, COLORREF maskColour) {
    const auto list = findDrawingObject<ImageList>(handle);
    const auto bitmap = findDrawingObject<platform::Bitmap>(bitmapHandle);
    if (!list || !bitmap)
        return -1;
    bitmap->load();
    QImage strip = bitmap->image.convertToFormat(QImage::Format_ARGB32);
    const QRgb key = platform::colourOf(maskColour).rgb();
    platform::changePixels(strip, [key](QRgb pixel) { return pixel == key ? 0 : pixel; });
    // Several pictures can stand side by side in one bitmap.
    const int count = strip.width() / list->size.width();
    if (!count)
        return -1;
    const int first = static_cast<int>(list->images.size());
    for (int i = 0; i < count; ++i)
        list->images.push_back(strip.copy(QRect(QPoint(i * list->size.width(), 0), list->size)));
    return first;
}

BOOL ImageList_GetIconSize(HIMAGELIST handle, int* width, int* height) {
    const QSize size = platform::iconSizeOf(handle);
    if (!size.isValid() || !width || !height)
        return FALSE;
    *width = size.width();
    *height = size.height();
    return TRUE;
}
