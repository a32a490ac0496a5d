#include "script/di/di_type_registry.h"

void DITypeRegistry::addFactory(std::u16string_view typeName, DIFactory factory) {
    factories_.try_emplace(std::u16string(typeName), factory);
}

void DITypeRegistry::addMethod(std::u16string_view typePattern, std::u16string_view methodName,
                               std::shared_ptr<MethodAdapter> adapter) {
    methods_[std::u16string(methodName)].try_emplace(std::u16string(typePattern),
                                                     std::move(adapter));
}

DIFactory DITypeRegistry::findFactory(std::u16string_view typeName) const {
    const auto found = factories_.find(typeName);
    return found != factories_.end() ? found->second : nullptr;
}

std::shared_ptr<MethodAdapter> DITypeRegistry::findMethod(std::u16string_view typeName,
                                                          std::u16string_view methodName) const {
    const auto method = methods_.find(methodName);
    if (method == methods_.end())
        return nullptr;
    const MethodsByType& adapters = method->second;
    if (const auto exact = adapters.find(typeName); exact != adapters.end())
        return exact->second;
    for (const auto& [pattern, adapter] : adapters) {
        if (TypePattern(pattern).matches(typeName))
            return adapter;
    }
    return nullptr;
}
