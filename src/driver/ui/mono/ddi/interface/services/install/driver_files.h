// Files outside the driver's package folder that have to be in place before anybody prints.
#pragma once

#include "services/install/file_access_rights.h"

// Takes the libraries out of the plug-in package of every installed driver of the maker, and
// secures their folders.
void deployPluginFiles(Messages& messages);
// Lets the package's resource programs write their libraries, and secures these.
void deployResourceFiles(Messages& messages);
