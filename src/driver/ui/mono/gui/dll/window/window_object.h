#pragma once

#include <winuser.h>

#include "script/di/built_object.h"

// The screen or the component that a window belongs to, as its user data holds it.
inline void setWindowObject(HWND window, BuiltObject* object) {
    SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(object));
}

// Null also when the object is of another class.
template <class Class>
Class* getWindowObject(HWND window) {
    return dynamic_cast<Class*>(
        reinterpret_cast<BuiltObject*>(GetWindowLongPtrW(window, GWLP_USERDATA)));
}
