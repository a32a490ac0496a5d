// Path helpers.
#pragma once

#include <windef.h>
