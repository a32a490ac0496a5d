#include "entry/convert_devmode.h"

#include <winerror.h>

#include <cstring>

#include "devmode/legacy/legacy_devmode.h"
#include "entry/component_factory.h"
#include "entry/module_state.h"

namespace {

DWORD checkSize(bool hasBuffers, LONG* size) {
    if (!size)
        return ERROR_INVALID_PARAMETER;
    const bool fits = hasBuffers && static_cast<DWORD>(*size) >= drvDevmodeSize;
    *size = drvDevmodeSize;
    return fits ? ERROR_SUCCESS : ERROR_INSUFFICIENT_BUFFER;
}

template <class Work>
DWORD withValidation(const DriverCall& call, Work work) try {
    ComponentFactory factory(call);
    const auto settings = factory.createMetaData();
    const auto validation = factory.createValidation(settings.get(), &handlerLogger());
    return work(*validation) ? ERROR_SUCCESS : ERROR_INVALID_PARAMETER;
} catch (const std::exception&) {
    return ERROR_INVALID_PARAMETER;
}

DWORD buildDefault(const DriverCall& call, DrvDevmode_S* output) {
    return withValidation(call, [&](ValidationIF& validation) {
        validation.writeForEverybody();
        return validation.resetToDefault(output);
    });
}

// Other drivers' DEVMODEs become the default, those of this driver's former releases keep their
// settings.
DWORD convertForeign(const DriverCall& call, const DEVMODEW* input, DrvDevmode_S* output) {
    DrvDevmode_S defaults{};
    if (const DWORD error = buildDefault(call, &defaults))
        return error;
    DrvDevmode_S migrated = defaults;
    if (!convertLegacyDevmode(input, &migrated)) {
        *output = defaults;
        return ERROR_SUCCESS;
    }
    const DriverCall migration(usePrinterHandle(call.printer().getHandle()),
                               migrationCall | anyCall | spoolerQueryCall | pluginCall);
    return withValidation(migration, [&](ValidationIF& validation) {
        validation.usePluginStream();
        return validation.convert(&migrated.dmPublic, output);
    });
}

}  // namespace

DWORD convertDevmode(const DriverCall& call, const DEVMODEW* input, DEVMODEW* output, LONG* size) {
    if (const DWORD error = checkSize(input && output, size))
        return error;
    auto* const target = reinterpret_cast<DrvDevmode_S*>(output);
    const DrvDevmode_S* const own = asDrvDevmode(input);
    if (!own)
        return convertForeign(call, input, target);
    if (verifyPublicDevmodeChecksum(own) && verifyPrivateDevmodeChecksum(own)) {
        std::memmove(target, own, sizeof *own);
        return ERROR_SUCCESS;
    }
    return withValidation(call, [&](ValidationIF& validation) {
        validation.usePluginStream();
        return validation.convert(input, target);
    });
}

DWORD getDriverDefault(const DriverCall& call, DEVMODEW* output, LONG* size) {
    if (const DWORD error = checkSize(output, size))
        return error;
    auto& target = *reinterpret_cast<DrvDevmode_S*>(output);
    GenericTLS& threadSlot = moduleState().threadSlot();
    PrinterState state = PrinterState::read(call);
    const ThreadCache* const known = threadSlot.value();
    if (const DrvDevmode_S* const devmode = known ? known->findDefaultDevmode(state) : nullptr) {
        target = *devmode;
        return ERROR_SUCCESS;
    }
    if (const DWORD error = buildDefault(call, &target))
        return error;
    if (ThreadCache* const cache = threadSlot.valueOrNew())
        cache->storeDefaultDevmode(std::move(state), target);
    return ERROR_SUCCESS;
}
