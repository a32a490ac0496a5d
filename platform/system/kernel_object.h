// What stands behind a HANDLE: an object of any kind, alive as long as a handle or a call uses it.
#pragma once

#include <windef.h>

#include <memory>

namespace platform {

class KernelObject {
public:
    virtual ~KernelObject() = default;

protected:
    KernelObject() = default;
    KernelObject(const KernelObject&) = delete;
    KernelObject& operator=(const KernelObject&) = delete;
};

// A new handle; one object may stand behind several. Values are not soon reused.
HANDLE openHandle(std::shared_ptr<KernelObject> object);
std::shared_ptr<KernelObject> findObject(HANDLE handle);

// The object when it is of this kind; else null, and the last error is ERROR_INVALID_HANDLE.
template <class Object>
std::shared_ptr<Object> findObject(HANDLE handle);

// False, with ERROR_INVALID_HANDLE, when nothing is open under the handle or its object is of
// another kind.
template <class Object>
bool closeHandle(HANDLE handle);

namespace detail {
void reportInvalidHandle();
bool dropHandle(HANDLE handle);
}  // namespace detail

template <class Object>
std::shared_ptr<Object> findObject(HANDLE handle) {
    auto object = std::dynamic_pointer_cast<Object>(findObject(handle));
    if (!object)
        detail::reportInvalidHandle();
    return object;
}

template <class Object>
bool closeHandle(HANDLE handle) {
    return findObject<Object>(handle) && detail::dropHandle(handle);
}

}  // namespace platform
