#pragma once

#include <memory>

#include "foundation/system/basic_types.h"

class Application;
class CriticalSection;
class LocalStorage;
class PrinterHandle;
class SettingsImageRenderer;
class ShortcutModel;
class ShortcutSelection;

// Pictures of the pages that shortcuts make. They are drawn when they are first needed and kept
// with the printer's data, until what they show has changed.
class ShortcutIconImage {
public:
    // `name` is the list's, `size` in layout units. The painter is that of the settings preview.
    static std::shared_ptr<ShortcutIconImage> create(
        const std::u16string& name, CriticalSection* lock, PrinterHandle* printer,
        const std::shared_ptr<Application>& application, HWND window,
        const std::shared_ptr<ShortcutModel>& model, const std::shared_ptr<LocalStorage>& storage,
        const std::u16string& configFileUri, const std::u16string& dllName, int size);
    ShortcutIconImage(std::u16string name, CriticalSection* lock, PrinterHandle* printer,
                      std::shared_ptr<Application> application, HWND window,
                      std::shared_ptr<ShortcutModel> model, std::shared_ptr<LocalStorage> storage,
                      std::u16string configFileUri, std::u16string dllName, int size);
    ~ShortcutIconImage();

    // Sees to it that the shortcut has a picture. False when it has none.
    bool load(const std::u16string& id);

private:
    std::u16string fileNameOf(const std::u16string& id) const;
    void addMarker(Bytes& picture, const std::u16string& markerName) const;
    void removeOutdated(const ShortcutSelection& shortcuts);

    std::shared_ptr<SettingsImageRenderer> renderer_;
    std::u16string name_;
    CriticalSection* lock_;
    PrinterHandle* printer_;
    std::shared_ptr<Application> application_;
    HWND window_;
    std::shared_ptr<ShortcutModel> model_;
    std::shared_ptr<LocalStorage> storage_;
    std::u16string configFileUri_;
    std::u16string dllName_;
    int iconSize_;
    bool validated_ = false;
};
