#include "shortcut/pictures/config_image_coordinator.h"

#include <windows.h>

#include <algorithm>
#include <array>

#include "foundation/capabilities/feature_values.h"
#include "foundation/text/strings.h"
#include "shortcut/pictures/painter_plugin.h"
#include "window/application.h"
#include "window/controls/pictures/image_box_component.h"
#include "window/gdi_objects.h"
#include "window/module_instance.h"

namespace {

// Whether the option's first rule speaks of a choice that the device offers.
bool isRuledOutByOption(const CDB_PickOneElement_S& option, const WideStrings& optionNames) {
    const CDB_Condition_S* condition =
        option.constraints ? option.constraints->conditions : nullptr;
    for (; condition; condition = condition->next) {
        if (std::ranges::find(optionNames, textOrEmpty(condition->itemName)) != optionNames.end())
            return true;
    }
    return false;
}

}  // namespace

ConfigImageCoordinator::ConfigImageCoordinator(std::u16string name, CriticalSection* lock,
                                               std::shared_ptr<Application> application,
                                               HWND window, std::shared_ptr<LocalStorage> storage,
                                               PrinterHandle* printer, std::u16string configFileUri,
                                               std::u16string dllName, bool transparent,
                                               bool eraseBackground)
    : Coordinator(std::move(name), std::move(application), window, nullptr),
      lock_(lock),
      printer_(printer),
      storage_(std::move(storage)),
      configFileUri_(std::move(configFileUri)),
      dllName_(std::move(dllName)),
      transparent_(transparent),
      eraseBackground_(eraseBackground) {}

ConfigImageCoordinator::~ConfigImageCoordinator() = default;

void ConfigImageCoordinator::attachImageBox(const std::shared_ptr<ImageBoxComponent>& component) {
    if (!imageBox_)
        imageBox_ = component;
}

void ConfigImageCoordinator::onInitialize() {
    if (!painter_)
        painter_ = PainterPlugin::create(lock_, getModuleInstance(), printer_, storage_,
                                         configFileUri_, dllName_);
}

void ConfigImageCoordinator::onRefresh() {
    if (!application() || !painter_)
        return;
    const Values shown = values_;
    for (const std::u16string& name : painter_->itemList()) {
        if (const CDB_Item_S* item = application()->getItem(name))
            values_[name] = textOrEmpty(item->currentValue);
    }
    adjustPrintSize();
    addDerivedValues();
    if (values_ != shown && imageBox_)
        imageBox_->invalidate(needsBackgroundErase(shown));
}

// What is printed as large as the original is printed on the largest paper at most.
void ConfigImageCoordinator::adjustPrintSize() {
    const auto printSize = values_.find(u"printsize");
    const auto valueOf = [this](const WCHAR* name) { return application()->getValue(name).text(); };
    if (printSize == values_.end() || printSize->second != u"sameasoriginalsize" ||
        valueOf(u"enablelargepapersonprinting") != u"on")
        return;
    std::array<WCHAR, 64> paper{};
    if (mapPaperSizeName(values_[u"documentsize"].c_str(), valueOf(u"maxpapersize").c_str(),
                         valueOf(u"enablelargepaper_type").c_str(), paper.size(), paper.data()))
        printSize->second = paper.data();
}

void ConfigImageCoordinator::addDerivedValues() {
    for (const std::u16string name : {u"documentsize", u"printsize"}) {
        const auto paper = values_.find(name);
        if (paper == values_.end())
            continue;
        const PaperExtent size =
            application()->getPaperInfo(name, paper->second, PaperUnit::Millimetre);
        values_[name + u"_x"] = toWideNumber(size.width);
        values_[name + u"_y"] = toWideNumber(size.length);
    }
    addWatermarkWording(values_, application()->settings());
    const std::u16string tray = u"standardpages_inputtray";
    if (!values_.contains(tray))
        return;
    std::u16string trays;
    for (const std::u16string& option : getOfferedOptionNames(tray))
        trays += option + u",";
    values_[tray + u"_composition"] = trays;
}

// Those that only present settings rule out are there all the same.
WideStrings ConfigImageCoordinator::getOfferedOptionNames(const std::u16string& name) const {
    const WideStrings optionNames = application()->getOptionNames();
    const CDB_Item_S* item = application()->getItem(name);
    WideStrings names;
    if (!item || !isItemKind(item->kind, u"pickone"))
        return names;
    for (const auto* option = static_cast<const CDB_PickOneElement_S*>(item->kindData); option;
         option = option->next) {
        if (option->name && !(option->constrained && isRuledOutByOption(*option, optionNames)))
            names.emplace_back(option->name);
    }
    return names;
}

bool ConfigImageCoordinator::needsBackgroundErase(const Values& shown) const {
    const WideStrings& triggers = painter_->eraseTriggerList();
    if (triggers.empty())
        return eraseBackground_;
    return std::ranges::any_of(triggers, [&](const std::u16string& name) {
        const auto before = shown.find(name);
        const auto now = values_.find(name);
        return before != shown.end() && now != values_.end() && before->second != now->second;
    });
}

void ConfigImageCoordinator::onUpdate() {
    const HDC paint = imageBox_ ? imageBox_->getDrawingDC() : nullptr;
    if (!paint || !painter_)
        return;
    if (width_ == 0 && height_ == 0) {
        const RECT bounds = imageBox_->getBounds();
        width_ = bounds.right - bounds.left;
        height_ = bounds.bottom - bounds.top;
    }
    const UniqueBitmap picture(CreateCompatibleBitmap(paint, width_, height_));
    if (!picture || width_ == 0 || height_ == 0)
        return;
    const BitmapContext context(paint, picture.get());
    // The colour of the corner is left out when the picture is shown.
    constexpr COLORREF background = RGB(255, 0, 255);
    const RECT area{0, 0, width_, height_};
    const UniqueGdiObject<HBRUSH> brush(CreateSolidBrush(background));
    FillRect(context, &area, brush.get());
    if (painter_->paint(values_, context))
        imageBox_->drawDC(context, width_, height_, transparent_);
}
