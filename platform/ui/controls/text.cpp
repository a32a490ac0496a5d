/*
 * Strips access key marks, so "Save &as" becomes "Save as" and "R&&D" becomes "R&D", and copies
 * texts into buffers that must have room for the closing zero.
 */
#include "ui/controls/text.h"

#include <algorithm>

namespace platform {

QString withoutAccessKey(const std::u16string& text) {
    QString result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == u'&' && ++i == text.size())
            break;
        result += QChar(text[i]);
    }
    return result;
}

LRESULT copyWhole(const QString& text, LPARAM buffer) {
    auto* target = reinterpret_cast<WCHAR*>(buffer);
    *std::copy_n(text.utf16(), text.size(), target) = 0;
    return text.size();
}

}  // namespace platform
