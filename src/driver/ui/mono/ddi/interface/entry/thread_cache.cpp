#include "entry/thread_cache.h"

#include "entry/sheets/property_sheets.h"

ThreadCache::ThreadCache() = default;
ThreadCache::~ThreadCache() = default;

void ThreadCache::storeDefaultDevmode(PrinterState state, const DrvDevmode_S& devmode) {
    defaultDevmode_.reset();
    if (!state.printerName.empty() && isDriverDevmodeSize(&devmode.dmPublic))
        defaultDevmode_ = std::make_unique<DefaultDevmodeCache_S>(
            DefaultDevmodeCache_S{std::move(state), devmode});
}

const DrvDevmode_S* ThreadCache::findDefaultDevmode(const PrinterState& state) const {
    return defaultDevmode_ && defaultDevmode_->state == state ? &defaultDevmode_->devmode : nullptr;
}
