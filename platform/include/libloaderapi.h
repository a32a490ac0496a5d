// Modules and their exports.
#pragma once

#include <windef.h>
