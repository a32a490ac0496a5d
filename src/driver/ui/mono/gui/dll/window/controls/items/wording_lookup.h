#pragma once

#include <windef.h>

#include <string>

class MetaDataIF;

// The texts of a control's entries, in the user's language. A key without a wording is shown
// itself.
class WordingLookup {
public:
    explicit WordingLookup(MetaDataIF* settings) : settings_(settings) {}

    // The text of a feature's option; else that of the key alone.
    std::u16string elementWording(const std::u16string& element, const std::u16string& key,
                                  DWORD flags = 0) const;
    std::u16string wording(const std::u16string& key, DWORD flags = 0) const;

private:
    MetaDataIF* settings_;
};
