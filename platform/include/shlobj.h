// Shell folders.
#pragma once

#include <windef.h>
