#include "window/controls/items/wording_lookup.h"

#include "window/wordings.h"

std::u16string WordingLookup::elementWording(const std::u16string& element,
                                             const std::u16string& key, DWORD flags) const {
    const std::u16string text = getElementWording(settings_, element, key, flags);
    return text.empty() ? key : text;
}

std::u16string WordingLookup::wording(const std::u16string& key, DWORD flags) const {
    return getWordingOr(settings_, key, key, flags);
}
