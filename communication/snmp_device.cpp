/*
 * Reads SNMP objects from one device within a single allowance of time. The constructor opens the
 * session and, for a user, exchanges a greeting first. Both get and walk go through ask, which has
 * exchange send one question and wait until the callback receive has stored the answer. Opening
 * and each exchange are charged to patience_; once it is used up, ask returns nothing without
 * sending. The waiting flag and the answer are shared with the callback, so an object can carry
 * one question at a time.
 */
#include "snmp_device.h"

#include <net-snmp/library/large_fd_set.h>
#include <resolv.h>

#include <algorithm>
#include <charconv>
#include <utility>

namespace {

using std::chrono::milliseconds;
using std::chrono::steady_clock;
using namespace std::chrono_literals;

// A lost packet is sent again after this time.
constexpr milliseconds resendTime = 1s;

// As printers' tools write the identifiers of makers.
std::string toText(const oid* numbers, std::size_t count) {
    constexpr std::string_view enterprises = ".1.3.6.1.4.1.";
    std::string text;
    for (std::size_t i = 0; i < count; ++i)
        text += "." + std::to_string(numbers[i]);
    // The dot at the end of the prefix matters: .1.3.6.1.4.1.99999 gets the names, while
    // .1.3.6.1.4.10.5 stays in numbers.
    if (text.starts_with(enterprises))
        text.replace(0, enterprises.size(), ".iso.org.dod.internet.private.enterprises.");
    return text;
}

SnmpValue toValue(const variable_list& variable) {
    SnmpValue value;
    // Other types leave both fields empty, so a value can exist and hold neither text nor number.
    switch (variable.type) {
        case ASN_OCTET_STR:
            value.text.emplace(reinterpret_cast<const char*>(variable.val.string),
                               variable.val_len);
            break;
        case ASN_OBJECT_ID:
            // The length counts bytes, not numbers.
            value.text = toText(variable.val.objid, variable.val_len / sizeof(oid));
            break;
        case ASN_INTEGER:
        case ASN_COUNTER:
        case ASN_GAUGE:
        case ASN_TIMETICKS:
            // Cut to 32 bits without a sign; whoever expects negative numbers has to cast back.
            value.number = static_cast<std::uint32_t>(*variable.val.integer);
            break;
    }
    return value;
}

// Silent name servers would otherwise keep this thread waiting for longer than any device may.
class ShortLookups {
public:
    ShortLookups() {
        // The resolver's state must be set up before it is changed, or its first use would load
        // the defaults over these values.
        if (!(_res.options & RES_INIT))
            res_init();
        seconds_ = std::exchange(_res.retrans, 1);
        attempts_ = std::exchange(_res.retry, 1);
    }
    ~ShortLookups() {
        _res.retrans = seconds_;
        _res.retry = attempts_;
    }
    ShortLookups(const ShortLookups&) = delete;
    ShortLookups& operator=(const ShortLookups&) = delete;

private:
    int seconds_, attempts_;
};

struct SocketSet : netsnmp_large_fd_set {
    SocketSet() { netsnmp_large_fd_set_init(this, FD_SETSIZE); }
    ~SocketSet() { netsnmp_large_fd_set_cleanup(this); }
    SocketSet(const SocketSet&) = delete;
    SocketSet& operator=(const SocketSet&) = delete;
};

}  // namespace

