#include "script/di/di_container.h"

#include "script/di/di_json_loader.h"

DIContainer::DIContainer(std::shared_ptr<LocalStorage> storage, std::u16string baseFolder)
    : storage_(std::move(storage)), baseFolder_(std::move(baseFolder)) {
    addObject(std::make_shared<DIJsonLoader>(storage_));
}

void DIContainer::registerFactory(std::u16string_view typeName, DIFactory factory) {
    registry_->addFactory(typeName, factory);
}

void DIContainer::registerMethod(std::u16string_view typePattern, std::u16string_view methodName,
                                 std::shared_ptr<MethodAdapter> adapter) {
    registry_->addMethod(typePattern, methodName, std::move(adapter));
}

void DIContainer::addObject(const std::shared_ptr<DILoader>& loader) {
    loaders_.try_emplace(loader->extension(), loader);
}

template <class Load>
std::shared_ptr<DIObject> DIContainer::loadOnce(const std::u16string& name, Load load) {
    if (const auto loaded = objects_.find(name); loaded != objects_.end())
        return loaded->second;
    const auto definitions = std::make_shared<DIDefinitionSet>(registry_);
    if (!load(*definitions))
        return nullptr;
    return objects_.emplace(name, std::make_shared<DIObject>(definitions)).first->second;
}

std::shared_ptr<DIObject> DIContainer::get(const std::u16string& name) {
    return loadOnce(name, [&](DIDefinitionSet& definitions) {
        // "dij" sorts before "dil" and wins, even when it can't be read.
        for (const auto& [extension, loader] : loaders_) {
            if (storage_->exists(baseFolder_, name + u"." + extension,
                                 StorageLayer::UserThenPackage))
                return loader->load(definitions, baseFolder_, name);
        }
        return false;
    });
}

std::shared_ptr<DIObject> DIContainer::getFrom(const std::u16string& name, std::string_view text,
                                               std::u16string_view extension) {
    return loadOnce(name, [&](DIDefinitionSet& definitions) {
        const auto loader = loaders_.find(extension.empty() ? u"dij" : extension);
        return loader != loaders_.end() && loader->second->loadText(definitions, name, text);
    });
}

void DIContainer::forget(std::u16string_view name) {
    if (const auto loaded = objects_.find(name); loaded != objects_.end())
        objects_.erase(loaded);
}
