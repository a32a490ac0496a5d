#include "entry/thread_cache.h"

#include "entry/property_sheets.h"

ThreadCache::ThreadCache() = default;
ThreadCache::~ThreadCache() = default;

void ThreadCache::storeDefaultDevmode(const std::u16string& printerName,
                                      const DrvDevmode_S& devmode) {
    defaultDevmode_.reset();
    if (!printerName.empty() && isDriverDevmodeSize(&devmode.dmPublic))
        defaultDevmode_ =
            std::make_unique<DefaultDevmodeCache_S>(DefaultDevmodeCache_S{printerName, devmode});
}

const DrvDevmode_S* ThreadCache::findDefaultDevmode(const std::u16string& printerName) const {
    return defaultDevmode_ && defaultDevmode_->printerName == printerName
               ? &defaultDevmode_->devmode
               : nullptr;
}
