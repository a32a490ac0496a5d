#include "session/dialog_template.h"

#include <windows.h>

#include <cstddef>

#include "window/image_hack.h"

namespace {

constexpr WORD dialogResource = 5;

// How an extended template begins; the rest has no fixed place.
struct ExtendedTemplate {
    WORD version;
    WORD signature;
    DWORD helpId;
    DWORD extendedStyle;
    DWORD style;
    WORD itemCount;
    SHORT x;
    SHORT y;
    SHORT width;
    SHORT height;
};

template <class Field>
void patch(Field& field, Field value) {
    writeProtectedMemory(&field, &value, sizeof value);
}

}  // namespace

void patchDialogTemplate(HMODULE resourceModule, const std::u16string& name, LONG width,
                         LONG height, bool rightToLeft) {
    const ImageHack::Resource resource =
        ImageHack(resourceModule).findResource(dialogResource, name);
    if (!resource.data || resource.size < offsetof(ExtendedTemplate, height) + sizeof(SHORT))
        return;
    auto& dialog = *static_cast<ExtendedTemplate*>(resource.data);
    if (dialog.version != 1 || dialog.signature != 0xFFFF)
        return;
    if (width > 0)
        patch(dialog.width, static_cast<SHORT>(width));
    if (height > 0)
        patch(dialog.height, static_cast<SHORT>(height));
    if (rightToLeft)
        patch(dialog.extendedStyle, DWORD{WS_EX_LAYOUTRTL});
}
