// The DEVMODE and drawing types.
#pragma once

#include <windef.h>
