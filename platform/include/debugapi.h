// Output for an attached debugger.
#pragma once

#include <windef.h>
