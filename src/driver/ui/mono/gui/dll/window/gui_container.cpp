#include "window/gui_container.h"

#include <algorithm>

#include "window/controls/bounds.h"
#include "window/coordinator.h"

std::shared_ptr<GuiContainer> GuiContainer::create(const std::u16string& name, HWND parentWindow) {
    return std::make_shared<GuiContainer>(name, ComponentPlacement{}, noControlId, parentWindow,
                                          nullptr, nullptr, Kind::Group, u"", u"");
}

std::shared_ptr<GuiContainer> GuiContainer::createFramed(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings, Kind kind,
    const std::u16string& caption, const std::u16string& wordingKey) {
    if (!settings || !idPool)
        return nullptr;
    return std::make_shared<GuiContainer>(name, placement, idPool->allocate(), parentWindow, idPool,
                                          settings, kind, caption, wordingKey);
}

GuiContainer::GuiContainer(const std::u16string& name, const ComponentPlacement& placement,
                           WORD controlId, HWND parentWindow,
                           const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
                           Kind kind, const std::u16string& caption,
                           const std::u16string& wordingKey)
    : GuiComponent(name, placement, controlId, parentWindow, {}, idPool, settings, false,
                   wordingKey),
      kind_(kind) {
    keepText(caption);
    setWordingVariant(kind == Kind::Caption);
}

// A child's handler may add children and may end the screen.
template <class Operation>
void GuiContainer::forEachChild(Operation operation) {
    const std::shared_ptr<GuiComponent> self = weak_from_this().lock();
    for (std::size_t i = 0; i < children_.size(); ++i) {
        const std::shared_ptr<GuiComponent> child = children_[i];
        operation(*child);
    }
}

template <class Question>
auto GuiContainer::askChildren(Question question) {
    const std::shared_ptr<GuiComponent> self = weak_from_this().lock();
    decltype(question(*this)) answer{};
    for (std::size_t i = 0; i < children_.size() && answer == decltype(answer){}; ++i) {
        const std::shared_ptr<GuiComponent> child = children_[i];
        answer = question(*child);
    }
    return answer;
}

bool GuiContainer::handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                                       LRESULT& result) {
    return GuiComponent::handleParentMessage(parent, message, wParam, lParam, result) ||
           askChildren([&](GuiComponent& child) {
               return child.handleParentMessage(parent, message, wParam, lParam, result);
           });
}

void GuiContainer::paint(HDC context) {
    forEachChild([context](GuiComponent& child) { child.paint(context); });
}

void GuiContainer::refreshText() {
    GuiComponent::refreshText();
    forEachChild([](GuiComponent& child) { child.refreshText(); });
}

void GuiContainer::moveBy(LONG dx, LONG dy) {
    GuiComponent::moveBy(dx, dy);
    forEachChild([dx, dy](GuiComponent& child) { child.moveBy(dx, dy); });
}

void GuiContainer::realize() {
    GuiComponent::realize();
    forEachChild([](GuiComponent& child) { child.realize(); });
    reportState(true);
}

void GuiContainer::deactivate() {
    GuiComponent::deactivate();
    forEachChild([](GuiComponent& child) { child.deactivate(); });
    reportState(false);
}

void GuiContainer::hide() {
    GuiComponent::hide();
    forEachChild([](GuiComponent& child) { child.hide(); });
    reportState(false);
}

void GuiContainer::enable() {
    GuiComponent::enable();
    forEachChild([](GuiComponent& child) { child.enable(); });
    reportState(true);
}

void GuiContainer::disable(bool flag) {
    GuiComponent::disable(flag);
    forEachChild([flag](GuiComponent& child) { child.disable(flag); });
    reportState(true);
}

void GuiContainer::restoreDefaults() {
    forEachChild([](GuiComponent& child) { child.restoreDefaults(); });
}

bool GuiContainer::setFocus() {
    return askChildren([](GuiComponent& child) { return child.setFocus(); });
}

