#include "foundation/json/json_path.h"

#include "foundation/text/text_conversion.h"

namespace {

Json::PathArgument toLibraryArgument(const JsonPathArgs& args, std::size_t position) {
    if (position >= args.size())
        return {};
    if (const auto* key = std::get_if<std::u16string>(&args[position]))
        return wideToUtf8(*key);
    return Json::ArrayIndex{std::get<std::uint32_t>(args[position])};
}

const Json::Value& resolve(const Json::Value& document, std::u16string_view path,
                           const JsonPathArgs& args) {
    return makeJsonPath(path, args).resolve(document);
}

// Puts the members and elements of `source` into `target`. Where the kinds differ, the source
// stays.
void overlay(Json::Value& target, const Json::Value& source) {
    if (target.type() != source.type() || !(source.isObject() || source.isArray())) {
        target = source;
        return;
    }
    for (auto entry = source.begin(); entry != source.end(); ++entry)
        overlay(source.isObject() ? target[entry.name()] : target[entry.index()], *entry);
}

void write(Json::Value& document, std::u16string_view path, const JsonPathArgs& args,
           const Json::Value& value) {
    const Json::Path place = makeJsonPath(path, args);
    try {
        place.make(document) = value;
    } catch (const Json::LogicError&) {
        // Something on the way can't hold what the path asks of it, and gives way.
        Json::Value branch;
        place.make(branch) = value;
        overlay(document, branch);
    }
}

}  // namespace

Json::Path makeJsonPath(std::u16string_view path, const JsonPathArgs& args) {
    // The library never gets past a zero in a path.
    path = path.substr(0, path.find(u'\0'));
    return Json::Path(wideToUtf8(path), toLibraryArgument(args, 0), toLibraryArgument(args, 1),
                      toLibraryArgument(args, 2), toLibraryArgument(args, 3),
                      toLibraryArgument(args, 4));
}

JsonPathArgs makeJsonPathArgsOfIndex(std::uint32_t index) {
    return {JsonPathArg(index)};
}

JsonValueKind getJsonValueKind(const Json::Value& document, std::u16string_view path,
                               const JsonPathArgs& args) {
    switch (resolve(document, path, args).type()) {
        case Json::intValue:
        case Json::uintValue:
        case Json::realValue:
            return JsonValueKind::Number;
        case Json::stringValue:
            return JsonValueKind::String;
        case Json::booleanValue:
            return JsonValueKind::Boolean;
        case Json::arrayValue:
            return JsonValueKind::Array;
        case Json::objectValue:
            return JsonValueKind::Object;
        case Json::nullValue:
            break;
    }
    return JsonValueKind::None;
}

std::u16string getJsonString(const Json::Value& document, std::u16string_view path,
                             const JsonPathArgs& args) {
    const Json::Value& value = resolve(document, path, args);
    return value.isString() ? utf8ToWide(value.asString()) : std::u16string();
}

std::int32_t getJsonInt(const Json::Value& document, std::u16string_view path,
                        const JsonPathArgs& args) {
    // The library's own 32-bit readers throw for what doesn't fit; the low 32 bits are wanted.
    const Json::Value& value = resolve(document, path, args);
    if (value.type() == Json::intValue)
        return static_cast<std::int32_t>(value.asLargestInt());
    if (value.type() == Json::uintValue)
        return static_cast<std::int32_t>(value.asLargestUInt());
    return 0;
}

bool getJsonBool(const Json::Value& document, std::u16string_view path, const JsonPathArgs& args) {
    const Json::Value& value = resolve(document, path, args);
    return value.isBool() && value.asBool();
}

WideStrings getJsonMemberNames(const Json::Value& document, std::u16string_view path,
                               const JsonPathArgs& args) {
    const Json::Value& value = resolve(document, path, args);
    WideStrings names;
    if (value.isObject())
        for (const std::string& name : value.getMemberNames())
            names.push_back(utf8ToWide(name));
    return names;
}

std::uint32_t getJsonSize(const Json::Value& document, std::u16string_view path,
                          const JsonPathArgs& args) {
    const Json::Value& value = resolve(document, path, args);
    return value.isObject() || value.isArray() ? value.size() : 0;
}

WideStrings getJsonStringArray(const Json::Value& document, std::u16string_view path,
                               const JsonPathArgs& args) {
    const Json::Value& value = resolve(document, path, args);
    WideStrings texts;
    if (value.isArray())
        for (const Json::Value& element : value)
            if (element.isString())
                texts.push_back(utf8ToWide(element.asString()));
    return texts;
}

void setJsonString(Json::Value& document, std::u16string_view path, std::u16string_view value,
                   const JsonPathArgs& args) {
    write(document, path, args, wideToUtf8(value));
}

void setJsonInt(Json::Value& document, std::u16string_view path, std::int32_t value,
                const JsonPathArgs& args) {
    write(document, path, args, value);
}

void setJsonBool(Json::Value& document, std::u16string_view path, bool value,
                 const JsonPathArgs& args) {
    write(document, path, args, value);
}

void setJsonStringArray(Json::Value& document, std::u16string_view path, const WideStrings& list,
                        const JsonPathArgs& args) {
    Json::Value array(Json::arrayValue);
    for (const std::u16string& text : list)
        array.append(wideToUtf8(text));
    write(document, path, args, array);
}

void removeJsonMember(Json::Value& document, std::u16string_view path, std::u16string_view name,
                      const JsonPathArgs& args) {
    // Only the reading search leaves absent steps absent; what it finds lies in `document`.
    auto& value = const_cast<Json::Value&>(resolve(document, path, args));
    if (value.isObject())
        value.removeMember(wideToUtf8(name));
}

const Json::Value* jsonFindMember(const Json::Value& value, std::u16string_view name) {
    if (!value.isObject())
        return nullptr;
    const std::string key = wideToUtf8(name);
    return value.find(key.data(), key.data() + key.size());
}

std::u16string escapeJsonText(std::u16string_view text) {
    constexpr std::u16string_view escaped = u"\b\t\n\f\r\"/\\";
    constexpr std::u16string_view letters = u"btnfr\"/\\";
    std::u16string result;
    result.reserve(text.size());
    for (const WCHAR unit : text) {
        const std::size_t position = escaped.find(unit);
        if (position == escaped.npos) {
            result += unit;
        } else {
            result += u'\\';
            result += letters[position];
        }
    }
    return result;
}
