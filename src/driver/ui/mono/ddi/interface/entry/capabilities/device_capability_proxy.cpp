#include "entry/capabilities/device_capability_proxy.h"

#include <cstring>

#include "entry/capabilities/device_capability_cache.h"
#include "entry/capabilities/device_capability_handler.h"
#include "entry/component_factory.h"
#include "entry/module_state.h"

namespace {

// What the DC_ indices stand for; the private ones tell or do something new each time.
constexpr WORD firstKept = DC_FIELDS;
constexpr WORD lastKept = DC_MEDIATYPES;

bool isKept(WORD index) {
    return index >= firstKept && index <= lastKept;
}

// Lists about the same thing are as long as each other, so that callers count only one of them.
WORD countedList(WORD index) {
    switch (index) {
        case DC_PAPERSIZE:
        case DC_PAPERNAMES:
            return DC_PAPERS;
        case DC_BINNAMES:
            return DC_BINS;
        case DC_MEDIATYPENAMES:
            return DC_MEDIATYPES;
        default:
            return index;
    }
}

// Works out everything that may be asked next: nearly all the time goes into opening the settings.
void fillCache(DeviceCapabilityCache& cache, DeviceCapabilityHandler& handler, WORD known) {
    for (WORD index = firstKept; index <= lastKept; ++index) {
        if (index == known)
            continue;
        try {
            if (const auto answer = handler.query(index, true))
                cache.store(index, *answer);
            else if (handler.hasSettings())
                cache.storeNoAnswer(index);
        } catch (const std::exception&) {
            // It fails again for whoever asks for it.
        }
    }
}

}  // namespace

std::optional<CapabilityAnswer> DeviceCapabilityProxy::findAnswer(WORD index, bool withOutput) {
    ComponentFactory factory(call_);
    DeviceCapabilityHandler handler(call_.environment(), factory, devmode_);
    if (!isKept(index))
        return handler.query(index, withOutput);
    DeviceCapabilityCache cache(call_.environment(), deviceName_);
    const auto kept = cache.query(index);
    const bool isKnown = kept || cache.hasNoAnswer(index);
    if (isKnown && (!withOutput || capabilityElementSize(index) != 0))
        return kept;
    // Who gives a buffer for a mere number wants it for the DEVMODE at hand: that is no news for
    // the others.
    auto answer = handler.query(index, withOutput);
    if (answer && !isKnown && cache.store(index, *answer))
        fillCache(cache, handler, index);
    return answer;
}

bool DeviceCapabilityProxy::query(WORD index, void* output, DWORD& result) {
    auto answer = findAnswer(index, output != nullptr);
    if (!answer)
        return false;
    if (isKept(index) && capabilityElementSize(index) != 0)
        keepToCount(index, output != nullptr, *answer);
    if (output && !answer->list.empty())
        std::memcpy(output, answer->list.data(), answer->list.size());
    result = answer->result;
    return true;
}

// The caller's buffer holds as many elements as the thread was told last. Since then the printer
// may have been configured anew, by anybody.
void DeviceCapabilityProxy::keepToCount(WORD index, bool withOutput, CapabilityAnswer& answer) {
    ThreadCache* const cache = moduleState().threadSlot().valueOrNew();
    if (!cache)
        return;
    const std::pair list(call_.printer().getPrinterName(), countedList(index));
    if (!withOutput) {
        cache->capabilityCounts[list] = answer.result;
        return;
    }
    const auto told = cache->capabilityCounts.find(list);
    if (told != cache->capabilityCounts.end() && told->second < answer.result) {
        answer.result = told->second;
        answer.list.resize(std::size_t{answer.result} * capabilityElementSize(index));
    }
}

bool DeviceCapabilityProxy::refreshCache() {
    return DeviceCapabilityCache(call_.environment(), deviceName_).clear();
}
