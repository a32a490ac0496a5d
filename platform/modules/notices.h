// What the loaded modules are told of threads and of the end of the process.
#pragma once

namespace platform {

void beginThread();
void endThread();
// Has the modules told when the calling thread ends, however it was started. When it is the main
// thread they are detached from the process then, before their static objects are destroyed.
void announceThreadEnd();

}  // namespace platform
