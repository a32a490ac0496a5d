// Profile files, file copies and handles.
#pragma once

#include <windef.h>