ObjectId parseObjectId(std::string_view text) {
    ObjectId object;
    while (!text.empty()) {
        if (!text.starts_with('.'))
            return {};
        std::uint32_t number = 0;
        // Each part is a dot and a number that fits 32 bits. ".1.3" gives {1, 3}; "1.3", ".1..3"
        // and ".1x" give an empty identifier, which ask refuses to send.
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
                       const SnmpV3Settings* user, milliseconds patience)
    : patience_(patience) {
    // The settings want a pointer to writable characters. The library copies them on opening, so a
    // local string is enough.
    std::string name = community;
    snmp_session settings;
    snmp_sess_init(&settings);
    settings.version = SNMP_VERSION_1;
    settings.community = reinterpret_cast<u_char*>(name.data());
    settings.community_len = name.size();
    // In microseconds, so 1000000. A patience of 6 seconds allows 6 repetitions.
    settings.timeout = resendTime / 1us;
    settings.retries = static_cast<int>(patience / resendTime);
    // A user that can't be prepared leaves the session null, and each later question then finds
    // nothing.
    if (user && !user_.emplace(*user).prepare(settings))
        return;
    const ShortLookups lookups;
    const auto start = steady_clock::now();
    open(settings, address);
    patience_ -= std::chrono::duration_cast<milliseconds>(steady_clock::now() - start);
    // Setting the pointer to null keeps the destructor from closing the session again.
    if (session_ && user && !introduceUser())
        snmp_sess_close(std::exchange(session_, nullptr));
}

SnmpDevice::~SnmpDevice() {
    if (session_)
        snmp_sess_close(session_);
}

// Without the protocol, the address could name any other way that the library knows.
void SnmpDevice::open(snmp_session& settings, const std::string& address) {
    const auto openAs = [&](std::string peer) {
        settings.peername = peer.data();
        session_ = snmp_sess_open(&settings);
    };
    // Two different colons mean IPv6: "::1" becomes "udp6:[::1]". "printer:161" has one colon, so
    // it is a host with a port.
    const bool isIpv6 = address.find(':') != address.rfind(':');
    if (isIpv6)
        return openAs("udp6:" + (address.starts_with('[') ? address : '[' + address + ']'));
    openAs("udp:" + address);
    // A name may stand for an IPv6 address alone.
    if (!session_)
        openAs("udp6:" + address);
}

// Called by the library while exchange reads or checks for timeouts. A repeated packet means
// waiting on; any other event ends the wait, and without a message the answer stays null. The
// library frees its own packet afterwards, hence the copy.
int SnmpDevice::receive(int event, snmp_session*, int, snmp_pdu* answer, void* device) {
    if (event == NETSNMP_CALLBACK_OP_RESEND)
        return 1;
    auto& self = *static_cast<SnmpDevice*>(device);
    self.isWaiting_ = false;
    if (event == NETSNMP_CALLBACK_OP_RECEIVED_MESSAGE)
        self.answer_.reset(snmp_clone_pdu(answer));
    return 1;
}

// The library's own way to wait for an answer doesn't end while packets that are none keep coming.
SnmpDevice::Pdu SnmpDevice::exchange(Pdu question) {
    // On failure the question is still ours and is freed on return. Once sent, it belongs to the
    // library, so it is released below.
    if (snmp_sess_async_send(session_, question.get(), receive, this) == 0)
        return nullptr;
    question.release();
    isWaiting_ = true;
    const auto end = steady_clock::now() + patience_;
    while (isWaiting_ && patience_ > milliseconds::zero()) {
        SocketSet sockets;
        int count = 0;
        int waitsForever = 0;
        // 2500 ms become 2 seconds and 500000 microseconds. The call below shortens this if a
        // packet is due to be sent again sooner.
        timeval pause{patience_ / 1s, patience_ % 1s / 1us};
        snmp_sess_select_info2(session_, &count, &sockets, &pause, &waitsForever);
        if (netsnmp_large_fd_set_select(count, &sockets, nullptr, nullptr, &pause) > 0)
            snmp_sess_read2(session_, &sockets);
        if (isWaiting_)
            snmp_sess_timeout(session_);
        // Reckoned from the fixed end in each turn, so unrelated packets can't lengthen the wait.
        patience_ = std::chrono::duration_cast<milliseconds>(end - steady_clock::now());
    }
    return std::move(answer_);
}

bool SnmpDevice::introduceUser() {
    // The answer itself is dropped; the next step works with the session.
    exchange(Pdu(SnmpUser::makeGreeting()));
    return user_->introduce(*snmp_sess_session(session_));
}

std::optional<SnmpObject> SnmpDevice::ask(int pduType, const ObjectId& object) {
    if (!session_ || object.empty() || patience_ <= milliseconds::zero())
        return std::nullopt;
    Pdu question(snmp_pdu_create(pduType));
    snmp_add_null_var(question.get(), object.data(), object.size());
    const Pdu answer = exchange(std::move(question));
    // An error that the device reports counts as no answer.
    if (!answer || answer->errstat != SNMP_ERR_NOERROR || !answer->variables)
        return std::nullopt;
    const variable_list& variable = *answer->variables;
    return SnmpObject{{variable.name, variable.name + variable.name_length}, toValue(variable)};
}

std::optional<SnmpValue> SnmpDevice::get(const ObjectId& object) {
    auto found = ask(SNMP_MSG_GET, object);
    // A confused device may answer about another object.
    if (!found || found->id != object)
        return std::nullopt;
    return std::move(found->value);
}

std::vector<SnmpObject> SnmpDevice::walk(const ObjectId& object, std::size_t limit) {
    std::vector<SnmpObject> objects;
    ObjectId last = object;
    while (objects.size() < limit) {
        auto found = ask(SNMP_MSG_GETNEXT, last);
        // Objects come in order; a device that goes back would never end.
        if (!found || found->id <= last ||
            !std::equal(object.begin(), object.end(), found->id.begin(),
                        found->id.begin() + std::min(object.size(), found->id.size())))
            break;
        last = found->id;
        objects.push_back(std::move(*found));
    }
    return objects;
}
