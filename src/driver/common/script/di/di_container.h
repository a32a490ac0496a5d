#pragma once

#include "foundation/storage/local_storage.h"
#include "script/di/di_loader.h"
#include "script/di/di_object.h"

// The descriptions of one property-sheet session, each loaded when it is first asked for.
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
    // For a graph of one's own.
    std::shared_ptr<const DITypeRegistry> getRegistry() const { return registry_; }
    // The next one who asks gets it anew.
    void forget(std::u16string_view name);

private:
    template <class Load>
    std::shared_ptr<DIObject> loadOnce(const std::u16string& name, Load load);

    std::shared_ptr<DITypeRegistry> registry_ = std::make_shared<DITypeRegistry>();
    std::map<std::u16string, std::shared_ptr<DIObject>, std::less<>> objects_;
    std::shared_ptr<LocalStorage> storage_;
    std::map<std::u16string, std::shared_ptr<DILoader>, std::less<>> loaders_;
    std::u16string baseFolder_;
};
