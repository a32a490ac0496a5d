/*
 * Finds a control's pictures by name, first in the driver's storage and then as files on disk, and
 * keeps each bitmap it has made.
 */
#include "window/controls/pictures/bitmap_cache.h"

#include "foundation/storage/local_storage.h"
#include "foundation/storage/resource_uri.h"
#include "window/bitmap_files.h"

void BitmapCache::setSource(std::shared_ptr<LocalStorage> storage, bool rightToLeft) {
    storage_ = std::move(storage);
    rightToLeft_ = rightToLeft;
}

HBITMAP BitmapCache::get(const std::u16string& name, HDC context) {
    // A known bitmap is handed out as it was first made, whatever context is passed now. The cache
    // goes on owning it.
    if (const auto known = bitmaps_.find(name); known != bitmaps_.end())
        return known->second.get();
    UniqueBitmap bitmap = load(name, context);
    return bitmap ? bitmaps_.emplace(name, std::move(bitmap)).first->second.get() : nullptr;
}

UniqueBitmap BitmapCache::load(const std::u16string& name, HDC context) const {
    std::u16string folder = u"gui/img";
    std::u16string key = name;
    if (isResourceUri(name)) {
        const ResourceLocation location = getResourceLocation(name);
        folder = location.scope;
        key = location.name;
    }
    Bytes file;
    const auto read = [&](const WCHAR* ending) {
        return storage_ &&
               storage_->readData(file, folder, key + ending, StorageLayer::UserThenPackage) &&
               !file.empty();
    };
    // The first read that succeeds leaves its data in file and ends the search. From right to
    // left, a picture named logo is looked for as logo_reverse, logo_reverse.bmp, logo and
    // logo.bmp.
    const bool found = (rightToLeft_ && (read(u"_reverse") || read(u"_reverse.bmp"))) ||
                       read(u"") || read(u".bmp");
    if (found)
        return UniqueBitmap(createBitmapFromBmpFile(file, context, 0, 0));
    // With nothing in storage, the whole name, not the key split from it, is taken as a path.
    return UniqueBitmap(static_cast<HBITMAP>(
        LoadImageW(nullptr, name.c_str(), IMAGE_BITMAP, 0, 0, LR_LOADFROMFILE)));
}
