#include "devmode/databases/media_type_db.h"

#include <algorithm>

#include "devmode/databases/compiled_table.h"
#include "foundation/json/json_path.h"

namespace {

struct MediaType {
    std::u16string name;
    std::u16string jobCommand;
    std::u16string pdlCommand;
    DWORD logIds[2] = {};
};

void writeLogIds(const Json::Value& types, const std::u16string& name, BinaryBuffer& buffer) {
    DWORD ids[2] = {};
    if (getJsonSize(types, u".%.logid", {name}) == std::size(ids)) {
        for (std::uint32_t i = 0; i < std::size(ids); ++i)
            ids[i] = static_cast<DWORD>(getJsonInt(types, u".%.logid[%]", {name, i}));
    }
    buffer.writeWords(ids, std::size(ids));
}

void compile(const Json::Value& document, BinaryBuffer& buffer) {
    if (!document.isObject() || document.size() != 1)
        throw std::runtime_error("mediatype_information 's format is illegal.");
    const Json::Value& types = document["common"];
    const WideStrings names = getJsonMemberNames(types, u".");
    const auto count = static_cast<DWORD>(names.size());
    buffer.writeWords(&count, 1);
    for (const std::u16string& name : names)
        buffer.writeString(name);
    for (const auto* path : {u".%.jobcmd", u".%.pdlcmd"}) {
        for (const std::u16string& name : names)
            buffer.writeString(getJsonString(types, path, {name}));
    }
    for (const std::u16string& name : names)
        writeLogIds(types, name, buffer);
}

class MediaTypeDatabase : public MediaTypeDB {
public:
    MediaTypeDatabase(const PrinterEnvironment& environment, bool controllerFlag)
        : environment_(environment), controllerFlag_(controllerFlag) {}

    const WCHAR* getJobCommand(const WCHAR* mediaType) override {
        const MediaType* type = find(mediaType);
        return type ? type->jobCommand.c_str() : nullptr;
    }
    const WCHAR* getPdlCommand(const WCHAR* mediaType) override {
        const MediaType* type = find(mediaType);
        return type ? type->pdlCommand.c_str() : nullptr;
    }
    bool getLogIds(const WCHAR* mediaType, DWORD* first, DWORD* second) override;
    DWORD setControllerFlag(DWORD value) override { return controllerFlag_ = value; }

private:
    const MediaType* find(const WCHAR* name);
    void read(CompiledReader& reader);

    PrinterEnvironment environment_;
    DWORD controllerFlag_;
    bool loaded_ = false;
    std::vector<MediaType> types_;
};

void MediaTypeDatabase::read(CompiledReader& reader) {
    types_.clear();
    for (DWORD count = reader.readWord(); count > 0; --count)
        types_.emplace_back().name = reader.readText();
    for (MediaType& type : types_)
        type.jobCommand = reader.readText();
    for (MediaType& type : types_)
        type.pdlCommand = reader.readText();
    for (MediaType& type : types_) {
        for (DWORD& id : type.logIds)
            id = reader.readWord();
    }
}

const MediaType* MediaTypeDatabase::find(const WCHAR* name) try {
    if (!name)
        return nullptr;
    if (!loaded_)
        loaded_ =
            loadCompiledTable(environment_, {u"metadata/config/", u"mediatype_information.json",
                                             u"mediatype_information.dat", compile,
                                             [this](CompiledReader& reader) { read(reader); }});
    const auto type = std::ranges::find(types_, name, &MediaType::name);
    return loaded_ && type != types_.end() ? &*type : nullptr;
} catch (const std::exception&) {
    return nullptr;
}

bool MediaTypeDatabase::getLogIds(const WCHAR* mediaType, DWORD* first, DWORD* second) {
    const MediaType* type = first && second ? find(mediaType) : nullptr;
    if (!type)
        return false;
    *first = type->logIds[0];
    *second = type->logIds[1];
    return true;
}

}  // namespace

std::unique_ptr<MediaTypeDB> MediaTypeDB::create(const PrinterEnvironment& environment,
                                                 bool controllerFlag) {
    return std::unique_ptr<MediaTypeDB>(new (std::nothrow)
                                            MediaTypeDatabase(environment, controllerFlag));
}
