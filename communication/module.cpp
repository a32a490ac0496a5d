// The exports of the communication module. This one reads objects by SNMP; it has no bidirectional
// port, and the device management functions tell what any maker's printer does.
#include <dlfcn.h>
#include <windows.h>

#include <algorithm>
#include <map>
#include <memory>
#include <mutex>

#include "database/device/communication_functions.h"
#include "foundation/printer/printer_port.h"
#include "foundation/printer/xcv_port_config.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "printer_information.h"

namespace {

// Set when the module is attached; readPatience needs it to find the module's settings.
HMODULE ownModule;

// The library never gives back what it sets up once: it stays for the next time that this module is
// loaded.
void keepSnmpLibrary() {
    // Looks up which file the function was loaded from and opens that file once more with
    // RTLD_NODELETE. The handle is dropped on purpose: the flag alone keeps the library in memory.
    Dl_info library;
    if (dladdr(reinterpret_cast<const void*>(snmp_sess_open), &library))
        dlopen(library.dli_fname, RTLD_NOW | RTLD_NODELETE);
}

std::chrono::seconds readPatience() {
    constexpr int usual = 6;
    const int seconds =
        parseInt(readIniString(ownModule, u"Device_AnswerSeconds", u"communication_scope"));
    // Zero and negative settings fall back to the usual 6 seconds.
    return std::chrono::seconds(seconds > 0 ? seconds : usual);
}

// What one caller asks one device.
struct Conversation {
    // Kept as an address to compare, since equal pointers mean the same caller. With a user, the
    // field below points to the same record, which must still exist when connect creates the
    // device.
    const void* security = nullptr;
    const SnmpV3Settings* user = nullptr;
    std::shared_ptr<SnmpDevice> device;
    ObjectId object;
    // Filled by GetValueNum and handed out by the two EX requests.
    std::vector<SnmpObject> listed;
};

// Guards the map and the device pointers in it, which findDeviceOf reads across conversations. The
// object and the listed values aren't covered.
std::mutex conversationsLock;
std::map<DWORD, std::shared_ptr<Conversation>> conversations;

// Returns a shared pointer, so a conversation that another thread ends meanwhile lives on until
// this caller is done with it. An unknown handle gives null.
std::shared_ptr<Conversation> find(DWORD handle) {
    const std::lock_guard lock(conversationsLock);
    const auto found = conversations.find(handle);
    return found == conversations.end() ? nullptr : found->second;
}

DWORD begin(const void* security, bool byUser) {
    const auto conversation = std::make_shared<Conversation>();
    conversation->security = security;
    if (byUser)
        conversation->user = static_cast<const SnmpV3Settings*>(security);
    const std::lock_guard lock(conversationsLock);
    // One above the highest handle in use, starting at 1. With 1 and 3 open the next is 4; once 3
    // is closed, it is 2, so a number can come back after its conversation ended.
    const DWORD handle = conversations.empty() ? 1 : conversations.rbegin()->first + 1;
    conversations.emplace(handle, conversation);
    return handle;
}

DWORD end(DWORD handle) {
    const std::lock_guard lock(conversationsLock);
    // The number of erased entries: 1 for a known handle, 0 for an unknown one.
    return static_cast<DWORD>(conversations.erase(handle));
}

// Conversations with the same record of who asks are one caller's with one device. They share what
// time it may take, and the user, who can't talk twice at once.
std::shared_ptr<SnmpDevice> findDeviceOf(const void* security) {
    const std::lock_guard lock(conversationsLock);
    for (const auto& [handle, conversation] : conversations) {
        // Conversations without a record don't share, or all callers with a null pointer would end
        // up with one device.
        if (security && conversation->security == security && conversation->device)
            return conversation->device;
    }
    return nullptr;
}

// Keeps a device that is already there, whatever address comes later. The new one is built without
// the lock, because looking up a host may take seconds and would hold up other callers. Taking the
// lock earlier would also block forever in findDeviceOf, which locks the same mutex.
void connect(Conversation& conversation, const char* address, const char* community) {
    if (conversation.device)
        return;
    std::shared_ptr<SnmpDevice> device = findDeviceOf(conversation.security);
    if (!device)
        device =
            std::make_shared<SnmpDevice>(address, community, conversation.user, readPatience());
    // Other callers look through all conversations.
    const std::lock_guard lock(conversationsLock);
    conversation.device = std::move(device);
}

std::optional<SnmpValue> readObject(DWORD handle) {
    const auto conversation = find(handle);
    return conversation && conversation->device ? conversation->device->get(conversation->object)
                                                : std::nullopt;
}

// As much as fits, with its terminator.
void copyText(const std::string& text, char* buffer, DWORD size) {
    // With a size of 5, "printer" becomes "prin" and a terminator. A size of 0 writes nothing.
    if (size > 0)
        buffer[text.copy(buffer, size - 1)] = '\0';
}

}  // namespace

