/*
 * Turns names of entries into indices of an image list, loading a picture when it is first asked
 * for. getImageIndex forms the key and looks it up in indices_; load reads the file, creates the
 * list if there is none yet and adds the picture. Indices and list belong together, so reset drops
 * both.
 */
#include "window/controls/items/item_image_holder.h"

#include "foundation/storage/local_storage.h"
#include "window/bitmap_files.h"
#include "window/gdi_objects.h"

ItemImageHolder::~ItemImageHolder() {
    reset(0, 0);
}

void ItemImageHolder::attachWindow(HWND window) {
    if (!window_)
        window_ = window;
}

void ItemImageHolder::reset(int width, int height) {
    width_ = width;
    height_ = height;
    indices_.clear();
    if (images_)
        ImageList_Destroy(images_);
    // A handle got from getImageList earlier is dead now, and so are the indices handed out.
    images_ = nullptr;
}

std::optional<SIZE> ItemImageHolder::getIconSize() const {
    int width = 0;
    int height = 0;
    if (!images_ || !ImageList_GetIconSize(images_, &width, &height))
        return std::nullopt;
    return SIZE{width, height};
}

int ItemImageHolder::getImageIndex(const std::u16string& name, const std::u16string& suffix,
                                   bool disabled, bool rightToLeft,
                                   const std::u16string& explicitKey) {
    std::u16string key = explicitKey;
    // An explicit key is used as it is. Otherwise name "Tray", suffix "2" and a disabled entry
    // give "Tray_2_disabled".
    if (key.empty()) {
        key = name;
        if (!suffix.empty())
            key += u"_" + suffix;
        if (disabled)
            key += u"_disabled";
    }
    const auto known = indices_.find(key);
    const int index = known == indices_.end() ? load(key, rightToLeft) : known->second;
    // Asks again as if enabled and without the explicit key. It ends after that one step, since
    // the flag is now false.
    if (index == noImage && disabled)
        return getImageIndex(name, suffix, false, rightToLeft);
    return index;
}

int ItemImageHolder::load(const std::u16string& key, bool rightToLeft) {
    if (!storage_)
        return noImage;
    Bytes file;
    const auto read = [&](const WCHAR* ending) {
        return storage_->readData(file, u"gui/img", key + ending, StorageLayer::UserThenPackage) &&
               !file.empty();
    };
    // The mirrored picture is tried only for right-to-left layouts, and the plain one serves when
    // it is missing or empty.
    if (!(rightToLeft && read(u"_reverse.bmp")) && !read(u".bmp"))
        return noImage;

    const std::optional<BITMAPINFOHEADER> header = getBitmapInfoHeader(file);
    if (!header)
        return noImage;
    if (!images_) {
        const bool ownSize = width_ <= 0 || height_ <= 0;
        const UINT mirror = rightToLeft ? ILC_MIRROR | ILC_PERITEMMIRROR : 0;
        // The colour flags of an image list equal the bit depths, 24 being ILC_COLOR24, so the
        // depth of the first picture can be used directly. It then holds for the whole list.
        images_ = ImageList_Create(ownSize ? header->biWidth : width_,
                                   ownSize ? header->biHeight : height_,
                                   header->biBitCount | ILC_MASK | mirror, 2, 2);
    }
    const WindowContext context(window_);
    // Keeps a mirrored window's context from flipping the picture.
    SetLayout(context, LAYOUT_BITMAPORIENTATIONPRESERVED);
    const UniqueBitmap bitmap(createBitmapFromBmpFile(file, context, width_, height_));
    if (!bitmap)
        return noImage;
    // The top left pixel gives the colour that becomes transparent.
    const COLORREF transparent = GetPixel(BitmapContext(context, bitmap.get()), 0, 0);
    const int index = ImageList_AddMasked(images_, bitmap.get(), transparent);
    // Only successes are remembered; a failed picture is tried again at the next request.
    if (index != noImage)
        indices_.emplace(key, index);
    return index;
}
