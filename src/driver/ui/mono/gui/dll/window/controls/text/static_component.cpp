/*
 * Makes the static windows of a screen: labels with wording, and lines and frames without any. The
 * kind is set right after construction and decides both the window styles and whether a refresh
 * looks for wording.
 */
#include "window/controls/text/static_component.h"

#include <commctrl.h>

std::shared_ptr<StaticComponent> StaticComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings, Kind kind,
    const std::u16string& wordingKey, bool keepMarks) {
    // There is no coordinator to tell, so an empty weak pointer is passed in its place.
    auto component = std::make_shared<StaticComponent>(name, placement, idPool->allocate(),
                                                       parentWindow, std::weak_ptr<Coordinator>(),
                                                       idPool, settings, false, wordingKey);
    component->kind_ = kind;
    component->setWordingVariant(keepMarks);
    return component;
}

HWND StaticComponent::createWindow() {
    switch (kind_) {
        case Kind::Line:
            return createChildWindow(WC_STATICW, u"", WS_GROUP | SS_SUNKEN, WS_EX_STATICEDGE);
        case Kind::Frame:
            return createChildWindow(WC_STATICW, u"", WS_GROUP | SS_BLACKFRAME);
        case Kind::Label:
            break;
    }
    return createChildWindow(WC_STATICW, u"", WS_GROUP);
}

void StaticComponent::refreshText() {
    // A line or frame has no wording to fetch; it only needs its window to exist.
    if (kind_ == Kind::Label)
        GuiComponent::refreshText();
    else
        realize();
}

void StaticComponent::setText(const std::u16string& text) {
    GuiComponent::setText(text);
    invalidate(true);
}
