#include "foundation/json/json_text.h"

#include "foundation/text/text_conversion.h"

std::string_view textUpToZero(const Bytes& bytes) {
    const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    return text.substr(0, text.find('\0'));
}

bool parseJsonText(std::string_view text, Json::Value& document, std::u16string& messages) {
    Json::Reader reader;
    try {
        if (reader.parse(text.data(), text.data() + text.size(), document))
            return true;
        messages = utf8ToWide(reader.getFormattedErrorMessages());
    } catch (const std::exception& error) {
        // Thrown for documents that are nested too deeply.
        messages = utf8ToWide(error.what());
    }
    document = Json::Value();
    return false;
}

std::string writeJsonText(const Json::Value& document, bool styled) {
    return styled ? Json::StyledWriter().write(document) : Json::FastWriter().write(document);
}
