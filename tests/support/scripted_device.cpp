#include "support/scripted_device.h"

#include <gtest/gtest.h>
#include <platform/control.h>
#include <windows.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <numeric>

#include "database/device/qel_api_device.h"

namespace {

ScriptedDevice* device = nullptr;
std::string objectId;
// Ports, connections and records that the driver holds.
int taken = 0;

constexpr DWORD success = 0;
constexpr DWORD failure = 2;

bool answers() {
    ++device->questions;
    return device->answersLeft-- > 0;
}

DWORD giveAddress(char* address, DWORD size) {
    std::strncpy(address, "127.0.0.1", size);
    return success;
}

// A list as the modules hand it out.
template <class Item>
struct List {
    explicit List(const std::vector<Item>& items) {
        for (const Item& item : items)
            pointers.push_back(&item);
        record = {static_cast<DWORD>(pointers.size()), pointers.data()};
    }
    std::vector<const Item*> pointers;
    PMDevList<Item> record;
};

struct Information {
    PMDevSystem system{device->name.c_str(), 0, device->memorySize};
    List<PMDevTray> trays{device->trays};
    List<QelTray> qelTrays{device->qelTrays};
    List<DWORD> options{device->options};
    List<DWORD> localOptions{device->localOptions};
    PMDevColor color{device->colorCount};
    List<PMDevFlaggedName> names{device->flaggedNames};
    PMDevFlaggedNames flaggedNames{{}, names.record.count, names.record.items};
    PMDevInformation record{};
};
struct Functions {
    List<PMDevInterpreter> interpreters{device->interpreters};
    List<PMDevText> texts{device->deviceTexts};
    List<DWORD> genericFunctions{device->genericFunctions};
    PMDevFunctionInformation record{};
};
std::unique_ptr<Information> information;
std::unique_ptr<Functions> functions;
std::unique_ptr<List<PMDevMediaType>> mediaTypeList;

DWORD selectKnown(const std::set<DWORD>& known, DWORD& categories) {
    DWORD found = 0;
    for (DWORD category : known)
        found |= categories & category;
    if (found != categories || !answers())
        return failure;
    return success;
}

struct BidiPortFunctions {
    static void close(DWORD) { --taken; }
    static DWORD request(DWORD, DWORD* context, DWORD value, const DWORD* again) {
        *context = 77;
        return value == bidiQuestions && *again == value && answers();
    }
    static DWORD readModelName(DWORD, DWORD, WCHAR* name, DWORD capacity) {
        device->modelName.copy(name, capacity);
        return answers();
    }
    static DWORD readData(DWORD context, DWORD question, void* buffer, DWORD capacity,
                          DWORD* size) {
        EXPECT_EQ(context, 77u);
        const auto give = [&](const void* data, std::size_t elements, std::size_t count,
                              std::size_t elementSize) -> DWORD {
            *size = static_cast<DWORD>(elements);
            if (buffer)
                std::memcpy(buffer, data, std::min<std::size_t>(elements, capacity) * elementSize);
            return static_cast<DWORD>(count);
        };
        // The question for the size is no question of its own.
        if (buffer && !answers())
            return 0xFFFFFFFF;
        if (const auto found = device->numbers.find(question); found != device->numbers.end())
            return give(found->second.data(), found->second.size(), found->second.size(),
                        sizeof(DWORD));
        if (const auto found = device->bytes.find(question); found != device->bytes.end())
            return give(found->second.data(), found->second.size(), found->second.size(), 1);
        if (const auto found = device->texts.find(question); found != device->texts.end()) {
            std::string all;
            for (const std::string& text : found->second)
                all.append(text).push_back('\0');
            return give(all.data(), all.size(), found->second.size(), 1);
        }
        *size = 1;
        return 0xFFFFFFFF;
    }
    static DWORD lastError() { return 55; }
};

// The texts below the present object, in their order.
std::vector<std::string> listedTexts() {
    std::vector<std::string> texts;
    for (const auto& [id, text] : device->textObjects) {
        if (id.starts_with(objectId + "."))
            texts.push_back(text);
    }
    return texts;
}

// By the functions that the contract declares: a stand-in that strays from it doesn't compile.
template <class Function>
FARPROC as(Function* function) {
    return reinterpret_cast<FARPROC>(function);
}
#define EXPORT(name, ...) \
    { #name, as < decltype(name)>(__VA_ARGS__) }

platform::ModuleExports managementExports() {
    return {
        EXPORT(PMDevOpen,
               [](const char* address, LONG, DWORD, DWORD* handle) -> DWORD {
                   device->askedAddress = address;
                   *handle = 5;
                   taken += device->hasManagement;
                   return device->hasManagement ? success : failure;
               }),
        EXPORT(PMDevClose, [](DWORD, DWORD) -> DWORD { return --taken, success; }),
        EXPORT(PMDevConnectInfo,
               [](DWORD handle, DWORD, DWORD, DWORD*) -> DWORD {
                   return handle == 5 ? device->connectError : failure;
               }),
        EXPORT(PMDevGetCategory,
               [](DWORD, DWORD, DWORD, DWORD* categories) -> DWORD {
                   return selectKnown(device->categories, *categories);
               }),
        EXPORT(
            PMDevGetInfo,
            [](DWORD, DWORD categories, DWORD, DWORD, DWORD, DWORD, const void** record) -> DWORD {
                if (!answers())
                    return failure;
                information = std::make_unique<Information>();
                PMDevInformation& told = information->record;
                const auto tell = [&](DWORD category, auto& entry, const auto* value) {
                    if (categories & category)
                        entry = value;
                };
                tell(PMDevSystemName, told.system, &information->system);
                const bool isQel = !device->qelTrays.empty();
                tell(PMDevTrays, told.trays,
                     isQel ? static_cast<const void*>(&information->qelTrays.record)
                           : &information->trays.record);
                tell(PMDevOptions, told.options, &information->options.record);
                tell(PMDevLocalOptions, told.localOptions, &information->localOptions.record);
                tell(PMDevColors, told.color, &information->color);
                tell(PMDevFlaggedNameList, told.flaggedNames, &information->flaggedNames);
                tell(PMDevSystemMemory, told.memory, &device->memory);
                *record = &told;
                ++taken;
                return success;
            }),
        // Also takes lists of interpreters back.
        EXPORT(PMDevFreeInfo,
               [](const void* record, DWORD kind, DWORD) {
                   EXPECT_TRUE(record);
                   EXPECT_TRUE(kind == 4 || kind == PMDevInterpreterKind);
                   --taken;
               }),
        EXPORT(PMDevGetFuncCategory,
               [](DWORD, DWORD, DWORD, DWORD, DWORD* categories) -> DWORD {
                   return selectKnown(device->functionCategories, *categories);
               }),
        EXPORT(PMDevGetFuncInfo,
               [](DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, const void** record) -> DWORD {
                   if (!answers())
                       return failure;
                   functions = std::make_unique<Functions>();
                   PMDevFunctionInformation& told = functions->record;
                   told.interpreters = &functions->interpreters.record;
                   told.texts = &functions->texts.record;
                   told.functionSwitch = &device->functionSwitch;
                   told.copyControl = &device->copyControl;
                   told.genericFunctions = &functions->genericFunctions.record;
                   *record = &told;
                   ++taken;
                   return success;
               }),
        EXPORT(PMDevFreeFuncInfo, [](DWORD, const void*, DWORD, DWORD) { --taken; }),
    };
}

platform::ModuleExports communicationExports() {
    platform::ModuleExports exports{
        EXPORT(PMGetWinPrnAddrW,
               [](const WCHAR*, DWORD, DWORD size, char* address, DWORD) -> DWORD {
                   return giveAddress(address, size);
               }),
        EXPORT(PMDevOpenEx,
               [](const char* address, LONG, DWORD, DWORD* handle, DWORD securityMode,
                  const void* security) -> DWORD {
                   device->askedAddress = address;
                   device->securityMode = securityMode;
                   if (securityMode == securityByUser)
                       device->userName = static_cast<const SnmpV3Settings*>(security)->userName;
                   else
                       device->community = static_cast<const char*>(security);
                   *handle = 5;
                   taken += device->hasManagement;
                   return device->hasManagement ? success : failure;
               }),
        EXPORT(PMDevGetMediaTypeList,
               [](DWORD, DWORD, DWORD, DWORD, const PMDevMediaTypes** list) -> DWORD {
                   if (!answers())
                       return failure;
                   mediaTypeList = std::make_unique<List<PMDevMediaType>>(device->mediaTypes);
                   *list = &mediaTypeList->record;
                   ++taken;
                   return success;
               }),
        EXPORT(PMDevFreeMediaTypeList, [](const PMDevMediaTypes*, DWORD) { --taken; }),
        EXPORT(MIBLoadModule,
               [](DWORD* handle) -> DWORD {
                   ++taken;
                   return *handle = 6;
               }),
        EXPORT(MIBUnloadModule, [](DWORD) -> DWORD { return --taken, 1; }),
        EXPORT(MIBSetupCommunication,
               [](DWORD, const char*, const char*, const char* object, DWORD, DWORD) -> DWORD {
                   objectId = object;
                   return 1;
               }),
        EXPORT(MIBEndCommunication, [](DWORD) -> DWORD { return 1; }),
        EXPORT(MIBRequestValue,
               [](DWORD, DWORD, char* text, DWORD size, DWORD) -> DWORD {
                   const auto found = device->textObjects.find(objectId);
                   if (!answers() || found == device->textObjects.end())
                       return 0;
                   std::strncpy(text, found->second.c_str(), size);
                   return 1;
               }),
        EXPORT(MIBRequestdwValue,
               [](DWORD, DWORD, DWORD* value, DWORD) -> DWORD {
                   const auto found = device->numberObjects.find(objectId);
                   if (!answers() || found == device->numberObjects.end())
                       return 0;
                   *value = found->second;
                   return 1;
               }),
        EXPORT(GetValueNum,
               [](DWORD, DWORD, DWORD) -> DWORD {
                   return answers() ? static_cast<DWORD>(listedTexts().size()) : 0;
               }),
        EXPORT(MIBRequestValueEX,
               [](DWORD, char* const* texts, DWORD size, DWORD count) -> DWORD {
                   const std::vector<std::string> listed = listedTexts();
                   for (DWORD i = 0; i < count; ++i)
                       std::strncpy(texts[i], listed.at(i).c_str(), size);
                   return answers();
               }),
        EXPORT(MIBRequestdwValueEX, [](DWORD, DWORD*, DWORD) -> DWORD { return 0; }),
        EXPORT(MSnmpCreateSession,
               [](const char*, const char*, DWORD, DWORD) -> DWORD {
                   ++taken;
                   return 8;
               }),
        EXPORT(MSnmpCloseSession, [](DWORD) { --taken; }),
        // Every value is its place in the answer.
        EXPORT(MSnmpRequestszValue,
               [](DWORD, DWORD, const char* const*, DWORD, char* const* texts, DWORD size,
                  DWORD count, DWORD*, DWORD, DWORD) -> DWORD {
                   for (DWORD i = 0; i < count; ++i)
                       std::strncpy(texts[i], std::to_string(i).c_str(), size);
                   return answers();
               }),
        EXPORT(MSnmpRequestdwValue,
               [](DWORD, DWORD, const char* const*, DWORD, DWORD* values, DWORD count, DWORD*,
                  DWORD, DWORD) -> DWORD {
                   std::iota(values, values + count, 0);
                   return answers();
               }),
        EXPORT(MSnmpRequestqwValue,
               [](DWORD, DWORD, const char* const*, DWORD, ULONGLONG* values, DWORD count, DWORD*,
                  DWORD, DWORD) -> DWORD {
                   std::iota(values, values + count, ULONGLONG{1} << 32);
                   return answers();
               }),
        EXPORT(MorvaInitializeBidiApiV2W,
               [](BidiApiTable* table) -> DWORD {
                   table->closePort = BidiPortFunctions::close;
                   table->request = BidiPortFunctions::request;
                   table->readModelName = BidiPortFunctions::readModelName;
                   table->readData = BidiPortFunctions::readData;
                   table->lastError = BidiPortFunctions::lastError;
                   return 1;
               }),
        EXPORT(MorvaOpenPort2ExW,
               [](const WCHAR*, DWORD* port, DWORD* state, DWORD, const WCHAR*) -> DWORD {
                   if (!device->hasBidiPort)
                       return 0;
                   *port = 7;
                   *state = device->portState;
                   ++taken;
                   return 1;
               }),
    };
    exports.merge(managementExports());
    return exports;
}

}  // namespace

ScriptedDevice::ScriptedDevice() {
    device = this;
    taken = 0;
}

ScriptedDevice::~ScriptedDevice() {
    EXPECT_EQ(taken, 0) << "not given back";
    information.reset();
    functions.reset();
    mediaTypeList.reset();
    device = nullptr;
}

void ScriptedDevice::offerCommunicationModule(const std::u16string& path) {
    platform::setModuleExports(path, communicationExports());
}

void ScriptedDevice::offerQelApi() {
    platform::ModuleExports exports = managementExports();
    exports.insert(
        EXPORT(PMGetWinPrnAddr, [](const char*, DWORD, DWORD size, char* address, DWORD) -> DWORD {
            return giveAddress(address, size);
        }));
    platform::setModuleExports(u"QelApi.dll", exports);
}
