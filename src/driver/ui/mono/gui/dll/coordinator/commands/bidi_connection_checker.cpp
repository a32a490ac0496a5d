#include "coordinator/commands/bidi_connection_checker.h"

#include <windows.h>

#include "coordinator/commands/snmp_credentials.h"
#include "foundation/system/scope_guard.h"
#include "window/application.h"
#include "window/wordings.h"

void BidiConnectionChecker::onUpdate() {
    if (!application())
        return;
    const bool answered = [this] {
        Application& values = *application();
        const SnmpCredentials committed = SnmpCredentials::fromCapabilities(values);
        const SnmpCredentials typed = SnmpCredentials::fromScreen(values);
        const ScopeGuard restore([&] {
            try {
                values.setCapabilityValue(u"connection_test", u"off", true);
                committed.store(values);
            } catch (...) {
            }
        });
        typed.store(values);
        values.setCapabilityValue(u"connection_test", u"on", true);
        const int result = values.updateFromDevice(true);
        return result == 0 || result == 1;
    }();
    const std::u16string outcome = answered ? u"snmpv3_connection_ok" : u"snmpv3_connection_ng";
    MessageBoxW(window(), getWording(settings(), outcome + u"_message").c_str(),
                getWording(settings(), outcome + u"_title").c_str(),
                MB_OK | (answered ? MB_ICONINFORMATION : MB_ICONWARNING));
}