MODULE_EXPORT BOOL WINAPI DllMain(HINSTANCE module, DWORD reason, LPVOID) {
    if (reason == DLL_PROCESS_ATTACH) {
        ownModule = module;
        keepSnmpLibrary();
    }
    return TRUE;
}

DWORD PMGetWinPrnAddrW(const WCHAR* printerName, DWORD, DWORD size, char* address, DWORD) {
    std::u16string port, server;
    if (!printerName || !address || !getPrinterPort(printerName, port, server))
        return ERROR_INVALID_PARAMETER;
    const std::string host =
        wideToMultiByte(XcvPortConfig(port, server).hostAddress(), CP_THREAD_ACP);
    // The terminator needs room too: a host of 11 characters takes a size of at least 12. A host
    // that is too long is refused, since copyText would cut it to a different address.
    if (host.empty() || host.size() >= size)
        return ERROR_NOT_FOUND;
    copyText(host, address, size);
    return ERROR_SUCCESS;
}

// The mode decides whether the record is read as a user's settings. The functions of this group
// return 1 for success and 0 for failure, whereas the PM functions return an error code.
DWORD MIBEnableSNMP(DWORD* handle, DWORD mode, const void* security) {
    *handle = begin(security, mode == mibByUser);
    return 1;
}

DWORD MIBLoadModule(DWORD* handle) {
    return MIBEnableSNMP(handle, mibByCommunity, nullptr);
}

DWORD MIBUnloadModule(DWORD handle) {
    return end(handle);
}

DWORD MIBDisableSNMP(DWORD handle) {
    return MIBUnloadModule(handle);
}

// Chooses the object that later requests read, and connects on the first call. It can be called
// again for another object on the same device. An identifier that can't be parsed gives 0, but the
// device stays connected.
DWORD MIBSetupCommunication(DWORD handle, const char* address, const char* community,
                            const char* objectId, DWORD, DWORD) {
    const auto conversation = find(handle);
    if (!conversation)
        return 0;
    connect(*conversation, address, community);
    const ObjectId object = parseObjectId(objectId);
    // Values listed for the former object mustn't be handed out as those of the new one.
    if (object != conversation->object)
        conversation->listed.clear();
    conversation->object = object;
    return !object.empty();
}

// Reports whether the handle is known and keeps the device and the listed values; they go when the
// module is unloaded.
DWORD MIBEndCommunication(DWORD handle) {
    return find(handle) != nullptr;
}

// Asks the device anew at each call. An object that holds a number gives 0 here, as one that holds
// text does in MIBRequestdwValue.
DWORD MIBRequestValue(DWORD handle, DWORD, char* text, DWORD size, DWORD) {
    const auto value = readObject(handle);
    if (!value || !value->text)
        return 0;
    copyText(*value->text, text, size);
    return 1;
}

DWORD MIBRequestdwValue(DWORD handle, DWORD, DWORD* number, DWORD) {
    const auto value = readObject(handle);
    if (!value || !value->number)
        return 0;
    *number = *value->number;
    return 1;
}

// The values stay for the requests that follow.
DWORD GetValueNum(DWORD handle, DWORD valuesInPacket, DWORD packets) {
    const auto conversation = find(handle);
    if (!conversation || !conversation->device)
        return 0;
    // Widened before multiplying, because a product of two DWORDs could wrap: 65536 times 65536
    // would be 0. For 10 values in each of 3 packets, at most 30 are read; fewer come back if the
    // table ends sooner.
    conversation->listed =
        conversation->device->walk(conversation->object, std::size_t{valuesInPacket} * packets);
    return static_cast<DWORD>(conversation->listed.size());
}

