/*
 * Presents the values of one setting as a group of radio buttons. The container has no window of
 * its own: the base class keeps its state, while an inner group holds the buttons and gets the
 * messages, moves and display changes passed on. The same buttons are also listed in buttons_,
 * each with a flag for whether its option may be chosen, which outlasts a disabling of the whole
 * container. The value accessor at the end drives the container by option names and does nothing
 * without one.
 */
#include "window/controls/buttons/radio_button_container.h"

#include <algorithm>

std::shared_ptr<RadioButtonContainer> RadioButtonContainer::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings) {
    // No identifier is taken from the pool, since createWindow makes no window that could use it.
    auto component = std::make_shared<RadioButtonContainer>(
        name, placement, noControlId, parentWindow, coordinator, idPool, settings);
    component->group_ = GuiContainer::create(name, parentWindow);
    return component;
}

bool RadioButtonContainer::handleParentMessage(HWND parent, UINT message, WPARAM wParam,
                                               LPARAM lParam, LRESULT& result) {
    // The group is asked only if the base class hasn't handled the message, so it is never handled
    // twice.
    return GuiComponent::handleParentMessage(parent, message, wParam, lParam, result) ||
           group_->handleParentMessage(parent, message, wParam, lParam, result);
}

void RadioButtonContainer::refreshText() {
    realize();
    for (const Entry& entry : buttons_)
        entry.button->refreshLabel(getName());
}

void RadioButtonContainer::moveBy(LONG dx, LONG dy) {
    GuiComponent::moveBy(dx, dy);
    group_->moveBy(dx, dy);
}

void RadioButtonContainer::realize() {
    GuiComponent::realize();
    group_->realize();
}

void RadioButtonContainer::deactivate() {
    GuiComponent::deactivate();
    group_->deactivate();
}

void RadioButtonContainer::hide() {
    GuiComponent::hide();
    group_->hide();
}

void RadioButtonContainer::enable() {
    GuiComponent::enable();
    // Buttons are switched one by one so that an option marked as unavailable stays disabled when
    // the container comes back.
    for (const Entry& entry : buttons_)
        entry.available ? entry.button->enable() : entry.button->disable();
}

void RadioButtonContainer::disable(bool flag) {
    GuiComponent::disable(flag);
    group_->disable(flag);
}

RECT RadioButtonContainer::getBounds() {
    // The container's own window doesn't exist, so its extent is that of the buttons.
    return group_->getBounds();
}

std::u16string RadioButtonContainer::getNameOfWindow(HWND window) {
    const std::u16string name = group_->getNameOfWindow(window);
    // An empty name means that the window isn't in the group and must stay empty, without the
    // prefix. A button "On" in a container "Duplex" gives "Duplex_On".
    return name.empty() ? name : getName() + u"_" + name;
}

void RadioButtonContainer::addMessageHandler(MessagePredicate predicate,
                                             const std::shared_ptr<Updatable>& handler) {
    group_->addMessageHandler(predicate, handler);
}

void RadioButtonContainer::addButton(const std::u16string& name, LONG x, LONG y, LONG width,
                                     LONG height) {
    // Only the first button opens a group; the later ones belong to it.
    const DWORD groupStart = buttons_.empty() ? WS_GROUP : 0;
    const ComponentPlacement place{x, y, width, height, groupStart | BS_AUTORADIOBUTTON, {}};
    const auto button = TwoStateButtonComponent::create(name, place, parentWindow(), coordinator(),
                                                        idPool(), settings());
    // The button goes into both lists: this one serves values and availability, the group serves
    // messages and display. A new option counts as available.
    buttons_.push_back({button});
    group_->addChild(button);
}

void RadioButtonContainer::select(const std::u16string& value) {
    // All buttons are set, not just the match, because BM_SETCHECK doesn't clear the others of a
    // group. A value without a button leaves none checked.
    for (const Entry& entry : buttons_)
        entry.button->getName() == value ? entry.button->check() : entry.button->uncheck();
}

std::u16string RadioButtonContainer::getValue() const {
    const auto checked = std::ranges::find_if(
        buttons_, [](const Entry& entry) { return entry.button->isChecked(); });
    // Empty when no button is checked.
    return checked == buttons_.end() ? std::u16string() : checked->button->getName();
}

void RadioButtonContainer::enableValue(const std::u16string& value) {
    if (displayState() != DisplayState::Enabled)
        return;
    for (Entry& entry : buttons_) {
        if (entry.button->getName() != value)
            continue;
        entry.button->enable();
        entry.available = true;
    }
}

void RadioButtonContainer::disableValue(const std::u16string& value) {
    for (Entry& entry : buttons_) {
        if (entry.button->getName() != value)
            continue;
        entry.button->disable();
        // Remembered for enable(), which would otherwise switch the button on again.
        entry.available = false;
    }
}

void RadioButtonContainer::selectNext() {
    // Without a coordinator toggle() does nothing, so going on would clear the old check and set
    // no new one.
    if (!coordinator())
        return;
    std::vector<std::shared_ptr<TwoStateButtonComponent>> choices;
    for (const Entry& entry : buttons_) {
        if (entry.button->isEnabled())
            choices.push_back(entry.button);
    }
    if (choices.empty())
        return;
    const auto checked =
        std::ranges::find_if(choices, [](const auto& button) { return button->isChecked(); });
    // With A, B and C, where B is disabled, A leads to C and C back to A. If B itself is checked,
    // it isn't among the choices and the search starts over at A.
    const auto next =
        checked == choices.end() || checked + 1 == choices.end() ? choices.begin() : checked + 1;
    // A checked button that may not be chosen any more would keep its check beside the new one.
    for (const Entry& entry : buttons_)
        entry.button->uncheck();
    (*next)->toggle();
}

void RadioButtonContainer::setButtonText(const std::u16string& name, const std::u16string& text) {
    for (const Entry& entry : buttons_) {
        if (entry.button->getName() == name)
            entry.button->setText(text);
    }
}

void RadioButtonValueAccessor::addItem(const std::u16string& value, const std::u16string&,
                                       bool unavailable) {
    // The text is dropped, as the buttons have labels of their own.
    addValue(value, unavailable);
}

void RadioButtonValueAccessor::addValue(const std::u16string& value, bool unavailable) {
    if (!component_)
        return;
    // A value for which there is no button is passed over by both calls.
    unavailable ? component_->disableValue(value) : component_->enableValue(value);
}

void RadioButtonValueAccessor::select(const std::u16string& value) {
    if (component_)
        component_->select(value);
}

std::u16string RadioButtonValueAccessor::getValue() {
    return component_ ? component_->getValue() : std::u16string();
}

void RadioButtonValueAccessor::selectNext() {
    if (component_)
        component_->selectNext();
}
