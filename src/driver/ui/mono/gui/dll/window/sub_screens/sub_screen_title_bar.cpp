#include "window/sub_screens/sub_screen_title_bar.h"

#include <windows.h>

#include <algorithm>
#include <optional>

#include "foundation/storage/resource_uri.h"

namespace {

using Colour = std::array<BYTE, 3>;

std::optional<Colour> readColour(const Json::Value& value) {
    if (!value.isArray() || value.size() < 3)
        return std::nullopt;
    Colour colour{};
    for (Json::ArrayIndex i = 0; i < 3; ++i) {
        const double part = value[i].isNumeric() ? value[i].asDouble() : 0;
        colour[i] = static_cast<BYTE>(std::clamp(part, 0.0, 255.0));
    }
    return colour;
}

std::u16string readSource(LocalStorage& storage) {
    const auto& [scope, name] = storage.getMainKeys();
    const std::u16string source =
        getDocumentString(storage, scope, name, u".subscreen_titlebar_color");
    return source.empty()
               ? getDocumentString(storage, scope, name, u".subscreen_titlebar_color_uri")
               : source;
}

TRIVERTEX makeVertex(LONG x, LONG y, const Colour& colour) {
    const auto part = [](BYTE value) { return static_cast<USHORT>(value << 8); };
    return {x, y, part(colour[0]), part(colour[1]), part(colour[2]), 0};
}

}  // namespace

void SubScreenTitleBar::loadColours(LocalStorage& storage) {
    std::u16string source = readSource(storage);
    if (source == source_ && !bars_.empty())
        return;
    source_ = std::move(source);
    bars_.clear();

    const ResourceLocation place =
        isResourceUri(source_) ? getResourceLocation(source_)
                               : ResourceLocation{u"gui/config", u"titlebarcolor", u"." + source_};
    const Json::Value* document = storage.getDocument(place.scope, place.name);
    const Json::Value scheme =
        document ? makeJsonPath(place.path).resolve(*document, Json::Value()) : Json::Value();
    const bool isScheme = scheme.isObject();
    if (const auto colour = readColour(isScheme ? scheme["title"] : Json::Value()))
        textColour_ = *colour;
    for (const Json::Value& colours : isScheme ? scheme["bar"] : Json::Value()) {
        Bar bar;
        for (const Json::Value& value : colours) {
            if (const auto colour = readColour(value))
                bar.push_back(*colour);
        }
        if (bar.size() == 1)
            bar.push_back(bar.front());
        if (!bar.empty())
            bars_.push_back(std::move(bar));
    }
    if (bars_.empty()) {
        bars_ = {{{224, 232, 248}, {208, 224, 240}, {192, 208, 232}},
                 {{176, 200, 224}, {184, 208, 232}, {208, 232, 240}}};
        textColour_ = {47, 54, 153};
    }
}

void SubScreenTitleBar::paintGradient(HDC context, const RECT& area) const {
    LONG segments = 0;
    for (const Bar& bar : bars_)
        segments += static_cast<LONG>(bar.size()) - 1;
    const LONG height = area.bottom - area.top;
    LONG left = segments;
    for (const Bar& bar : bars_) {
        for (std::size_t i = 1; i < bar.size(); ++i, --left) {
            TRIVERTEX corners[]{
                makeVertex(area.left, area.bottom - left * height / segments, bar[i - 1]),
                makeVertex(area.right, area.bottom - (left - 1) * height / segments, bar[i])};
            GRADIENT_RECT rectangle{0, 1};
            GradientFill(context, corners, 2, &rectangle, 1, GRADIENT_FILL_RECT_V);
        }
    }
}

void SubScreenTitleBar::paintText(HDC context, const std::u16string& text, HANDLE font,
                                  POINT position) const {
    const HGDIOBJ previousFont = SelectObject(context, font);
    const int previousMode = SetBkMode(context, TRANSPARENT);
    const COLORREF previousColour =
        SetTextColor(context, RGB(textColour_[0], textColour_[1], textColour_[2]));
    TextOutW(context, position.x, position.y, text.c_str(), static_cast<int>(text.size()));
    SetTextColor(context, previousColour);
    SetBkMode(context, previousMode);
    SelectObject(context, previousFont);
}
