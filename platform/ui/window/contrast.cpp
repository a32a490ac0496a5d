/*
 * Tells programs whether high contrast is on: yes once setHighContrast asked for it, otherwise by
 * the brightness of the palette's colours. That palette is read only on the thread that has the
 * windows; elsewhere the request alone counts.
 */
#include "ui/window/contrast.h"

#include <platform/display.h>
#include <winuser.h>

#include <QGuiApplication>
#include <atomic>

#include "ui/window/application.h"

namespace platform {
namespace {

std::atomic<bool> isAskedFor = false;

bool isHighContrast() {
    return isAskedFor || (hasWindows() && isForContrast(QGuiApplication::palette()));
}

}  // namespace

QPalette desktopPalette() {
    return isAskedFor ? QPalette(Qt::black) : QGuiApplication::palette();
}

bool isForContrast(const QPalette& colours) {
    const int background = qGray(colours.color(QPalette::Window).rgb());
    const int text = qGray(colours.color(QPalette::WindowText).rgb());
    // Ordinary windows are a little darker than white.
    constexpr int strong = 0xF0;
    // Light text on dark always counts. Dark on light needs more than 240 between them: black on
    // white has 255, black on a grey of 239 doesn't reach it.
    return background < text || background - text > strong;
}

void setHighContrast(bool isOn) {
    isAskedFor = isOn;
}

}  // namespace platform

BOOL SystemParametersInfoW(UINT action, UINT, PVOID data, UINT) {
    if (action != SPI_GETHIGHCONTRAST)
        return FALSE;
    auto& contrast = *static_cast<HIGHCONTRASTW*>(data);
    if (contrast.cbSize != sizeof contrast)
        return FALSE;
    contrast.dwFlags = platform::isHighContrast() ? HCF_HIGHCONTRASTON : 0;
    contrast.lpszDefaultScheme = nullptr;
    return TRUE;
}
