// Files, folders and their times.
#pragma once

#include <windef.h>
