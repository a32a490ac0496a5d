// Texts between messages and widgets.
#pragma once

#include <windef.h>

#include <QString>
#include <string>

namespace platform {

inline QString toQt(const std::u16string& text) {
    return QString::fromStdU16String(text);
}
inline QString toQt(LPARAM text) {
    const auto* units = reinterpret_cast<LPCWSTR>(text);
    return units ? QString::fromUtf16(units) : QString();
}

// As it is read aloud: without the "&" that marks a letter.
QString withoutAccessKey(const std::u16string& text);

// Copies a text without limit, as messages ask that tell no size. Answers its length.
LRESULT copyWhole(const QString& text, LPARAM buffer);

}  // namespace platform
