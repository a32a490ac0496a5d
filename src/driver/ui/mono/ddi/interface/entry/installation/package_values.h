#pragma once

#include "services/install/installer_ini.h"
#include "services/job_codes/encrypt.h"
#include "services/printer_environment.h"

// Writes the values that the package lists for new printers, in the ".irj" file beside the module,
// into the printer's data. The answer is that of the last common value.
bool importInstallRegistry(const PrinterEnvironment& environment, Encrypt& translator);

// Gives a printer without a customisation the administrator's, the installer's or the package's.
void importUiCustomize(const PrinterEnvironment& environment, const InstallerIni& installer);
