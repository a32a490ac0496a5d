// Text controls as several builders make them.
#pragma once

#include "script/di/bound_action.h"
#include "session/builders/window_builder.h"
#include "window/controls/text/text_component.h"
#include "window/screen.h"

// A single line, or several when the description gives a height.
inline ComponentPlacement placeEditBox(const ComponentNode& node) {
    const LONG height = node.height(-1);
    ComponentPlacement field = node.placement(height == -1 ? 22 : height);
    if (height != -1)
        field.style = ES_MULTILINE | ES_AUTOVSCROLL | ES_AUTOHSCROLL | ES_WANTRETURN;
    return field;
}

// A text to be read, in which Enter and Escape work as on the screen that the description names.
template <class Component>
std::shared_ptr<Component> createScreenText(const ComponentNode& node,
                                            const ComponentPlacement& placement, bool autoScroll,
                                            const std::shared_ptr<Coordinator>& coordinator) {
    std::shared_ptr<Action> enter;
    std::shared_ptr<Action> escape;
    if (const auto screen = node.screen()) {
        enter = makeBoundActionBool(screen, &Screen::ok);
        escape = makeBoundAction(screen, &Screen::close);
    }
    return Component::create(node.name, placement, node.window(), node.context->getControlIdPool(),
                             node.settings(), enter, escape, autoScroll, u"", coordinator);
}