// Needs GetValueNum first. If fewer values are listed than requested, nothing is written. The
// caller provides as many buffers as the count says, each of the given size; an object without
// text gives an empty string.
DWORD MIBRequestValueEX(DWORD handle, char* const* texts, DWORD size, DWORD count) {
    const auto conversation = find(handle);
    if (!conversation || conversation->listed.size() < count)
        return 0;
    for (DWORD i = 0; i < count; ++i)
        copyText(conversation->listed[i].value.text.value_or(""), texts[i], size);
    return 1;
}

DWORD MIBRequestdwValueEX(DWORD handle, DWORD* numbers, DWORD count) {
    const auto conversation = find(handle);
    if (!conversation || conversation->listed.size() < count)
        return 0;
    // An object without a number becomes 0, which keeps the positions in line with those of the
    // texts.
    std::transform(conversation->listed.begin(), conversation->listed.begin() + count, numbers,
                   [](const SnmpObject& object) { return object.value.number.value_or(0); });
    return 1;
}

// Success means that a handle exists, not that the device answered: a session that couldn't be
// opened shows later, when objects come back empty.
DWORD PMDevOpen(const char* address, LONG, DWORD, DWORD* handle) {
    *handle = begin(nullptr, false);
    connect(*find(*handle), address, "public");
    return ERROR_SUCCESS;
}

DWORD PMDevOpenEx(const char* address, LONG, DWORD, DWORD* handle, DWORD securityMode,
                  const void* security) {
    // The same pointer is a user's record or the text of the community, depending on the mode.
    const bool byUser = securityMode == securityByUser;
    *handle = begin(security, byUser);
    connect(*find(*handle), address, byUser ? "" : static_cast<const char*>(security));
    return ERROR_SUCCESS;
}

DWORD PMDevClose(DWORD handle, DWORD) {
    return end(handle) ? ERROR_SUCCESS : ERROR_INVALID_HANDLE;
}

DWORD PMDevConnectInfo(DWORD, DWORD, DWORD, DWORD*) {
    return ERROR_SUCCESS;
}

// The mask goes both ways: unknown categories are struck from the caller's value, and the call
// fails only if none is left.
DWORD PMDevGetCategory(DWORD, DWORD, DWORD, DWORD* categories) {
    *categories &= PrinterInformation::knownCategories;
    return *categories ? ERROR_SUCCESS : ERROR_NOT_SUPPORTED;
}

DWORD PMDevGetInfo(DWORD handle, DWORD categories, DWORD, DWORD, DWORD, DWORD,
                   const void** record) {
    const auto conversation = find(handle);
    if (!conversation)
        return ERROR_INVALID_HANDLE;
    // The constructor asks the printer at once. The pointer is turned into one to the base before
    // it loses its type, so that the caller reads the base record and PMDevFreeInfo can find its
    // way back.
    const PMDevInformation* const information =
        new PrinterInformation(*conversation->device, categories);
    *record = information;
    return ERROR_SUCCESS;
}

void PMDevFreeInfo(const void* record, DWORD, DWORD) {
    // Goes back by the same steps: first to the base that was handed out, then to the class that
    // owns the records. Names and lists taken from the record end with it.
    delete static_cast<const PrinterInformation*>(static_cast<const PMDevInformation*>(record));
}

DWORD PMDevGetFuncCategory(DWORD, DWORD, DWORD, DWORD, DWORD*) {
    return ERROR_NOT_SUPPORTED;
}

DWORD PMDevGetFuncInfo(DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, const void**) {
    return ERROR_NOT_SUPPORTED;
}

// Nothing to free, as PMDevGetFuncInfo doesn't hand out a record.
void PMDevFreeFuncInfo(DWORD, const void*, DWORD, DWORD) {}

DWORD PMDevGetMediaTypeList(DWORD, DWORD, DWORD, DWORD, const PMDevMediaTypes**) {
    return ERROR_NOT_SUPPORTED;
}

void PMDevFreeMediaTypeList(const PMDevMediaTypes*, DWORD) {}

DWORD MorvaInitializeBidiApiV2W(BidiApiTable*) {
    return 0;
}

DWORD MorvaOpenPort2ExW(const WCHAR*, DWORD*, DWORD*, DWORD, const WCHAR*) {
    return 0;
}
