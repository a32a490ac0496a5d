// System version, folders and clocks.
#pragma once

#include <windef.h>
