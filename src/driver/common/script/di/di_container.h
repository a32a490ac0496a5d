#pragma once

#include "foundation/storage/local_storage.h"
#include "script/di/di_loader.h"
#include "script/di/di_object.h"

// The descriptions of one property-sheet session, each loaded when it is first asked for. What a
// description builds serves one screen: screens that show the same one at a time have a graph each.
class DIContainer {
public:
    // `baseFolder` is the storage's folder of descriptions. JSON descriptions can be read at once.
    DIContainer(std::shared_ptr<LocalStorage> storage, std::u16string baseFolder);

    void registerFactory(std::u16string_view typeName, DIFactory factory);
    void registerMethod(std::u16string_view typePattern, std::u16string_view methodName,
                        std::shared_ptr<MethodAdapter> adapter);
    // The first loader of an extension stays.
    void addObject(const std::shared_ptr<DILoader>& loader);

    // Null when there is no such description or it can't be loaded.
    std::shared_ptr<DIObject> get(const std::u16string& name);
    // The same from a text in memory, unless the name is loaded already. An empty extension is
    // that of JSON descriptions.
    std::shared_ptr<DIObject> getFrom(const std::u16string& name, std::string_view text,
                                      std::u16string_view extension = {});
    // The same for a screen to build: a graph that no other one uses now. A text takes the place of
    // what the name stood for.
    std::shared_ptr<DIObject> getUnused(const std::u16string& name);
    std::shared_ptr<DIObject> getUnusedFrom(const std::u16string& name, std::string_view text);
    // For a graph of one's own.
    std::shared_ptr<const DITypeRegistry> getRegistry() const { return registry_; }
    // The next one who asks gets it anew. Screens keep what they use.
    void forget(const std::u16string& name);

private:
    template <class Load>
    std::shared_ptr<DIObject> load(const std::u16string& name, Load load);
    std::shared_ptr<DIObject> loadFile(const std::u16string& name);
    std::shared_ptr<DIObject> loadText(const std::u16string& name, std::string_view text,
                                       std::u16string_view extension);

    std::shared_ptr<DITypeRegistry> registry_ = std::make_shared<DITypeRegistry>();
    std::multimap<std::u16string, std::shared_ptr<DIObject>> objects_;
    std::shared_ptr<LocalStorage> storage_;
    std::map<std::u16string, std::shared_ptr<DILoader>, std::less<>> loaders_;
    std::u16string baseFolder_;
};
