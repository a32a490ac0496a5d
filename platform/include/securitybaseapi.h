// Security descriptors, access lists and identities.
#pragma once

#include <windef.h>
