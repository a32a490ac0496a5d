// What a property sheet notes about its printer for other parts of the driver.
#pragma once

#include "foundation/capabilities/meta_data_if.h"
#include "services/printer_environment.h"

// Which questions the printer's settings put to the user at print time.
void storeUiPopupFlags(const PrinterEnvironment& environment, MetaDataIF* settings);
// Whether the settings are of another model than the printer was until now.
bool isOtherModel(const PrinterEnvironment& environment, MetaDataIF* settings);
// Under whose name the printer's data are kept.
void registerPrinterUser(const PrinterEnvironment& environment);
