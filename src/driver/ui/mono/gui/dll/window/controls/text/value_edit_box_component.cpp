/*
 * Turns an edit field into one for whole or decimal numbers within a range. Numbers are held as
 * integers in units of the last decimal. Each typed change is filtered to something that can begin
 * a number; it is then committed at once, or left open while further digits could still bring it
 * into range. Leaving the field commits whatever stands there, clamped. committed_ records which
 * of the two holds and is what validate answers with, while rewriting_ keeps the field from
 * treating its own writing as typing.
 */
#include "window/controls/text/value_edit_box_component.h"

#include <algorithm>

#include "foundation/system/scope_guard.h"
#include "foundation/text/decimal_text.h"
#include "foundation/text/strings.h"
#include "window/controls/control_creation.h"

std::shared_ptr<ValueEditBoxComponent> ValueEditBoxComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings) {
    auto component = createControl<ValueEditBoxComponent>(name, placement, parentWindow,
                                                          coordinator, idPool, settings);
    component->separator_ = getDecimalSeparator();
    return component;
}

LONG ValueEditBoxComponent::getNumber() const {
    return clamp(parseDouble(getValue(), decimals_));
}

void ValueEditBoxComponent::setNumber(LONG number) {
    setText(formatDouble(clamp(number), decimals_));
    // While it is disabled, the field doesn't hear of its own change.
    committed_ = true;
}

LONG ValueEditBoxComponent::clamp(LONG number) const {
    return std::max(minimum_, std::min(number, maximum_));
}

void ValueEditBoxComponent::setRange(LONG minimum, LONG maximum, DWORD decimals) {
    minimum_ = minimum;
    maximum_ = maximum;
    decimals_ = decimals;

    // With decimals the shortest entry has a digit, the separator and the decimals: four
    // characters for "0.05". For bounds of -5 and 1250 with two decimals, "-0.05" and "12.50" both
    // take five, so the length runs from four to five.
    const DWORD shortest = decimals ? decimals + 2 : 1;
    const auto lengthOf = [&](LONG bound) {
        const bool isNegative = bound < 0;
        const DWORD digits = static_cast<DWORD>(toWideNumber(bound).size()) - isNegative;
        return std::max(digits + (decimals ? 1 : 0), shortest) + isNegative;
    };
    const DWORD ofMinimum = lengthOf(minimum);
    const DWORD ofMaximum = lengthOf(maximum);
    // Bounds of -10 and 100 both take three characters, but 5 lies between them and takes one. The
    // shorter bound is therefore no lower limit here.
    const bool spansZero = (minimum < 0) != (maximum < 0);
    setLengthRange(spansZero ? shortest : std::min(ofMinimum, ofMaximum),
                   std::max(ofMinimum, ofMaximum));
}

void ValueEditBoxComponent::onCommand(WORD notification) {
    if (notification == EN_UPDATE && !rewriting_)
        takeTypedNumber();
    else if (notification == EN_KILLFOCUS)
        commitValue();
}

void ValueEditBoxComponent::commitValue() {
    if (coordinator())
        commit(getNumber());
}

void ValueEditBoxComponent::commit(LONG number) {
    {
        // The mark is cleared before the coordinator is told, so a change made in answer is not
        // mistaken for the field's own.
        const ScopeGuard done([this] { rewriting_ = false; });
        rewriting_ = true;
        setNumber(number);
    }
    if (!silent_)
        updateCoordinator();
}

void ValueEditBoxComponent::takeTypedNumber() {
    committed_ = false;
    std::u16string typed = getValue();
    const bool isComplete = filterText(typed);
    {
        const ScopeGuard done([this] { rewriting_ = false; });
        rewriting_ = true;
        setText(typed);
    }
    if (!coordinator())
        return;

    if (!isComplete) {
        // An emptied field gets its lowest number, ready to be typed over.
        if (typed.empty() && decimals_ == 0) {
            commit(getNumber());
            selectAll();
        }
        return;
    }
    const LONG number = parseDouble(typed, decimals_);
    // More digits only lead away from zero. In 10 to 200, "5" may still become 50 and is left
    // open, while "250" is committed and clamped to 200. In -50 to -10, "-5" may still become -50,
    // but "-60" is too low for good.
    const bool cannotGrowIntoRange =
        (number > maximum_ && maximum_ >= 0) || (number < minimum_ && minimum_ < 0);
    if (clamp(number) == number || cannotGrowIntoRange) {
        commit(number);
    } else if (typed.size() >= maxLength() && decimals_ == 0) {
        // The field is full, so no digit can mend the number. In -5 to -1 two characters fit: "55"
        // becomes -1 and is selected to be typed over.
        commit(number);
        selectAll();
    }
}

bool ValueEditBoxComponent::filterText(std::u16string& text) {
    enum class State { Start, Sign, Zero, Integer, Point, Fraction };
    State state = State::Start;
    bool isNegative = false;
    bool separatorFirst = false;
    DWORD fractionDigits = 0;

    std::u16string kept;
    for (WCHAR character : text) {
        const bool isDigit = character >= u'0' && character <= u'9';
        // People also type the sign of another language or of the number pad.
        const bool isSeparator =
            decimals_ > 0 && (character == separator_ || character == u'.' || character == u',');
        // Any of these signs is stored as the field's own, so "1.5" becomes "1,5" where the
        // separator is a comma.
        if (isSeparator)
            character = separator_;
        bool accepted = true;
        if (state == State::Point || state == State::Fraction) {
            // A second separator or a minus is refused here, as is a digit beyond the permitted
            // decimals.
            accepted = isDigit && fractionDigits < decimals_;
            if (accepted) {
                state = State::Fraction;
                ++fractionDigits;
            }
        } else if (isSeparator) {
            separatorFirst = state == State::Start || state == State::Sign;
            state = State::Point;
        } else if (state == State::Start && character == u'-' && minimum_ < 0) {
            isNegative = true;
            state = State::Sign;
        } else if (!isDigit) {
            accepted = false;
        } else if (state == State::Integer) {
            // Any digit may follow.
        } else if (character == u'0') {
            // A second leading zero is refused, and if the highest number is negative, so is a
            // zero without a sign.
            accepted = state == State::Sign || (state == State::Start && maximum_ >= 0);
            if (accepted)
                state = State::Zero;
        } else {
            // A leading zero gives way to the digit after it: "-05" becomes "-5". The caret steps
            // back for the zero that was dropped.
            if (state == State::Zero) {
                kept.pop_back();
                rejectCharacter();
            }
            state = State::Integer;
        }
        if (accepted)
            kept += character;
        else
            rejectCharacter();
    }
    text = std::move(kept);
    // With two decimals "1,5" stays open until "1,50" is there, and ",50" because no digit stands
    // before the separator.
    if (decimals_ > 0)
        return fractionDigits == decimals_ && !separatorFirst;
    // An empty text, "-" and "-0" are only beginnings and do not count as numbers.
    return state == State::Integer || (state == State::Zero && !isNegative);
}

// Decided by what was taken over, not by the text: a number that is being typed may become valid.
EntryVerdict ValueEditBoxComponent::validate() {
    return committed_ ? EntryVerdict::Acceptable : EntryVerdict::Invalid;
}
