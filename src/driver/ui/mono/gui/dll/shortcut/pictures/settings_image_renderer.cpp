#include "shortcut/pictures/settings_image_renderer.h"

#include "foundation/text/strings.h"
#include "window/application.h"
#include "window/bitmap_files.h"
#include "window/gdi_objects.h"

std::shared_ptr<SettingsImageRenderer> SettingsImageRenderer::create(
    HWND window, CriticalSection* lock, HMODULE module, PrinterHandle* printer,
    const std::shared_ptr<Application>& application, const std::shared_ptr<LocalStorage>& storage,
    SIZE size, const std::u16string& configFileUri, const std::u16string& dllName) {
    auto painter = PainterPlugin::create(lock, module, printer, storage, configFileUri, dllName);
    if (!painter)
        return nullptr;
    return std::make_shared<SettingsImageRenderer>(window, application, size, std::move(painter),
                                                   module);
}

SettingsImageRenderer::SettingsImageRenderer(HWND window, std::shared_ptr<Application> application,
                                             SIZE size, std::shared_ptr<PainterPlugin> painter,
                                             HMODULE module)
    : window_(window),
      application_(std::move(application)),
      size_(size),
      painter_(std::move(painter)),
      scaler_(module) {}

// What the settings leave open is at its default.
PainterPlugin::Values SettingsImageRenderer::completeValues(
    const PainterPlugin::Values& settings) const {
    PainterPlugin::Values values = settings;
    for (const std::u16string& name : painter_->itemList()) {
        const auto setting = values.find(name);
        if (setting == values.end()) {
            const CDB_Item_S* item = application_->getItem(name);
            if (item && item->resetValue)
                values.emplace(name, item->resetValue);
        } else if (name == u"documentsize" || name == u"printsize") {
            const PaperExtent paper =
                application_->getPaperInfo(name, setting->second, PaperUnit::Millimetre);
            values.emplace(name + u"_x", toWideNumber(paper.width));
            values.emplace(name + u"_y", toWideNumber(paper.length));
        }
    }
    addWatermarkWording(values, application_->settings());
    return values;
}

// Drawn at twice the size: scaling down smooths the edges.
bool SettingsImageRenderer::render(const PainterPlugin::Values& settings, Bytes& bitmapFile) {
    const SIZE drawn{2 * size_.cx, 2 * size_.cy};
    const WindowContext like(window_);
    const UniqueBitmap bitmap(CreateCompatibleBitmap(like, drawn.cx, drawn.cy));
    if (!bitmap)
        return false;
    {
        const BitmapContext context(like, bitmap.get());
        const RECT area{0, 0, drawn.cx, drawn.cy};
        const UniqueGdiObject<HBRUSH> paper(CreateSolidBrush(RGB(254, 254, 254)));
        FillRect(context, &area, paper.get());
        if (!painter_->paint(completeValues(settings), context))
            return false;
    }
    const Bytes rows = scaler_.resize(readBitmapRows(bitmap.get(), like), drawn, size_);
    Bytes file = buildBmpFile(rows, size_.cx, size_.cy, 24);
    if (file.empty())
        return false;
    bitmapFile = std::move(file);
    return true;
}