void GuiContainer::focusNext(const std::shared_ptr<GuiComponent>& after) {
    const auto position = std::find(children_.begin(), children_.end(), after);
    if (position != children_.end()) {
        const std::vector<std::shared_ptr<GuiComponent>> following(position + 1, children_.end());
        for (const std::shared_ptr<GuiComponent>& child : following) {
            if (child->setFocus())
                return;
        }
    }
    if (const std::shared_ptr<GuiContainer> container = getParentContainer())
        container->focusNext(shared_from_this());
    else
        setFocus();
}

void GuiContainer::commitValue() {
    forEachChild([](GuiComponent& child) { child.commitValue(); });
}

void GuiContainer::setTransparent() {
    GuiComponent::setTransparent();
    forEachChild([](GuiComponent& child) { child.setTransparent(); });
}

void GuiContainer::clearTransparent() {
    GuiComponent::clearTransparent();
    forEachChild([](GuiComponent& child) { child.clearTransparent(); });
}

RECT GuiContainer::getBounds() {
    RECT bounds = GuiComponent::getBounds();
    forEachChild(
        [&bounds](GuiComponent& child) { bounds = uniteBounds(bounds, child.getBounds()); });
    return bounds;
}

std::shared_ptr<GuiComponent> GuiContainer::findComponent(const std::u16string& className,
                                                          const std::u16string& name) {
    const std::shared_ptr<GuiComponent> found =
        askChildren([&](GuiComponent& child) { return child.findComponent(className, name); });
    return found ? found : GuiComponent::findComponent(className, name);
}

std::shared_ptr<Coordinator> GuiContainer::findCoordinator(const std::u16string& className,
                                                           const std::u16string& name) {
    return askChildren([&](GuiComponent& child) { return child.findCoordinator(className, name); });
}

std::u16string GuiContainer::getNameOfWindow(HWND window) {
    const std::u16string own = GuiComponent::getNameOfWindow(window);
    return own.empty() ? askChildren([window](GuiComponent& child) {
        return child.getNameOfWindow(window);
    })
                       : own;
}

void GuiContainer::addMessageHandler(MessagePredicate predicate,
                                     const std::shared_ptr<Updatable>& handler) {
    forEachChild([&](GuiComponent& child) { child.addMessageHandler(predicate, handler); });
}

void GuiContainer::invalidateFrames() {
    invalidate(true);
    for (const std::shared_ptr<GuiComponent>& child : children_) {
        if (const auto container = std::dynamic_pointer_cast<GuiContainer>(child))
            container->invalidateFrames();
    }
}

void GuiContainer::addChild(const std::shared_ptr<GuiComponent>& component) {
    if (!component)
        return;
    children_.push_back(component);
    component->setParentContainer(std::static_pointer_cast<GuiContainer>(shared_from_this()));
    if (std::dynamic_pointer_cast<GuiContainer>(component))
        leaf_ = false;
}

HWND GuiContainer::createWindow() {
    if (getControlId() == noControlId || kind_ == Kind::Group)
        return nullptr;
    const bool isBox = kind_ == Kind::GroupBox;
    return createChildWindow(isBox ? u"Button" : u"Static", text().c_str(),
                             isBox ? WS_GROUP | BS_GROUPBOX : WS_GROUP);
}

void GuiContainer::reportState(bool shown, bool fromChild,
                               const std::shared_ptr<GuiComponent>& child) {
    const std::shared_ptr<GuiContainer> container = getParentContainer();
    if (container && (leaf_ || fromChild))
        container->childStateChanged(child ? child : shared_from_this(), shown && isActive());
}

void GuiContainer::childStateChanged(const std::shared_ptr<GuiComponent>& child, bool shown) {
    if (kind_ == Kind::Group) {
        reportState(shown, true, child);
        return;
    }
    childStates_[child] = shown;
    const bool anyShown = std::any_of(childStates_.begin(), childStates_.end(),
                                      [](const auto& entry) { return entry.second; });
    if (anyShown)
        GuiComponent::realize();
    else
        GuiComponent::deactivate();
    reportState(anyShown, true);
}
