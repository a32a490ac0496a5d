#pragma once

#include <windef.h>

enum WordingFlag : DWORD {
    // No wildcard patterns.
    exactWordingKey = 1,
    // With the marks of access keys, and without the device's own texts.
    rawWording = 2,
};

// The texts of the user interface in the user's language. lumbexug calls this object: the order of
// the operations is their contract. Texts stay valid as long as the object lives; the empty text
// stands for none.
class LangDBIF {
public:
    virtual ~LangDBIF() = default;
    virtual const WCHAR* getWording(const WCHAR* key, DWORD flags) = 0;
    // The text of a feature's option.
    virtual const WCHAR* getElementWording(const WCHAR* feature, const WCHAR* option,
                                           DWORD flags) = 0;
    virtual const WCHAR* getLanguage() = 0;
    virtual const WCHAR* getDefaultLanguage() = 0;
    // Loads anew when the device has become another model.
    virtual void refreshForModel() = 0;
    virtual bool installExtensionWording(const WCHAR* path) = 0;
    virtual bool updateExtensionModelWording(const WCHAR* model) = 0;
    virtual bool installEwzArchive(const WCHAR* path) = 0;
    virtual bool removeEwzArchive() = 0;
    // Each language followed by a comma, the default first.
    virtual const WCHAR* getLanguageList() = 0;
};
