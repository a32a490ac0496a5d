// Texts between messages and widgets.
#pragma once

#include <windef.h>

#include <QString>
#include <string>

namespace platform {

inline QString toQt(const std::u16string& text) {
    return QString::fromStdU16String(text);
}
inline QString toQt(LPCWSTR text) {
    return text ? QString::fromUtf16(text) : QString();
}
inline QString toQt(LPARAM text) {
    return toQt(reinterpret_cast<LPCWSTR>(text));
}

// As it is read aloud: without the "&" that marks a letter.
QString withoutAccessKey(const std::u16string& text);

// Copies a text without limit, as messages ask that tell no size. Answers its length.
LRESULT copyWhole(const QString& text, LPARAM buffer);

}  // namespace platform
