/*
 * Builds a control of the given type, with a fresh identifier from the pool.
 */
#pragma once

#include <memory>

#include "window/gui_component.h"

// Makes a control with an identifier of its own.
template <class Component, class... Rest>
std::shared_ptr<Component> createControl(const std::u16string& name,
                                         const ComponentPlacement& placement, HWND parentWindow,
                                         const std::shared_ptr<Coordinator>& coordinator,
                                         const std::shared_ptr<ControlIdPool>& idPool,
                                         MetaDataIF* settings, Rest&&... rest) {
    // Without a pool the control gets noControlId. Further arguments follow the settings in the
    // constructor call and are forwarded unchanged.
    return std::make_shared<Component>(name, placement, idPool ? idPool->allocate() : noControlId,
                                       parentWindow, coordinator, idPool, settings,
                                       std::forward<Rest>(rest)...);
}
