#include "window/controls/text/confirmation_edit_box_component.h"

#include "window/controls/bounds.h"
#include "window/controls/control_creation.h"

std::shared_ptr<ConfirmationEditBoxComponent> ConfirmationEditBoxComponent::create(
    const std::u16string& name, const ComponentPlacement& placement,
    const ComponentPlacement& twinPlacement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, bool password) {
    auto component = createControl<ConfirmationEditBoxComponent>(name, placement, parentWindow,
                                                                 coordinator, idPool, settings);
    component->setPassword(password);
    component->twin_ =
        EditBoxComponent::create(name + u"_confirmation", twinPlacement, parentWindow, coordinator,
                                 idPool, settings, password, false, false);
    return component;
}

bool ConfirmationEditBoxComponent::handleParentMessage(HWND parent, UINT message, WPARAM wParam,
                                                       LPARAM lParam, LRESULT& result) {
    const bool handled =
        EditBoxComponent::handleParentMessage(parent, message, wParam, lParam, result);
    return twin_->handleParentMessage(parent, message, wParam, lParam, result) || handled;
}

void ConfirmationEditBoxComponent::refreshText() {
    EditBoxComponent::refreshText();
    twin_->refreshText();
    if (!companion_)
        return;
    companion_->refreshText();
    SetWindowPos(twin_->getWindow(), companion_->getWindow(), 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
}

void ConfirmationEditBoxComponent::setText(const std::u16string& text) {
    if (text == getValue())
        return;
    EditBoxComponent::setText(text);
    twin_->setText(getValue());
}

void ConfirmationEditBoxComponent::moveBy(LONG dx, LONG dy) {
    EditBoxComponent::moveBy(dx, dy);
    twin_->moveBy(dx, dy);
}

void ConfirmationEditBoxComponent::realize() {
    EditBoxComponent::realize();
    twin_->realize();
}

void ConfirmationEditBoxComponent::deactivate() {
    EditBoxComponent::deactivate();
    twin_->deactivate();
}

void ConfirmationEditBoxComponent::hide() {
    EditBoxComponent::hide();
    twin_->hide();
}

void ConfirmationEditBoxComponent::enable() {
    EditBoxComponent::enable();
    twin_->enable();
}

void ConfirmationEditBoxComponent::disable(bool flag) {
    EditBoxComponent::disable(flag);
    twin_->disable(flag);
}

void ConfirmationEditBoxComponent::restoreDefaults() {
    twin_->setText(getValue());
}

bool ConfirmationEditBoxComponent::setFocus() {
    const std::size_t length = getValue().size();
    const bool complete = length >= minLength() && length <= maxLength();
    return complete ? twin_->setFocus() : EditBoxComponent::setFocus();
}

RECT ConfirmationEditBoxComponent::getBounds() {
    return uniteBounds(EditBoxComponent::getBounds(), twin_->getBounds());
}

EntryVerdict ConfirmationEditBoxComponent::validate() {
    if (getValue() != twin_->getValue()) {
        twin_->setText(u"");
        return EntryVerdict::Different;
    }
    const EntryVerdict verdict = EditBoxComponent::validate();
    return verdict == EntryVerdict::Acceptable ? twin_->validate() : verdict;
}

std::u16string ConfirmationEditBoxComponent::getNameOfWindow(HWND window) {
    const std::u16string name = EditBoxComponent::getNameOfWindow(window);
    return name.empty() ? twin_->getNameOfWindow(window) : name;
}

void ConfirmationEditBoxComponent::addMessageHandler(MessagePredicate predicate,
                                                     const std::shared_ptr<Updatable>& handler) {
    EditBoxComponent::addMessageHandler(predicate, handler);
    twin_->addMessageHandler(predicate, handler);
}

void ConfirmationEditBoxComponent::setLengthRange(DWORD minimum, DWORD maximum) {
    EditBoxComponent::setLengthRange(minimum, maximum);
    twin_->setLengthRange(minimum, maximum);
}

void ConfirmationEditBoxComponent::setCharType(const std::u16string& specification) {
    EditBoxComponent::setCharType(specification);
    twin_->setCharType(specification);
}

void ConfirmationEditBoxComponent::setCheckEmpty(bool check) {
    EditBoxComponent::setCheckEmpty(check);
    twin_->setCheckEmpty(check);
}
