// Objects that WaitForSingleObject takes.
#pragma once

#include "system/kernel_object.h"

namespace platform {

class Waitable : public KernelObject {
public:
    // Answers WAIT_OBJECT_0, WAIT_ABANDONED, WAIT_TIMEOUT or WAIT_FAILED.
    virtual DWORD wait(DWORD milliseconds) = 0;
};

}  // namespace platform
