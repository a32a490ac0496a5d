/*
 * Sends requests for several SNMP objects in one call of the communication module and sorts out
 * the values. Creation looks up all functions before it opens the session, and the destructor
 * closes it. Each request first works out how many values to expect, since the caller's side must
 * provide the room for them. The session keeps pointers into the module but not the module itself,
 * which therefore has to stay loaded.
 */
#include "database/device/snmp_session.h"

#include <algorithm>

namespace {

constexpr DWORD connectAttempts = 3;
constexpr DWORD getBulkRequest = 0xA5;

// How many values answer the request.
std::size_t valueCount(const SnmpSession::Request& request) {
    const std::size_t objects = request.objectIds.size();
    if (request.pduType != getBulkRequest)
        return objects;
    // Without this the unsigned subtraction below would wrap around to a huge count.
    if (objects < request.nonRepeaters)
        return 0;
    return (objects - request.nonRepeaters) * request.maxRepetitions + request.nonRepeaters;
}

// The pointers lead into the strings of `objectIds`, which must stay unchanged while they are
// used.
std::vector<const char*> copySnmpOidArray(const std::vector<std::string>& objectIds) {
    std::vector<const char*> pointers;
    for (const std::string& objectId : objectIds)
        pointers.push_back(objectId.c_str());
    return pointers;
}

}  // namespace

std::unique_ptr<SnmpSession> SnmpSession::create(const DllFile& module, const std::string& address,
                                                 const std::string& community) {
    std::unique_ptr<SnmpSession> session(new SnmpSession);
    decltype(&::MSnmpCreateSession) open = nullptr;
    // If a function is missing, `session_` is still 0, so the destructor doesn't call a `close_`
    // that may be null.
    if (!module.find(open, "MSnmpCreateSession") ||
        !module.find(session->close_, "MSnmpCloseSession") ||
        !module.find(session->requestStrings_, "MSnmpRequestszValue") ||
        !module.find(session->requestDwords_, "MSnmpRequestdwValue") ||
        !module.find(session->requestQwords_, "MSnmpRequestqwValue"))
        return nullptr;
    session->session_ = open(address.c_str(), community.c_str(), connectAttempts, 0);
    return session->session_ == 0 ? nullptr : std::move(session);
}

SnmpSession::~SnmpSession() {
    if (session_ != 0)
        close_(session_);
}

bool SnmpSession::getStrings(const Request& request, DWORD textSize,
                             std::vector<std::string>& texts) const {
    const std::size_t count = valueCount(request);
    if (count == 0)
        return false;
    // One zeroed buffer of textSize bytes per value. The vector must not grow once the pointers
    // are taken, as that could move the texts.
    std::vector<std::string> buffers(count, std::string(textSize, '\0'));
    std::vector<char*> pointers;
    for (std::string& buffer : buffers)
        pointers.push_back(buffer.data());
    DWORD status = 0;
    // The module's request functions answer 0 on failure. The temporary array of object pointers
    // lasts until the call is over. On failure `texts` is left untouched.
    if (requestStrings_(session_, request.pduType, copySnmpOidArray(request.objectIds).data(),
                        static_cast<DWORD>(request.objectIds.size()), pointers.data(), textSize,
                        static_cast<DWORD>(count), &status, request.nonRepeaters,
                        request.maxRepetitions) == 0)
        return false;
    for (std::string& buffer : buffers) {
        // Cuts the text at its first zero: "abc" in a buffer of 8 shrinks to 3. Without a zero,
        // find gives npos and the minimum keeps the whole buffer.
        buffer.resize(std::min(buffer.find('\0'), buffer.size()));
        texts.push_back(std::move(buffer));
    }
    return true;
}

template <class Function, class Value>
bool SnmpSession::getNumbers(Function function, const Request& request,
                             std::vector<Value>& values) const {
    // Replaces the old content, where getStrings appends. After a failed request the vector still
    // has the expected size, so its values count only if the result is true.
    values.assign(valueCount(request), 0);
    DWORD status = 0;
    return !values.empty() &&
           function(session_, request.pduType, copySnmpOidArray(request.objectIds).data(),
                    static_cast<DWORD>(request.objectIds.size()), values.data(),
                    static_cast<DWORD>(values.size()), &status, request.nonRepeaters,
                    request.maxRepetitions) != 0;
}

bool SnmpSession::getDwords(const Request& request, std::vector<DWORD>& values) const {
    return getNumbers(requestDwords_, request, values);
}

bool SnmpSession::getQwords(const Request& request, std::vector<ULONGLONG>& values) const {
    return getNumbers(requestQwords_, request, values);
}
