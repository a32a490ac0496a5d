#pragma once

#include "devmode/record/settings_streams.h"
#include "services/install/installer_ini.h"
#include "services/job_codes/encrypt.h"

// What an installation gives everybody who uses a printer: a set-up program's settings, and a
// former driver's. Those of the device itself aren't among them. They lie encoded in the printer's
// data.
ItemValues readInstalledSettings(const PrinterEnvironment& environment, Encrypt& translator);
// Those that are there stay unless they get another value.
bool addInstalledSettings(const PrinterEnvironment& environment, Encrypt& translator,
                          ItemValues values);

// What set-up files brought, for the driver's other printers.
InstallerValues readInstallerValues(const PrinterEnvironment& environment, Encrypt& translator);
bool keepInstallerValues(const PrinterEnvironment& environment, Encrypt& translator,
                         const InstallerValues& values);
