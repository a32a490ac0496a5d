#pragma once

#include <windows.h>

#include <map>
#include <memory>
#include <string>

class LocalStorage;

// The pictures that one control shows, by their names in the driver's data. A name can also be a
// resource address or a file.
class BitmapCache {
public:
    BitmapCache() = default;
    ~BitmapCache();
    BitmapCache(const BitmapCache&) = delete;
    BitmapCache& operator=(const BitmapCache&) = delete;

    // From right to left, mirrored pictures are looked for first.
    void setSource(std::shared_ptr<LocalStorage> storage, bool rightToLeft);
    // Made for the context; null when there is none, and then looked for again the next time.
    HBITMAP get(const std::u16string& name, HDC context);

private:
    HBITMAP load(const std::u16string& name, HDC context) const;

    std::map<std::u16string, HBITMAP> bitmaps_;
    std::shared_ptr<LocalStorage> storage_;
    bool rightToLeft_ = false;
};
