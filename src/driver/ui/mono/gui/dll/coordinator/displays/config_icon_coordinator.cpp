#include "coordinator/displays/config_icon_coordinator.h"

#include <commctrl.h>

#include "foundation/json/json_helper.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/resource_uri.h"
#include "foundation/text/decimal_text.h"
#include "window/application.h"
#include "window/controls/items/wording_lookup.h"
#include "window/controls/pictures/image_box_component.h"

ConfigIconCoordinator::ConfigIconCoordinator(std::u16string name,
                                             std::shared_ptr<Application> application, HWND window,
                                             MetaDataIF* settings,
                                             std::shared_ptr<LocalStorage> storage,
                                             std::u16string listFileUri, DWORD columns, DWORD rows)
    : Coordinator(std::move(name), std::move(application), window, settings),
      storage_(std::move(storage)),
      listFileUri_(std::move(listFileUri)),
      columns_(columns),
      rows_(rows) {}

ConfigIconCoordinator::~ConfigIconCoordinator() {
    if (tooltipWindow_)
        DestroyWindow(tooltipWindow_);
}

void ConfigIconCoordinator::onInitialize() {
    loadEntries();
    if (!tooltipWindow_)
        tooltipWindow_ = CreateWindowExW(0, TOOLTIPS_CLASSW, nullptr, TTS_NOANIMATE | TTS_NOFADE,
                                         CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT,
                                         window(), nullptr, nullptr, nullptr);
}

void ConfigIconCoordinator::loadEntries() {
    const ResourceLocation location = getResourceLocation(listFileUri_);
    Bytes bytes;
    if (!storage_->readData(bytes, location.scope, location.name, StorageLayer::UserThenPackage))
        return;
    const std::unique_ptr<JsonHelper> document = JsonHelper::createFromBytes(bytes, location.name);
    if (!document || !document->root().isObject() || document->root().empty())
        return;
    const Json::Value& list = *document->root().begin();
    if (!list.isArray())
        return;
    for (const Json::Value& element : list) {
        Entry entry;
        entry.feature = getJsonString(element, u".feature");
        if (const std::u16string number = getJsonString(element, u".num"); !number.empty())
            entry.position = parseDouble(number, 0);
        for (const std::u16string& value : getJsonMemberNames(element, u".options"))
            entry.images[value] = getJsonString(element, u".options.%", {value});
        entries_.push_back(std::move(entry));
    }
}

ConfigIconCoordinator::Arrangement ConfigIconCoordinator::arrange() const {
    Arrangement arrangement;
    if (!application())
        return arrangement;
    std::vector<Icon> unplaced;
    for (const Entry& entry : entries_) {
        const NullableText value = application()->getValue(entry.feature);
        const auto image = value.isNull() ? entry.images.end() : entry.images.find(value.text());
        if (image == entry.images.end())
            continue;
        Icon icon{entry.feature, image->first, image->second};
        if (entry.position == -1 || !arrangement.try_emplace(entry.position - 1, icon).second)
            unplaced.push_back(std::move(icon));
    }
    const int cellCount = static_cast<int>(columns_ * rows_);
    int cell = 0;
    for (Icon& icon : unplaced) {
        while (arrangement.contains(cell))
            ++cell;
        if (cell >= cellCount)
            break;
        arrangement.emplace(cell, std::move(icon));
    }
    return arrangement;
}

void ConfigIconCoordinator::onRefresh() {
    Arrangement arrangement = arrange();
    if (arrangement == arrangement_)
        return;
    arrangement_ = std::move(arrangement);
    removeTooltips();
    if (imageBox_)
        imageBox_->invalidate(true);
}

void ConfigIconCoordinator::onUpdate() {
    if (!imageBox_ || columns_ == 0 || rows_ == 0)
        return;
    const RECT bounds = imageBox_->getBounds();
    const LONG columns = static_cast<LONG>(columns_);
    const LONG cellWidth = (bounds.right - bounds.left) / columns;
    const LONG cellHeight = (bounds.bottom - bounds.top) / static_cast<LONG>(rows_);
    removeTooltips();
    for (const auto& [cell, icon] : arrangement_) {
        if (cell < 0 || cell >= columns * static_cast<LONG>(rows_))
            continue;
        const LONG x = cell % columns * cellWidth;
        const LONG y = cell / columns * cellHeight;
        imageBox_->drawImage(icon.image.empty() ? icon.feature + u"_" + icon.value : icon.image, {},
                             x, y);
        addTooltip(cell, icon,
                   {bounds.left + x, bounds.top + y, bounds.left + x + cellWidth,
                    bounds.top + y + cellHeight});
    }
}

void ConfigIconCoordinator::addTooltip(int cell, const Icon& icon, const RECT& area) {
    const WordingLookup wordings(settings());
    std::u16string text = wordings.wording(icon.feature);
    if (text.find(u':') == std::u16string::npos)
        text += u':';
    text += wordings.elementWording(icon.feature, icon.value);
    TOOLINFOW tool{};
    tool.cbSize = sizeof(tool);
    tool.uFlags = TTF_SUBCLASS;
    tool.hwnd = window();
    tool.uId = cell;
    tool.rect = area;
    tool.lpszText = text.data();
    SendMessageW(tooltipWindow_, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
    tooltips_.push_back(cell);
}

void ConfigIconCoordinator::removeTooltips() {
    for (const int cell : tooltips_) {
        TOOLINFOW tool{};
        tool.cbSize = sizeof(tool);
        tool.hwnd = window();
        tool.uId = cell;
        SendMessageW(tooltipWindow_, TTM_DELTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
    }
    tooltips_.clear();
}
