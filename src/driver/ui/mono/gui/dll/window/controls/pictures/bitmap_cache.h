#pragma once

#include <map>
#include <string>

#include "window/gdi_objects.h"

class LocalStorage;

// The pictures that one control shows, by their names in the driver's data. A name can also be a
// resource address or a file.
class BitmapCache {
public:
    // From right to left, mirrored pictures are looked for first.
    void setSource(std::shared_ptr<LocalStorage> storage, bool rightToLeft);
    // Made for the context; null when there is none, and then looked for again the next time.
    HBITMAP get(const std::u16string& name, HDC context);

private:
    UniqueBitmap load(const std::u16string& name, HDC context) const;

    std::map<std::u16string, UniqueBitmap> bitmaps_;
    std::shared_ptr<LocalStorage> storage_;
    bool rightToLeft_ = false;
};
