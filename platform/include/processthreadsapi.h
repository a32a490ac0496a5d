// Processes, threads, their tokens and thread slots.
#pragma once

#include <windef.h>
