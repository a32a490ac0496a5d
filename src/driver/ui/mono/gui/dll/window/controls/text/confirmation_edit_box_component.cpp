/*
 * Pairs an edit box with a second one that must hold the same text. Messages, moves, texts and
 * entry rules reach the first field through the base class and are then repeated on the second.
 * Typing changes the fields separately, and validate compares them before it applies the rules.
 */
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
    // The second field has a name of its own and shares the coordinator and the password setting.
    component->buddy_ =
        EditBoxComponent::create(name + u"_confirmation", twinPlacement, parentWindow, coordinator,
                                 idPool, settings, password, false, false);
    return component;
}

bool ConfirmationEditBoxComponent::handleParentMessage(HWND parent, UINT message, WPARAM wParam,
                                                       LPARAM lParam, LRESULT& result) {
    const bool handled =
        EditBoxComponent::handleParentMessage(parent, message, wParam, lParam, result);
    // The second field is asked first in this expression, so it gets the message even if the first
    // has handled it; the other order would skip it.
    return buddy_->handleParentMessage(parent, message, wParam, lParam, result) || handled;
}

void ConfirmationEditBoxComponent::refreshText() {
    EditBoxComponent::refreshText();
    buddy_->refreshText();
    if (!companion_)
        return;
    // The label is refreshed before its window is used. Placing the second field behind it in the
    // window order also sets the order of the Tab key.
    companion_->refreshText();
    SetWindowPos(buddy_->getWindow(), companion_->getWindow(), 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
}

void ConfirmationEditBoxComponent::setText(const std::u16string& text) {
    // A text equal to the first field's changes nothing, so a confirmation that is half typed
    // survives a refresh with the same value.
    if (text == getValue())
        return;
    EditBoxComponent::setText(text);
    // Copies what the first field now holds, not the argument, so both agree even if the field
    // altered the text.
    buddy_->setText(getValue());
}

void ConfirmationEditBoxComponent::moveBy(LONG dx, LONG dy) {
    EditBoxComponent::moveBy(dx, dy);
    buddy_->moveBy(dx, dy);
}

void ConfirmationEditBoxComponent::restoreDefaults() {
    // The first field stays as it is, and the second is made equal to it.
    buddy_->setText(getValue());
}

bool ConfirmationEditBoxComponent::setFocus() {
    const std::size_t length = getValue().size();
    // Focus goes to where typing is still needed. With lengths from 8 to 16, a first entry of 5
    // characters gets the focus itself, and one of 8 passes it to the second field.
    const bool complete = length >= minLength() && length <= maxLength();
    return complete ? buddy_->setFocus() : EditBoxComponent::setFocus();
}

RECT ConfirmationEditBoxComponent::getBounds() {
    return uniteBounds(EditBoxComponent::getBounds(), buddy_->getBounds());
}

EntryVerdict ConfirmationEditBoxComponent::validate() {
    // The comparison comes before the rules: abc and abd are Different whatever the length range
    // says. The first entry is kept, and just the second has to be typed again.
    if (getValue() != buddy_->getValue()) {
        buddy_->setText(u"");
        return EntryVerdict::Different;
    }
    const EntryVerdict verdict = EditBoxComponent::validate();
    // The first field's complaint takes precedence over the second's.
    return verdict == EntryVerdict::Acceptable ? buddy_->validate() : verdict;
}

// This rule and the two below go to both fields; otherwise the second could refuse a text that the
// first accepts.
void ConfirmationEditBoxComponent::setLengthRange(DWORD minimum, DWORD maximum) {
    EditBoxComponent::setLengthRange(minimum, maximum);
    buddy_->setLengthRange(minimum, maximum);
}

void ConfirmationEditBoxComponent::setCharType(const std::u16string& specification) {
    EditBoxComponent::setCharType(specification);
    buddy_->setCharType(specification);
}

void ConfirmationEditBoxComponent::setCheckEmpty(bool check) {
    EditBoxComponent::setCheckEmpty(check);
    buddy_->setCheckEmpty(check);
}
