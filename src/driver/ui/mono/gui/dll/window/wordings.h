// Texts in the user's language. Without the settings interface or a wording they are empty.
#pragma once

#include <windef.h>

#include <string>

class MetaDataIF;

// The user's language by its name, such as "english".
std::u16string getLanguage(MetaDataIF* settings);
std::u16string getWording(MetaDataIF* settings, const std::u16string& key, DWORD flags = 0);
std::u16string getWordingOr(MetaDataIF* settings, const std::u16string& key,
                            const std::u16string& fallback, DWORD flags = 0);
// The wording of an option of the element, else that of the key alone.
std::u16string getElementWording(MetaDataIF* settings, const std::u16string& element,
                                 const std::u16string& key, DWORD flags = 0);
// Labels end in a colon and a hint; this is what stands before.
std::u16string cutBeforeColon(std::u16string_view text);
// The detailed wording of a setting or of a part of the user interface, else the plain one.
std::u16string getDetailedWording(MetaDataIF* settings, const std::u16string& key);
// The same; a key without any wording is shown itself.
std::u16string getItemDisplayName(MetaDataIF* settings, const std::u16string& key);
