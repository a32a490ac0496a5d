#include "session/com_user.h"

#include <combaseapi.h>
#include <winerror.h>

#include "foundation/system/critical_section.h"
#include "foundation/system/environment.h"

namespace {

// All under the lock that the sheets share.
int users = 0;
bool isInitialized = false;

bool isVistaOrLater() {
    return getOsVersion().major >= 6;
}

}  // namespace

ComUser::ComUser(CriticalSection* lock) : lock_(lock) {
    const CriticalSectionGuard guard(lock_);
    if (users++ == 0 && !isVistaOrLater())
        isInitialized = SUCCEEDED(CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED));
}

ComUser::~ComUser() {
    const CriticalSectionGuard guard(lock_);
    if (--users == 0 && isInitialized) {
        CoUninitialize();
        isInitialized = false;
    }
}
