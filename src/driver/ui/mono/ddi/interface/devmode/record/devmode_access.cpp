/*
 * Copies the core and plug-in streams out of a DEVMODE and opens a StreamAccess on each copy, so
 * later lookups never go back to the caller's memory. A stream that can't be opened, or an
 * exception on the way, gives a null object.
 */
#include "devmode/record/devmode_access.h"

#include <algorithm>
#include <iterator>

std::unique_ptr<DevmodeAccess> DevmodeAccess::create(const DEVMODEW* devmode) try {
    if (!devmode || devmode->dmSize + devmode->dmDriverExtra < int{drvDevmodeSize})
        return nullptr;
    const auto* driverDevmode = reinterpret_cast<const DrvDevmode_S*>(devmode);
    std::unique_ptr<DevmodeAccess> access(new DevmodeAccess);

    access->coreStream_.assign(std::begin(driverDevmode->core), std::end(driverDevmode->core));
    access->core_ = StreamAccess::create(access->coreStream_);
    if (!access->core_)
        return nullptr;

    const auto& plugin = driverDevmode->plugin;
    // A flag of 0, or nothing but zeros in the area, is no error: plugin_ stays null and lookups
    // use the core stream alone.
    if (driverDevmode->pluginFlag == 0 ||
        std::all_of(std::begin(plugin), std::end(plugin), [](BYTE byte) { return byte == 0; }))
        return access;
    access->pluginStream_.assign(std::begin(plugin), std::end(plugin));
    access->plugin_ = StreamAccess::create(access->pluginStream_);
    return access->plugin_ ? std::move(access) : nullptr;
} catch (const std::exception&) {
    return nullptr;
}

std::u16string DevmodeAccess::getValue(std::u16string_view name) const {
    const std::u16string value = core_->getValue(name);
    return value.empty() && plugin_ ? plugin_->getValue(name) : value;
}
