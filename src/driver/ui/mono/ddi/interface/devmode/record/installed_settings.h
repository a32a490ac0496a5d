#pragma once

#include "devmode/record/settings_streams.h"
#include "services/install/installer_ini.h"
#include "services/job_codes/encrypt.h"

// What an installation gives everybody who uses a printer: a set-up program's settings, and a
// former driver's. Those of the device itself aren't among them. They lie encoded in the printer's
// data.
ItemValues readInstalledSettings(const PrinterEnvironment& environment, Encrypt& translator);
// Those of them that documents take. Preferences leave them open, as they may change; the rest are
// job codes.
constexpr const WCHAR* documentNames[] = {u"username", u"userid"};
// Those that are there stay unless they get another value.
bool addInstalledSettings(const PrinterEnvironment& environment, Encrypt& translator,
                          ItemValues values);

// The last set-up file, which the driver keeps: its printers take it one after another. The next
// file takes its place.
struct InstallerFile {
    int number = 0;  // none
    InstallerValues values = {};
};
// Keeps the file that a set-up program left, if there is one. Throws, with that file in place, when
// it can't. `taken` is the number of the last file that the printer took.
InstallerFile takeInstallerFile(const PrinterEnvironment& environment, Encrypt& translator,
                                int taken);
