#pragma once

#include <json/json.h>

#include <memory>

#include "foundation/files/file_access.h"

// A read-only JSON document from a file or from bytes. Syntax errors go to the debugger output.
class JsonHelper {
public:
    static std::unique_ptr<JsonHelper> create(FileAccess* fileAccess, const std::u16string& path);
    static std::unique_ptr<JsonHelper> createFromBytes(const Bytes& bytes,
                                                       const std::u16string& name);

    Json::Value& root() { return root_; }
    const Json::Value& root() const { return root_; }
    // An empty text is a null document, not an error.
    bool parse(const std::string& text, const std::u16string& fileName);

private:
    Json::Value root_;
};

// The file's text up to its first zero byte.
bool readJsonText(FileAccess* fileAccess, const std::u16string& path, std::string& text);
