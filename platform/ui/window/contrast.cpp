#include <platform/display.h>
#include <winuser.h>

#include <atomic>

namespace platform {
namespace {

std::atomic<bool> isHighContrast = false;

}  // namespace

void setHighContrast(bool isOn) {
    isHighContrast = isOn;
}

}  // namespace platform

BOOL SystemParametersInfoW(UINT action, UINT, PVOID data, UINT) {
    if (action != SPI_GETHIGHCONTRAST)
        return FALSE;
    auto& contrast = *static_cast<HIGHCONTRASTW*>(data);
    if (contrast.cbSize != sizeof contrast)
        return FALSE;
    contrast.dwFlags = platform::isHighContrast ? HCF_HIGHCONTRASTON : 0;
    contrast.lpszDefaultScheme = nullptr;
    return TRUE;
}
