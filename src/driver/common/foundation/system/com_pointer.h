#pragma once

#include <unknwn.h>
#include <winerror.h>

#include <memory>

struct ReleaseComponent {
    void operator()(IUnknown* component) const { component->Release(); }
};
// Owns one reference.
template <class Interface>
using ComPointer = std::unique_ptr<Interface, ReleaseComponent>;

// The component that a call hands out; null when there is none.
template <class Interface, class Call>
ComPointer<Interface> receive(Call call) {
    Interface* component = nullptr;
    return ComPointer<Interface>(SUCCEEDED(call(&component)) ? component : nullptr);
}

template <class Interface>
ComPointer<Interface> shareComponent(Interface* component) {
    if (component)
        component->AddRef();
    return ComPointer<Interface>(component);
}
