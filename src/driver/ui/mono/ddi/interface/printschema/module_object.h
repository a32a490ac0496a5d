#pragma once

#include <unknwn.h>
#include <winerror.h>

#include <atomic>

// What keeps the module loaded: its living objects, and the locks that hosts hold on its factories.
struct ModuleUses {
    static inline std::atomic<LONG> objects = 0;
    static inline std::atomic<LONG> locks = 0;
};

// Counts the references of an object, which begins with one, and the object itself.
template <class Interface>
class ModuleObject : public Interface {
public:
    ModuleObject() { ++ModuleUses::objects; }
    virtual ~ModuleObject() { --ModuleUses::objects; }
    ModuleObject(const ModuleObject&) = delete;
    ModuleObject& operator=(const ModuleObject&) = delete;

    ULONG AddRef() override { return ++references_; }
    ULONG Release() override {
        const ULONG left = --references_;
        if (left == 0)
            delete this;
        return left;
    }

protected:
    // Answers for the object's own interface and the one that all have.
    HRESULT query(const GUID& own, const GUID& interfaceId, void** object) {
        const bool isKnown = interfaceId == IID_IUnknown || interfaceId == own;
        *object = isKnown ? static_cast<Interface*>(this) : nullptr;
        if (!isKnown)
            return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }

private:
    std::atomic<ULONG> references_ = 1;
};
