#include "foundation/json/json_helper.h"

#include <windows.h>

#include "foundation/json/json_text.h"
#include "foundation/system/checked_allocation.h"

std::unique_ptr<JsonHelper> JsonHelper::create(FileAccess* fileAccess, const std::u16string& path) {
    if (!fileAccess || path.empty())
        return nullptr;
    auto helper = makeUniqueChecked<JsonHelper>("JsonHelper.");
    std::string text;
    if (!readJsonText(fileAccess, path, text) || !helper->parse(text, path))
        return nullptr;
    return helper;
}

std::unique_ptr<JsonHelper> JsonHelper::createFromBytes(const Bytes& bytes,
                                                        const std::u16string& name) {
    if (bytes.empty())
        return nullptr;
    auto helper = makeUniqueChecked<JsonHelper>("JsonHelper.");
    if (!helper->parse(std::string(textUpToZero(bytes)), name))
        return nullptr;
    return helper;
}

bool JsonHelper::parse(const std::string& text, const std::u16string& fileName) {
    std::u16string messages;
    if (text.empty() || parseJsonText(text, root_, messages))
        return true;
    OutputDebugStringW((u"Json File Parse error!\r\nFileName = " + fileName + u"\r\nMessage = " +
                        messages + u"\r\n")
                           .c_str());
    return false;
}

bool readJsonText(FileAccess* fileAccess, const std::u16string& path, std::string& text) {
    Bytes bytes;
    if (!fileAccess || path.empty() || !fileAccess->readFile(path, bytes))
        return false;
    text = textUpToZero(bytes);
    return true;
}
