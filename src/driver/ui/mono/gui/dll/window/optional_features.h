// Parts of Windows that a system may lack: visual styles, activation contexts, wheel hooks. Each
// function answers as if they were switched off then.
#pragma once

#include <uxtheme.h>

#include "window/gdi_objects.h"

// 0 when it can't be told.
DWORD getComCtlMajorVersion();

// From the manifest of a module; INVALID_HANDLE_VALUE when there is none.
HANDLE createActivationContext(const WCHAR* modulePath);
void releaseActivationContext(HANDLE context);

// The page's background continues the tab's.
bool enableDialogThemeTexture(HWND dialog);
bool applyWindowTheme(HWND window, const WCHAR* application, const WCHAR* classes);
HRESULT queryThemeMargins(HWND window, const WCHAR* classes, HDC context, int part, int state,
                          int property, const RECT* rectangle, MARGINS& margins);
// The page's part of a texture; none without one.
UniqueGdiObject<HBRUSH> createThemedBackgroundBrush(HWND tab, HWND page, const WCHAR* classes,
                                                    int part, int state);

// Sends the wheel's turns to the window under the pointer, for the calling thread.
void installMouseWheelHook();
void removeMouseWheelHook();
