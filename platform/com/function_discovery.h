/*
 * Declares the factory for function discovery, which reports an unregistered class while no
 * network device is known.
 */
#pragma once

#include <windef.h>

namespace platform {

HRESULT createFunctionDiscovery(LPVOID* object);

}  // namespace platform
