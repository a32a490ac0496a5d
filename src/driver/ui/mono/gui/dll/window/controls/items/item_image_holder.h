#pragma once

#include <commctrl.h>
#include <windef.h>

#include <map>
#include <memory>
#include <optional>
#include <string>

class LocalStorage;

// The pictures beside a control's entries, loaded by name from the driver's data.
class ItemImageHolder {
public:
    static constexpr int noImage = -1;

    ItemImageHolder() = default;
    ~ItemImageHolder();
    ItemImageHolder(const ItemImageHolder&) = delete;
    ItemImageHolder& operator=(const ItemImageHolder&) = delete;

    void setLocalStorage(std::shared_ptr<LocalStorage> storage) { storage_ = std::move(storage); }
    // Pictures are made for the first window given.
    void attachWindow(HWND window);
    // Forgets all pictures. Without a size, the first picture decides.
    void reset(int width, int height);

    // Null until there is a picture.
    HIMAGELIST getImageList() const { return images_; }
    std::optional<SIZE> getIconSize() const;
    // Of "name_suffix", or of the explicit key. A disabled entry without a picture of its own shows
    // the normal one.
    int getImageIndex(const std::u16string& name, const std::u16string& suffix, bool disabled,
                      bool rightToLeft, const std::u16string& explicitKey = {});

private:
    int load(const std::u16string& key, bool rightToLeft);

    HIMAGELIST images_ = nullptr;
    std::map<std::u16string, int> indices_;
    std::shared_ptr<LocalStorage> storage_;
    HDC context_ = nullptr;
    HWND window_ = nullptr;
    int width_ = 0;
    int height_ = 0;
};
