#include "foundation/json/json_merge.h"

#include <algorithm>
#include <string>

#include "foundation/json/json_path.h"
#include "foundation/text/text_conversion.h"

namespace {

constexpr char targetMember[] = "@target";
constexpr char dedupedMarker[] = "@deduped";

bool isTargeted(const Json::Value& element) {
    if (!element.isObject() || !element.isMember(targetMember))
        return false;
    const Json::Value& selector = element[targetMember];
    return selector.isObject() || selector.isNull();
}

bool matches(const Json::Value& element, const Json::Value& selector) {
    for (const std::string& path : selector.getMemberNames())
        if (makeJsonPath(utf8ToWide(path)).resolve(element) != selector[path])
            return false;
    return true;
}

void mergeIntoTargets(Json::Value& array, Json::Value element) {
    Json::Value selector;
    element.removeMember(targetMember, &selector);
    for (Json::Value& candidate : array)
        if (matches(candidate, selector))
            mergeJson(candidate, element);
}

void mergeArray(Json::Value& target, const Json::Value& source) {
    bool onlyNew = false;
    for (const Json::Value& element : source) {
        if (isTargeted(element))
            mergeIntoTargets(target, element);
        else if (element == dedupedMarker)
            onlyNew = true;
        else if (!onlyNew || std::find(target.begin(), target.end(), element) == target.end())
            target.append(element);
    }
}

}  // namespace

void mergeJson(Json::Value& target, const Json::Value& source) {
    if (target.isNull()) {
        target = source;
        return;
    }
    if (target.type() != source.type())
        return;
    if (target.isArray()) {
        mergeArray(target, source);
    } else if (target.isObject()) {
        for (const std::string& name : source.getMemberNames()) {
            if (target.isMember(name))
                mergeJson(target[name], source[name]);
            else
                target[name] = source[name];
        }
    } else {
        target = source;
    }
}
