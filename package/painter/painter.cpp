// The sample driver's painter: shows a page as the settings make it, with its pages, staples and
// holes. The user interface hands it the settings' names and values.
#include <windows.h>

#include "sheet_drawing.h"

namespace {

struct ValueNode {
    const WCHAR* name;
    const WCHAR* value;
    const ValueNode* next;
};

// Any address serves as the object: the painter keeps nothing.
char painter;

SIZE sizeOfPicture(HDC context) {
    BITMAP bitmap{};
    GetObjectW(GetCurrentObject(context, OBJ_BITMAP), sizeof(bitmap), &bitmap);
    return {bitmap.bmWidth, bitmap.bmHeight};
}

}  // namespace

MODULE_EXPORT void* WINAPI VQI_CreateObject() {
    return &painter;
}

MODULE_EXPORT void WINAPI VQI_ReleaseObject(void*) {}

MODULE_EXPORT int WINAPI VQI_PaintImage(void* object, const ValueNode* values, HDC context) {
    if (object != &painter || !context)
        return 0;
    SheetSettings settings;
    for (; values; values = values->next)
        settings[values->name] = values->value;
    return drawSheet(context, sizeOfPicture(context), settings) ? 1 : 0;
}
