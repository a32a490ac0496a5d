// Message boxes and windows.
#pragma once

#include <windef.h>
