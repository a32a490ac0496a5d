// Some applications split one document into several jobs. For them the user can have the driver
// keep the settings of the first, outside the DEVMODE.
#pragma once

#include <memory>

#include "foundation/capabilities/meta_data_if.h"
#include "foundation/storage/user_registory_storage.h"
#include "services/printer_environment.h"

// Null when the printer has no data folder yet.
std::unique_ptr<UserRegistoryStorage> createUserRegistoryStorage(
    const PrinterEnvironment& environment);

// Whether the calling application is one of those and the user wants it. `storage` may be null.
bool isSuppressJobSeparateApplication(UserRegistoryStorage* storage);
void applySuppressJobSeparateSettings(UserRegistoryStorage* storage, MetaDataIF* settings);

// For a property sheet: after its settings were read, and before they are written.
void initializeSuppressJobSeparate(const PrinterEnvironment& environment, MetaDataIF* settings);
void saveSuppressJobSeparate(const PrinterEnvironment& environment, MetaDataIF* settings);
