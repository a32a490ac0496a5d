#pragma once

#include "devmode/record/validation.h"
#include "foundation/capabilities/caps_db_if.h"
#include "services/install/installer_ini.h"
#include "services/printer_environment.h"

// Asks the device what it is and has, where the administrator, the installer or the model wants it.
// Whether it answered.
bool updateFromDevice(const PrinterEnvironment& environment, CapsDBIF& capsDB,
                      ValidationIF* validation, const InstallerIni& installer, bool isFirst);
