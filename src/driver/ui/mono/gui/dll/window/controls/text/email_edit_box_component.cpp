/*
 * Judges whether a text has the form of an e-mail address or of the bare name before the "@".
 * validate passes the window's text to isAddress, which splits it at the first "@" and checks each
 * side by its own grammar. Nothing is refused during typing on that account; only the verdict
 * changes.
 */
#include "window/controls/text/email_edit_box_component.h"

#include <algorithm>

#include "window/controls/control_creation.h"

namespace {

constexpr std::size_t longestAddress = 128;

// Names of the characters that need no quotes, joined by single full stops.
bool isDotAtom(std::u16string_view text) {
    constexpr std::u16string_view atomMarks = u"!#$%&'*+-/=?^_`{|}~";
    bool afterAtom = false;
    for (const WCHAR character : text) {
        const bool isAtom = (character >= u'0' && character <= u'9') ||
                            (character >= u'A' && character <= u'Z') ||
                            (character >= u'a' && character <= u'z') ||
                            atomMarks.find(character) != std::u16string_view::npos;
        // A full stop needs an atom character right before it, so ".a" and "a..b" fail here. "a."
        // and an empty text fail at the end, where afterAtom is false.
        if (!isAtom && !(character == u'.' && afterAtom))
            return false;
        afterAtom = isAtom;
    }
    return afterAtom;
}

// "[192.168.0.1]"
bool isDomainLiteral(std::u16string_view text) {
    if (text.size() < 2 || text.front() != u'[' || text.back() != u']')
        return false;
    return std::ranges::all_of(text.substr(1, text.size() - 2), [](WCHAR character) {
        return character > 0x20 && character < 0x7F &&
               std::u16string_view(u",[\\]").find(character) == std::u16string_view::npos;
    });
}

bool isAddress(std::u16string_view text) {
    if (text.size() > longestAddress)
        return false;
    // With "a@b@c" the domain becomes "b@c", which is neither a dot atom nor a literal in
    // brackets, so the text is refused.
    const std::size_t at = text.find(u'@');
    if (at == std::u16string_view::npos)
        return isDotAtom(text);
    const std::u16string_view domain = text.substr(at + 1);
    return isDotAtom(text.substr(0, at)) && (isDotAtom(domain) || isDomainLiteral(domain));
}

}  // namespace

std::shared_ptr<EmailEditBoxComponent> EmailEditBoxComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, bool password) {
    auto component = createControl<EmailEditBoxComponent>(name, placement, parentWindow,
                                                          coordinator, idPool, settings);
    component->setPassword(password);
    return component;
}

EntryVerdict EmailEditBoxComponent::validate() {
    // Unlike in the base class, a disabled field is acceptable even with a forbidden value. An
    // enabled empty field is invalid whatever checkEmpty says.
    if (isDisabled())
        return EntryVerdict::Acceptable;
    const std::u16string text = getValue();
    return isAddress(text) && !isForbiddenValue(text) ? EntryVerdict::Acceptable
                                                      : EntryVerdict::Invalid;
}
