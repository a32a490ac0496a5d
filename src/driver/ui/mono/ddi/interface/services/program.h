#pragma once

#include <string>

#include "foundation/system/unique_handle.h"

// Starts a program of the driver package with this command line; null when it can't be started.
UniqueHandle startProgram(const std::u16string& path, std::u16string commandLine);
