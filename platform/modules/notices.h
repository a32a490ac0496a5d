// What the loaded modules are told of threads and of the end of the process.
#pragma once

#include <functional>

namespace platform {

// Has the modules told when the calling thread ends, however it was started. When it is the main
// thread they are detached from the process then, before their static objects are destroyed.
void announceThreadEnd();

// Is told which addresses go with a module, before its code does.
using UnloadListener = void (*)(const std::function<bool(const void*)>& isGone);
void setUnloadListener(UnloadListener listener);

}  // namespace platform
