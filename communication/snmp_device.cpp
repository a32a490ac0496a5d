#include "snmp_device.h"

#include <algorithm>
#include <charconv>
#include <memory>

namespace {

using std::chrono::milliseconds;
using std::chrono::steady_clock;

// A lost packet is sent again after this time.
constexpr milliseconds resendTime{1000};

// As printers' tools write the identifiers of makers.
std::string toText(const oid* numbers, std::size_t count) {
    constexpr std::string_view enterprises = ".1.3.6.1.4.1.";
    std::string text;
    for (std::size_t i = 0; i < count; ++i)
        text += "." + std::to_string(numbers[i]);
    if (text.starts_with(enterprises))
        text.replace(0, enterprises.size(), ".iso.org.dod.internet.private.enterprises.");
    return text;
}

SnmpValue toValue(const variable_list& variable) {
    SnmpValue value;
    switch (variable.type) {
        case ASN_OCTET_STR:
            value.text.emplace(reinterpret_cast<const char*>(variable.val.string),
                               variable.val_len);
            break;
        case ASN_OBJECT_ID:
            value.text = toText(variable.val.objid, variable.val_len / sizeof(oid));
            break;
        case ASN_INTEGER:
        case ASN_COUNTER:
        case ASN_GAUGE:
        case ASN_TIMETICKS:
            value.number = static_cast<std::uint32_t>(*variable.val.integer);
            break;
    }
    return value;
}

struct FreePdu {
    void operator()(snmp_pdu* pdu) const { snmp_free_pdu(pdu); }
};

}  // namespace

ObjectId parseObjectId(std::string_view text) {
    ObjectId object;
    while (!text.empty()) {
        if (!text.starts_with('.'))
            return {};
        std::uint32_t number = 0;
        const auto [end, error] =
            std::from_chars(text.data() + 1, text.data() + text.size(), number);
        if (error != std::errc() || object.size() == MAX_OID_LEN)
            return {};
        object.push_back(number);
        text.remove_prefix(end - text.data());
    }
    return object;
}

SnmpDevice::SnmpDevice(const std::string& address, const std::string& community,
                       milliseconds patience)
    : patience_(patience) {
    // Without the protocol, the address could name any other way that the library knows.
    std::string peer = "udp:" + address;
    std::string name = community;
    snmp_session settings;
    snmp_sess_init(&settings);
    settings.version = SNMP_VERSION_1;
    settings.peername = peer.data();
    settings.community = reinterpret_cast<u_char*>(name.data());
    settings.community_len = name.size();
    session_ = snmp_sess_open(&settings);
}

SnmpDevice::~SnmpDevice() {
    if (session_)
        snmp_sess_close(session_);
}

std::optional<SnmpDevice::Found> SnmpDevice::ask(int pduType, const ObjectId& object) {
    if (!session_ || object.empty() || patience_ <= milliseconds::zero())
        return std::nullopt;
    snmp_session& settings = *snmp_sess_session(session_);
    settings.timeout = std::chrono::microseconds(std::min(patience_, resendTime)).count();
    settings.retries = static_cast<int>(patience_ / resendTime) - 1;
    settings.retries = std::max(settings.retries, 0);

    snmp_pdu* const question = snmp_pdu_create(pduType);
    snmp_add_null_var(question, object.data(), object.size());
    snmp_pdu* received = nullptr;
    const auto start = steady_clock::now();
    const int status = snmp_sess_synch_response(session_, question, &received);
    const std::unique_ptr<snmp_pdu, FreePdu> answer(received);
    patience_ =
        status == STAT_TIMEOUT
            ? milliseconds::zero()
            : patience_ - std::chrono::duration_cast<milliseconds>(steady_clock::now() - start);
    if (status != STAT_SUCCESS || !answer || answer->errstat != SNMP_ERR_NOERROR ||
        !answer->variables)
        return std::nullopt;
    const variable_list& variable = *answer->variables;
    return Found{{variable.name, variable.name + variable.name_length}, toValue(variable)};
}

std::optional<SnmpValue> SnmpDevice::get(const ObjectId& object) {
    auto found = ask(SNMP_MSG_GET, object);
    // A confused device may answer about another object.
    if (!found || found->object != object)
        return std::nullopt;
    return std::move(found->value);
}

std::vector<SnmpValue> SnmpDevice::walk(const ObjectId& object, std::size_t limit) {
    std::vector<SnmpValue> values;
    ObjectId last = object;
    while (values.size() < limit) {
        auto found = ask(SNMP_MSG_GETNEXT, last);
        // Objects come in order; a device that goes back would never end.
        if (!found || found->object <= last ||
            !std::equal(object.begin(), object.end(), found->object.begin(),
                        found->object.begin() + std::min(object.size(), found->object.size())))
            break;
        last = std::move(found->object);
        values.push_back(std::move(found->value));
    }
    return values;
}
