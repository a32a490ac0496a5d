// The last-error code of each thread.
#pragma once

#include <windef.h>
