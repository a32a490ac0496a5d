#pragma once

#include <memory>
#include <string>

#include "window/gui_component.h"

// A control that another one belongs to: they come, go and are used together.
template <class Component, class Buddy>
class WithBuddy : public Component {
public:
    using Component::Component;

    void realize() override {
        Component::realize();
        buddy_->realize();
    }
    void deactivate() override {
        Component::deactivate();
        buddy_->deactivate();
    }
    void hide() override {
        Component::hide();
        buddy_->hide();
    }
    void enable() override {
        Component::enable();
        buddy_->enable();
    }
    void disable(bool flag = false) override {
        Component::disable(flag);
        buddy_->disable(flag);
    }
    std::u16string getNameOfWindow(HWND window) override {
        const std::u16string name = Component::getNameOfWindow(window);
        return name.empty() ? buddy_->getNameOfWindow(window) : name;
    }
    void addMessageHandler(MessagePredicate predicate,
                           const std::shared_ptr<Updatable>& handler) override {
        Component::addMessageHandler(predicate, handler);
        buddy_->addMessageHandler(predicate, handler);
    }

    const std::shared_ptr<Buddy>& buddy() const { return buddy_; }

protected:
    // Set once, when the control is made.
    std::shared_ptr<Buddy> buddy_;
};
