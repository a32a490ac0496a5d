// Mutexes, events and critical sections.
#pragma once

#include <windef.h>
