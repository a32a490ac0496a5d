#include "entry/job_attributes.h"

#include <cstddef>

void fillJobAttributes(const DEVMODEW& devmode, DWORD level, BYTE* info) {
    if (level < 1 || level > 4)
        return;
    // A DEVMODE may end before these fields.
    const bool hasCopies =
        devmode.dmSize >= offsetof(DEVMODEW, dmCopies) + sizeof devmode.dmCopies &&
        devmode.dmFields & DM_COPIES;
    const DWORD copies = hasCopies ? static_cast<DWORD>(devmode.dmCopies) : DWORD{1};
    auto& attributes = *reinterpret_cast<ATTRIBUTE_INFO_1*>(info);
    attributes = {.dwJobNumberOfPagesPerSide = 1,
                  .dwDrvNumberOfPagesPerSide = 1,
                  .dwNupBorderFlags = 1,
                  .dwJobPageOrderFlags = 0,
                  .dwDrvPageOrderFlags = 0,
                  .dwJobNumberOfCopies = copies,
                  .dwDrvNumberOfCopies = copies};
    if (level >= 3)
        reinterpret_cast<ATTRIBUTE_INFO_3*>(info)->dwColorOptimization = 0;
    if (level == 4) {
        auto& extended = *reinterpret_cast<ATTRIBUTE_INFO_4*>(info);
        extended.dwDuplexFlags = 0;
        extended.dwNupDirection = 0;
        extended.dwBookletFlags = 0;
        extended.dwScalingPercentX = 100;
        extended.dwScalingPercentY = 100;
    }
}
