#include "entry/capabilities/device_capability_proxy.h"

#include <algorithm>
#include <cstring>

#include "entry/capabilities/device_capability_cache.h"
#include "entry/capabilities/device_capability_handler.h"
#include "entry/component_factory.h"
#include "entry/module_state.h"

namespace {

// Works out everything that may be asked next: nearly all the time goes into opening the settings.
void fillCache(DeviceCapabilityCache& cache, DeviceCapabilityHandler& handler, WORD known) {
    for (const Capability& capability : capabilities) {
        if (!capability.isKept || capability.index == known)
            continue;
        try {
            if (const auto answer = handler.query(capability.index, true))
                cache.store(capability, *answer);
            else if (handler.hasSettings())
                cache.storeNoAnswer(capability);
        } catch (const std::exception&) {
            // It fails again for whoever asks for it.
        }
    }
}

}  // namespace

std::optional<CapabilityAnswer> DeviceCapabilityProxy::findAnswer(const Capability& capability,
                                                                  bool withOutput) {
    ComponentFactory factory(call_);
    // Who gives a buffer for a mere number wants it for the DEVMODE at hand.
    if (!capability.isKept || (withOutput && !capability.isList()))
        return DeviceCapabilityHandler(call_.environment(), factory, devmode_)
            .query(capability.index, withOutput);
    // All others share the answers, which no single document may shape.
    DeviceCapabilityCache cache(call_, deviceName_);
    if (auto kept = cache.query(capability); kept || cache.hasNoAnswer(capability))
        return kept;
    DeviceCapabilityHandler handler(call_.environment(), factory, nullptr);
    auto answer = handler.query(capability.index, withOutput);
    if (answer && cache.store(capability, *answer))
        fillCache(cache, handler, capability.index);
    return answer;
}

bool DeviceCapabilityProxy::query(WORD index, void* output, DWORD& result) {
    const auto* const capability = std::ranges::find(capabilities, index, &Capability::index);
    if (capability == std::end(capabilities))
        return false;
    auto answer = findAnswer(*capability, output != nullptr);
    if (!answer)
        return false;
    if (capability->isKept && capability->isList())
        keepToCount(*capability, output != nullptr, *answer);
    if (output && !answer->list.empty())
        std::memcpy(output, answer->list.data(),
                    std::min<ULONGLONG>(answer->list.size(),
                                        ULONGLONG{answer->result} * capability->elementSize));
    result = answer->result;
    return true;
}

// The caller's buffer holds as many elements as the thread was told last. Since then the printer
// may have been configured anew, by anybody.
void DeviceCapabilityProxy::keepToCount(const Capability& capability, bool withOutput,
                                        CapabilityAnswer& answer) {
    ThreadCache* const cache = moduleState().threadSlot().valueOrNew();
    if (!cache)
        return;
    const std::pair list(call_.printer().getPrinterName(), capability.countedList);
    if (!withOutput) {
        cache->capabilityCounts[list] = answer.result;
        return;
    }
    const auto told = cache->capabilityCounts.find(list);
    if (told != cache->capabilityCounts.end() && told->second < answer.result)
        answer.result = told->second;
}
