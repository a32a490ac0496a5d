/*
 * Loads descriptions by name and keeps their object graphs for reuse. The lookups search objects_
 * first and otherwise go through load(), which fills a new definition set from a file or a text.
 * All sets share one registry, so a type's factory has to be registered before a description that
 * uses it is read. objects_ is a multimap because one name may have several graphs, each serving
 * its own screen.
 */
#include "script/di/di_container.h"

#include <algorithm>

#include "script/di/di_json_loader.h"

DIContainer::DIContainer(std::shared_ptr<LocalStorage> storage, std::u16string baseFolder)
    : storage_(std::move(storage)), baseFolder_(std::move(baseFolder)) {
    // Registered first, so a loader added later for the same extension can't replace it.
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
std::shared_ptr<DIObject> DIContainer::load(const std::u16string& name, Load load) {
    const auto definitions = std::make_shared<DIDefinitionSet>(registry_);
    // A failed load leaves no entry, so the next request tries again.
    if (!load(*definitions))
        return nullptr;
    // Adds a further entry even when the name has some already; getUnused() relies on this to give
    // a second screen its own graph.
    return objects_.emplace(name, std::make_shared<DIObject>(definitions))->second;
}

std::shared_ptr<DIObject> DIContainer::loadFile(const std::u16string& name) {
    return load(name, [&](DIDefinitionSet& definitions) {
        // "dij" sorts before "dil" and wins, even when it can't be read.
        for (const auto& [extension, loader] : loaders_) {
            if (storage_->exists(baseFolder_, name + u"." + extension,
                                 StorageLayer::UserThenPackage))
                return loader->load(definitions, baseFolder_, name);
        }
        return false;
    });
}

std::shared_ptr<DIObject> DIContainer::loadText(const std::u16string& name, std::string_view text,
                                                std::u16string_view extension) {
    return load(name, [&](DIDefinitionSet& definitions) {
        const auto loader = loaders_.find(extension.empty() ? u"dij" : extension);
        return loader != loaders_.end() && loader->second->loadText(definitions, name, text);
    });
}

std::shared_ptr<DIObject> DIContainer::get(const std::u16string& name) {
    // Doesn't look at isInUse(), so several callers can get the same graph.
    const auto loaded = objects_.find(name);
    return loaded != objects_.end() ? loaded->second : loadFile(name);
}

std::shared_ptr<DIObject> DIContainer::getFrom(const std::u16string& name, std::string_view text,
                                               std::u16string_view extension) {
    const auto loaded = objects_.find(name);
    return loaded != objects_.end() ? loaded->second : loadText(name, text, extension);
}

std::shared_ptr<DIObject> DIContainer::getUnused(const std::u16string& name) {
    // With two graphs of the name, one in use and one free, the free one is answered; when both
    // are in use a third is loaded from the file.
    const auto [first, last] = objects_.equal_range(name);
    const auto unused =
        std::find_if(first, last, [](const auto& entry) { return !entry.second->isInUse(); });
    return unused != last ? unused->second : loadFile(name);
}

std::shared_ptr<DIObject> DIContainer::getUnusedFrom(const std::u16string& name,
                                                     std::string_view text) {
    // Drops the free graphs built from an earlier text. Those in use stay, and the new one is
    // entered beside them.
    forget(name);
    return loadText(name, text, {});
}

void DIContainer::forget(const std::u16string& name) {
    std::erase_if(objects_, [&name](const auto& entry) {
        return entry.first == name && !entry.second->isInUse();
    });
}
