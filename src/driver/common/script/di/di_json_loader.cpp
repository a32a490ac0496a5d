#include "script/di/di_json_loader.h"

#include "foundation/json/json_text.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/storage/storage_names.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "script/di/description_text.h"

namespace {

std::string_view textOf(const Json::Value& value) {
    const char* begin;
    const char* end;
    return value.isString() && value.getString(&begin, &end) ? std::string_view(begin, end - begin)
                                                             : std::string_view();
}

const Json::Value& member(const Json::Value& object, std::string_view name) {
    const Json::Value* found = object.find(name.data(), name.data() + name.size());
    return found ? *found : Json::Value::nullSingleton();
}

class DocumentWalk {
public:
    DocumentWalk(DIDefinitionSet& definitions, const std::u16string& descriptionName)
        : definitions_(definitions), descriptionName_(descriptionName) {}

    void walkRoot(const Json::Value& component) {
        if (!component.isObject() && !component.isNull())
            return;
        if (const Json::Value& type = typeOf(component); type.isString())
            definitions_.beginComponent(nameOf(component), utf8ToWide(textOf(type)));
        else
            definitions_.beginUntypedComponent();
        walkContent(component);
        definitions_.endComponent();
    }

private:
    static const Json::Value& typeOf(const Json::Value& component) {
        return component.isObject() ? member(component, "type") : Json::Value::nullSingleton();
    }

    std::u16string nameOf(const Json::Value& component) const {
        const std::string_view name =
            component.isObject() ? textOf(member(component, "name")) : std::string_view();
        return name.empty() ? descriptionName_ : utf8ToWide(name);
    }

    void walkContent(const Json::Value& component) {
        if (!component.isObject())
            return;
        if (const Json::Value& parameters = member(component, "params"); parameters.isObject())
            enterMembers(parameters);
        if (const Json::Value& modules = member(component, "modules"); modules.isArray()) {
            for (const Json::Value& module : modules)
                walkModule(module);
        }
    }

    void walkModule(const Json::Value& component) {
        if (!component.isObject() && !component.isNull())
            return;
        if (!definitions_.beginModule(nameOf(component), utf8ToWide(textOf(typeOf(component)))))
            return;
        walkContent(component);
        definitions_.endModule();
    }

    void enterMembers(const Json::Value& object) {
        for (auto entry = object.begin(); entry != object.end(); ++entry) {
            const char* end;
            const char* begin = entry.memberName(&end);
            enter(*entry, utf8ToWide({begin, static_cast<std::size_t>(end - begin)}));
        }
    }

    void enter(const Json::Value& value, std::u16string_view name) {
        switch (value.type()) {
            case Json::intValue:
            case Json::uintValue:
                if (value.isInt())
                    definitions_.addValue(std::make_shared<DI::Integer>(value.asInt()), name);
                break;
            case Json::booleanValue:
                definitions_.addValue(std::make_shared<DI::Boolean>(value.asBool()), name);
                break;
            case Json::stringValue:
                addDescribedText(definitions_, textOf(value), name);
                break;
            case Json::arrayValue:
                definitions_.beginSet(u"DI::Set::Array", name);
                for (Json::ArrayIndex i = 0; i < value.size(); ++i)
                    enter(value[i], toWideNumber(i));
                definitions_.endSet();
                break;
            case Json::objectValue:
                definitions_.beginSet(u"DI::Set::Hash", name);
                enterMembers(value);
                definitions_.endSet();
                break;
            default:
                break;
        }
    }

    DIDefinitionSet& definitions_;
    const std::u16string& descriptionName_;
};

}  // namespace

bool DIJsonLoader::loadText(DIDefinitionSet& definitions, const std::u16string& descriptionName,
                            std::string_view text) {
    Json::Value document;
    std::u16string messages;
    if (!parseJsonText(text, document, messages)) {
        reportJsonSyntaxError(descriptionName, messages);
        return false;
    }
    DocumentWalk(definitions, descriptionName).walkRoot(document);
    return true;
}

bool DIJsonLoader::load(DIDefinitionSet& definitions, const std::u16string& folder,
                        const std::u16string& descriptionName) {
    const Json::Value* document =
        storage_->getReadOnly()->getDocument(folder, descriptionName + u".dij");
    if (!document)
        return false;
    DocumentWalk(definitions, descriptionName).walkRoot(*document);
    return true;
}
