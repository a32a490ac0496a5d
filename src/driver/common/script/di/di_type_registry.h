#pragma once

#include <map>

#include "script/di/component_builder.h"
#include "script/di/method_adapter.h"

// What the type names of the descriptions mean. The first registration of a name stays.
class DITypeRegistry {
public:
    void addFactory(std::u16string_view typeName, DIFactory factory);
    // The type may be a pattern for whole type names.
    void addMethod(std::u16string_view typePattern, std::u16string_view methodName,
                   std::shared_ptr<MethodAdapter> adapter);

    DIFactory findFactory(std::u16string_view typeName) const;
    // An exact type goes before patterns, and among those the first in alphabetical order counts.
    std::shared_ptr<MethodAdapter> findMethod(std::u16string_view typeName,
                                              std::u16string_view methodName) const;

private:
    using MethodsByType = std::map<std::u16string, std::shared_ptr<MethodAdapter>, std::less<>>;

    std::map<std::u16string, DIFactory, std::less<>> factories_;
    std::map<std::u16string, MethodsByType, std::less<>> methods_;
};
