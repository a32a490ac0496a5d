// Message boxes over a screen, in the user's language.
#pragma once

#include <windef.h>

#include <string>

class MetaDataIF;

void showWarning(HWND owner, MetaDataIF* settings, const std::u16string& text);
// A question that Yes and No answer.
bool askUser(HWND owner, MetaDataIF* settings, const std::u16string& text);
