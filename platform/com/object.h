/*
 * Gives COM components their reference counting. Release deletes the object with its last
 * reference, so it must be created with new. QueryInterface answers for IUnknown alone.
 */
#pragma once

#include <unknwn.h>
#include <winerror.h>

#include <atomic>

namespace platform {

// Counts the references of a component, which begins with one.
template <class Interface>
class ComObject : public Interface {
public:
    virtual ~ComObject() = default;

    HRESULT QueryInterface(const GUID& interfaceId, void** object) override {
        if (!object)
            return E_POINTER;
        *object = interfaceId == IID_IUnknown ? this : nullptr;
        if (!*object)
            return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }
    ULONG AddRef() override { return ++references_; }
    ULONG Release() override {
        // Kept in a local because references_ is gone once the object has deleted itself.
        const ULONG left = --references_;
        if (left == 0)
            delete this;
        return left;
    }

private:
    std::atomic<ULONG> references_ = 1;
};

}  // namespace platform
