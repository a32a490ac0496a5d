#include "window/messages.h"

#include <windows.h>

#include "window/wordings.h"

void showWarning(HWND owner, MetaDataIF* settings, const std::u16string& text) {
    MessageBoxW(owner, text.c_str(), getWordingOr(settings, u"dialog_warning", u"Warning").c_str(),
                MB_OK | MB_ICONWARNING);
}

bool askUser(HWND owner, const std::u16string& text) {
    return MessageBoxW(owner, text.c_str(), u"", MB_YESNO | MB_ICONINFORMATION) == IDYES;
}
