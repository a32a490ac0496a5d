#pragma once

#include <memory>
#include <string>
#include <vector>

#include "script/di/built_object.h"

class ScreenContext;
struct DIGlobalObjectEntry;

// What descriptions call as "application".
class ApplicationContext : public BuiltObject {
public:
    // `objects` are those that the screen gives to its own description.
    ApplicationContext(std::shared_ptr<ScreenContext> context,
                       std::vector<DIGlobalObjectEntry> objects);
    ~ApplicationContext() override;

    void setValue(const std::u16string& name, const std::u16string& value);
    // Runs a command of a declarative type, "Command::" and its name.
    void invoke(const std::u16string& typeName);
    // Runs the screen script at a resource URI.
    void doLua(const std::u16string& uri);

private:
    std::shared_ptr<ScreenContext> context_;
    std::vector<DIGlobalObjectEntry> objects_;
};
