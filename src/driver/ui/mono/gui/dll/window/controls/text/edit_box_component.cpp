/*
 * Keeps the text of an edit window to the permitted characters and a byte limit while it is being
 * typed, and judges it on request. EN_UPDATE leads to takeTypedText, which filters and trims the
 * text, keeps it and writes it back if something was removed. That writing can raise EN_UPDATE
 * again; updating_ marks such an inner round, so that it does not tell the coordinator. Password
 * and read-only must be settled before the window is made, because createWindow reads them.
 */
#include "window/controls/text/edit_box_component.h"

#include <commctrl.h>

#include <algorithm>

#include "foundation/system/scope_guard.h"
#include "foundation/text/text_conversion.h"
#include "window/controls/control_creation.h"
#include "window/controls/window_text.h"

std::shared_ptr<EditBoxComponent> EditBoxComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, bool password, bool readOnly, bool framedWhenReadOnly) {
    auto component = createControl<EditBoxComponent>(name, placement, parentWindow, coordinator,
                                                     idPool, settings);
    component->password_ = password;
    component->readOnly_ = readOnly;
    component->framedWhenReadOnly_ = framedWhenReadOnly;
    return component;
}

HWND EditBoxComponent::createWindow() {
    DWORD style = WS_GROUP | WS_TABSTOP | ES_AUTOHSCROLL;
    if (readOnly_)
        style |= ES_READONLY;
    if (password_)
        style |= ES_PASSWORD;
    const bool framed = !readOnly_ || framedWhenReadOnly_;
    return createChildWindow(WC_EDITW, u"", style, framed ? WS_EX_CLIENTEDGE : 0);
}

void EditBoxComponent::realize() {
    GuiComponent::realize();
    if (password_)
        SendMessageW(getWindow(), EM_SETPASSWORDCHAR, u'*', 0);
    // A limit that was set before there was a window is held in maxLength_ and reaches the control
    // here.
    SendMessageW(getWindow(), EM_LIMITTEXT, maxLength_, 0);
}

// The text is a value: it has no wording.
void EditBoxComponent::refreshText() {
    realize();
}

void EditBoxComponent::setText(const std::u16string& text) {
    if (text == getValue())
        return;
    // Replacing the text sends the caret to the start, so its place is noted first and restored at
    // the end.
    const LONG caret = caretPosition();
    {
        // The outer value is put back, not false: a nested call must not clear the mark of the
        // call around it.
        const ScopeGuard done(
            [this, outer = std::exchange(updating_, true)] { updating_ = outer; });
        GuiComponent::setText(text);
    }
    // The field itself may have shortened it.
    keepText(getValue());
    setCaretPosition(caret);
}

void EditBoxComponent::onCommand(WORD notification) {
    // EN_UPDATE comes before the changed text is drawn, so a refused character is gone before it
    // can be seen.
    if (notification == EN_UPDATE)
        takeTypedText();
    else if (notification == EN_MAXTEXT && (placement().style & ES_MULTILINE))
        MessageBeep(MB_OK);
}

void EditBoxComponent::takeTypedText() {
    std::u16string typed = getValue();
    filterText(typed);
    // text() still holds the entry from before this change. It is the measure for what was
    // inserted, so keepText may only follow afterwards.
    if (const unsigned removed = trimInsertedTextToByteLimit(typed, text(), maxLength_)) {
        setCaretPosition(caretPosition() - static_cast<LONG>(removed));
        MessageBeep(MB_OK);
    }
    keepText(typed);
    EditBoxComponent::setText(typed);
    if (!updating_)
        updateCoordinator();
}

std::u16string EditBoxComponent::getValue() const {
    return getWindowText(getWindow());
}

void EditBoxComponent::setLengthRange(DWORD minimum, DWORD maximum) {
    minLength_ = minimum;
    maxLength_ = maximum;
    SendMessageW(getWindow(), EM_LIMITTEXT, maximum, 0);
}

void EditBoxComponent::setCharType(const std::u16string& description) {
    charType_ = CharType::parse(description).value_or(CharType());
}

bool EditBoxComponent::filterText(std::u16string& text) {
    // The caret moves once for each character removed: if only digits pass, pasting "a1b2" leaves
    // "12" and takes the caret from 4 to 2.
    std::erase_if(text, [this](WCHAR character) {
        const bool rejected = !charType_.accepts(character);
        if (rejected)
            rejectCharacter();
        return rejected;
    });
    return true;
}

void EditBoxComponent::rejectCharacter() {
    setCaretPosition(caretPosition() - 1);
    MessageBeep(MB_OK);
}

EntryVerdict EditBoxComponent::validate() {
    const std::u16string text = getValue();
    // A forbidden value is refused even while the field is disabled, so this test stands before
    // the one for isEnabled.
    if (isForbiddenValue(text))
        return EntryVerdict::Invalid;
    if (!isEnabled() || (text.empty() && !checkEmpty_))
        return EntryVerdict::Acceptable;
    return text.size() < minLength_ || text.size() > maxLength_ ? EntryVerdict::Invalid
                                                                : EntryVerdict::Acceptable;
}

bool EditBoxComponent::isForbiddenValue(const std::u16string& text) const {
    return std::ranges::find(forbiddenValues_, text) != forbiddenValues_.end();
}

void EditBoxComponent::selectAll() {
    SendMessageW(getWindow(), EM_SETSEL, 0, -1);
}

LONG EditBoxComponent::caretPosition() const {
    DWORD start = 0;
    SendMessageW(getWindow(), EM_GETSEL, reinterpret_cast<WPARAM>(&start), 0);
    return static_cast<LONG>(start);
}

void EditBoxComponent::setCaretPosition(LONG position) {
    // EM_SETSEL reads a start of -1 as an order to drop the selection, not as a position.
    position = std::max(position, LONG{0});
    SendMessageW(getWindow(), EM_SETSEL, position, position);
}
