#include "coordinator/commands/snmp_credentials.h"

#include "window/application.h"

namespace {

constexpr std::array<const WCHAR*, 3> items = {u"snmpv3_authentication_account",
                                               u"snmpv3_authentication_password",
                                               u"snmpv3_encryption_password"};

}  // namespace

SnmpCredentials SnmpCredentials::fromScreen(Application& application) {
    SnmpCredentials credentials;
    for (std::size_t i = 0; i < items.size(); ++i)
        credentials.values_[i] = application.getValue(items[i]).text();
    return credentials;
}

SnmpCredentials SnmpCredentials::fromCapabilities(Application& application) {
    SnmpCredentials credentials;
    for (std::size_t i = 0; i < items.size(); ++i)
        credentials.values_[i] = application.getCapabilityValue(items[i]).text();
    return credentials;
}

void SnmpCredentials::store(Application& application) const {
    for (std::size_t i = 0; i < items.size(); ++i)
        application.setCapabilityValue(items[i], values_[i], true);
}
