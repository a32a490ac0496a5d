// Conversions between time forms.
#pragma once

#include <windef.h>
