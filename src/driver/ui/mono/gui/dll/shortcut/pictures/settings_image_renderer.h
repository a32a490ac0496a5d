#pragma once

#include <windef.h>

#include "shortcut/pictures/image_scaler.h"
#include "shortcut/pictures/painter_plugin.h"

class Application;

// Makes a small picture of a page as some settings make it.
class SettingsImageRenderer {
public:
    // The last two are the painter's. Empty when there is no painter.
    static std::shared_ptr<SettingsImageRenderer> create(
        HWND window, CriticalSection* lock, HMODULE module, PrinterHandle* printer,
        const std::shared_ptr<Application>& application,
        const std::shared_ptr<LocalStorage>& storage, SIZE size,
        const std::u16string& configFileUri, const std::u16string& dllName);
    SettingsImageRenderer(HWND window, std::shared_ptr<Application> application, SIZE size,
                          std::shared_ptr<PainterPlugin> painter, HMODULE module);

    // A bitmap file; false leaves the bytes as they are.
    bool render(const PainterPlugin::Values& settings, Bytes& bitmapFile);

private:
    PainterPlugin::Values completeValues(const PainterPlugin::Values& settings) const;

    HWND window_;
    std::shared_ptr<Application> application_;
    SIZE size_;
    std::shared_ptr<PainterPlugin> painter_;
    ImageScaler scaler_;
};
