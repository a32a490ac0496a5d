// What programs ask of the common controls' library: whether it is there, and its version.
#include <commctrl.h>
#include <platform/control.h>
#include <winerror.h>

namespace platform {
namespace {

HRESULT CALLBACK getControlsVersion(DLLVERSIONINFO* version) {
    // The first one with visual styles.
    version->dwMajorVersion = 6;
    version->dwMinorVersion = 0;
    version->dwBuildNumber = 0;
    version->dwPlatformID = 2;
    return S_OK;
}

const bool isLibraryKnown = [] {
    setModuleExports(u"C:\\Windows\\System32\\comctl32.dll",
                     {{"DllGetVersion", reinterpret_cast<FARPROC>(getControlsVersion)}});
    return true;
}();

}  // namespace
}  // namespace platform
