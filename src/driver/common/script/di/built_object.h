#pragma once

#include <memory>

// Whatever a screen description can be built into or be given: components, screens, coordinators,
// actions, values. Who asks for one by name gets it through a checked cast.
class BuiltObject {
public:
    virtual ~BuiltObject() = default;

protected:
    BuiltObject() = default;
    BuiltObject(const BuiltObject&) = default;
    BuiltObject& operator=(const BuiltObject&) = default;
};

// What a control runs when a person has changed it: its coordinator, or an action.
class Updatable : public BuiltObject {
public:
    virtual void update() = 0;
};
