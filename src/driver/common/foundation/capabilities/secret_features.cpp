#include "foundation/capabilities/secret_features.h"

#include <algorithm>

namespace {

constexpr std::u16string_view secretValuedFeatureNames[] = {
    u"password",
    u"documentserver_password",
    u"documentserver_folderpassword",
    u"loginpassword",
    u"driverencryptionkey",
    u"pdldataencrypt_password",
    u"protectioncode",
    u"usercode",
    u"billingcode",
};

}  // namespace

bool isSecretValuedFeature(std::u16string_view name) {
    // Plug-ins and new devices bring passwords of their own.
    return name.ends_with(u"password") ||
           std::ranges::find(secretValuedFeatureNames, name) != std::end(secretValuedFeatureNames);
}
