#include "window/messages.h"

#include <windows.h>

#include "window/wordings.h"

namespace {

int showBox(HWND owner, MetaDataIF* settings, const std::u16string& text, UINT type) {
    return MessageBoxW(owner, text.c_str(),
                       getWordingOr(settings, u"dialog_warning", u"Warning").c_str(), type);
}

}  // namespace

void showWarning(HWND owner, MetaDataIF* settings, const std::u16string& text) {
    showBox(owner, settings, text, MB_OK | MB_ICONWARNING);
}

bool askUser(HWND owner, MetaDataIF* settings, const std::u16string& text) {
    return showBox(owner, settings, text, MB_YESNO | MB_ICONINFORMATION) == IDYES;
}
