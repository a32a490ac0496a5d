// Colours of drawing, and those of the system's controls.
#pragma once

#include <wingdi.h>

#include <QColor>

namespace platform {

inline QColor colourOf(COLORREF colour) {
    return QColor(GetRValue(colour), GetGValue(colour), GetBValue(colour));
}

inline COLORREF colorRefOf(QRgb colour) {
    return RGB(static_cast<BYTE>(qRed(colour)), static_cast<BYTE>(qGreen(colour)),
               static_cast<BYTE>(qBlue(colour)));
}

}  // namespace platform
