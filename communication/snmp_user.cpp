#include "snmp_user.h"

#include <cstring>

namespace {

// What the library does for programs that let it read its own settings.
void startSecurity() {
    // It outlives this module.
    if (find_sec_mod(SNMP_SEC_MODEL_USM))
        return;
    netsnmp_register_loghandler(NETSNMP_LOGHANDLER_NONE, LOG_DEBUG);
    netsnmp_ds_set_string(NETSNMP_DS_LIBRARY_ID, NETSNMP_DS_LIB_APPTYPE, "lumbex");
    init_snmpv3("lumbex");
    snmp_call_callbacks(SNMP_CALLBACK_LIBRARY, SNMP_CALLBACK_POST_PREMIB_READ_CONFIG, nullptr);
}

// Passwords become keys by the algorithm of the authentication.
bool makeKey(const snmp_session& session, const char* password, u_char* key, std::size_t& size) {
    return generate_Ku(session.securityAuthProto, static_cast<u_int>(session.securityAuthProtoLen),
                       reinterpret_cast<const u_char*>(password), std::strlen(password), key,
                       &size) == SNMPERR_SUCCESS;
}

}  // namespace

std::mutex SnmpUser::talking_;

SnmpUser::SnmpUser(const SnmpV3Settings& settings) : settings_(settings) {
    startSecurity();
}

// Another password may come with the same name.
SnmpUser::~SnmpUser() {
    if (entry_) {
        usm_remove_user(entry_);
        usm_free_user(entry_);
    }
}

bool SnmpUser::prepare(snmp_session& session) const {
    enum { noAuthentication, md5, sha1 };
    enum { noPrivacy, des, aes128 };
    session.version = SNMP_VERSION_3;
    session.flags |= SNMP_FLAGS_DONT_PROBE;
    session.securityName = const_cast<char*>(settings_.userName);
    session.securityNameLen = std::strlen(settings_.userName);
    session.securityLevel = SNMP_SEC_LEVEL_NOAUTH;
    if (settings_.authenticationAlgorithm == noAuthentication)
        return true;

    session.securityLevel = SNMP_SEC_LEVEL_AUTHNOPRIV;
    const bool isMd5 = settings_.authenticationAlgorithm == md5;
    session.securityAuthProto = isMd5 ? usmHMACMD5AuthProtocol : usmHMACSHA1AuthProtocol;
    session.securityAuthProtoLen = std::size(usmHMACMD5AuthProtocol);
    session.securityAuthKeyLen = sizeof session.securityAuthKey;
    if (!makeKey(session, settings_.authenticationPassword, session.securityAuthKey,
                 session.securityAuthKeyLen))
        return false;
    if (settings_.privacyAlgorithm == noPrivacy)
        return true;

    session.securityLevel = SNMP_SEC_LEVEL_AUTHPRIV;
    session.securityPrivProto =
        settings_.privacyAlgorithm == des ? usmDESPrivProtocol : usmAESPrivProtocol;
    session.securityPrivProtoLen = std::size(usmDESPrivProtocol);
    session.securityPrivKeyLen = sizeof session.securityPrivKey;
    return makeKey(session, settings_.privacyPassword, session.securityPrivKey,
                   session.securityPrivKeyLen);
}

snmp_pdu* SnmpUser::makeGreeting() {
    snmp_pdu* const greeting = snmp_pdu_create(SNMP_MSG_GET);
    greeting->version = SNMP_VERSION_3;
    greeting->securityModel = SNMP_SEC_MODEL_USM;
    greeting->securityLevel = SNMP_SEC_LEVEL_NOAUTH;
    greeting->securityName = strdup("");
    return greeting;
}

bool SnmpUser::introduce(snmp_session& session) {
    if (session.securityEngineIDLen == 0 ||
        usm_create_user_from_session(&session) != SNMPERR_SUCCESS)
        return false;
    entry_ =
        usm_get_user(session.securityEngineID, session.securityEngineIDLen, settings_.userName);
    return entry_ != nullptr;
}
