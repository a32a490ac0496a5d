#pragma once

#include <unordered_map>

#include "script/di/component.h"
#include "script/di/di_type_registry.h"

// An object that a screen hands to its description.
struct DIGlobalObjectEntry {
    std::u16string name;
    std::u16string typeName;
    std::shared_ptr<BuiltObject> object;
};

struct DIChild {
    std::u16string name;
    std::u16string typeName;
};
using DIChildList = std::vector<DIChild>;

// The graph of one description. A loader fills it, one root component at a time and in the order
// of the document; calls that don't fit the place in the document do nothing.
class DIDefinitionSet {
public:
    // Without a registry no type has a factory.
    explicit DIDefinitionSet(std::shared_ptr<const DITypeRegistry> registry);
    ~DIDefinitionSet();
    DIDefinitionSet(const DIDefinitionSet&) = delete;
    DIDefinitionSet& operator=(const DIDefinitionSet&) = delete;

    void beginComponent(const std::u16string& name, std::u16string_view typeName);
    // A root without a type: only its modules count.
    void beginUntypedComponent();
    void endComponent();
    // Lets go of a root component that was begun and can't be ended.
    void dropOpenComponent();
    // False for a module that would contain itself: it must be skipped with all that is in it.
    bool beginModule(const std::u16string& name, std::u16string_view typeName);
    void endModule();

    // Opens the set of that name, a new one when there is none.
    void beginSet(std::u16string_view setTypeName, std::u16string_view name);
    void endSet();
    void addValue(std::shared_ptr<DI::Value> value, std::u16string_view name);
    // The component may be described later in the document.
    void addModuleReference(const std::u16string& componentName, std::u16string_view name);
    void addFunction(const std::u16string& componentName, const std::u16string& methodName,
                     std::u16string_view name);

    // Every component, built or not yet, gets the object as a parameter, unless it describes one
    // of that name itself. Given again, the object takes the place of the former one.
    void addGlobalObject(const DIGlobalObjectEntry& entry);
    bool hasGlobalObjects() const;
    // Binds the methods, builds every component and links them.
    void resolve();
    // The runtime object of a component, else the global object of that name.
    std::shared_ptr<BuiltObject> getObject(std::u16string_view name) const;
    // The components whose type matches, all for an empty pattern.
    DIChildList children(std::u16string_view typePattern) const;
    // Lets go of everything built and of the global objects, which hold this graph themselves.
    void release();

private:
    enum class State { New, InComponent, InSet, Complete };
    struct OpenComponent {
        std::shared_ptr<DI::Component> component;
        std::shared_ptr<DI::Set::Array> children;
    };

    DIFactory findFactory(std::u16string_view typeName) const;
    std::shared_ptr<DI::Component> findComponent(std::u16string_view name) const;
    std::shared_ptr<DI::Component> findOrAddComponent(const std::u16string& name);
    void enterComponent(const std::shared_ptr<DI::Component>& component);
    void open(std::shared_ptr<DI::Component> component);
    void closeInnermost();
    bool acceptsValues() const;
    void bindFunction(DI::Function& function) const;

    std::vector<OpenComponent> openComponents_;
    std::vector<std::shared_ptr<DI::Set>> openSets_;
    std::vector<std::shared_ptr<DI::Component>> components_;
    // The first component of each name; the keys are the components' own names.
    std::unordered_map<std::u16string_view, std::shared_ptr<DI::Component>> componentsByName_;
    std::vector<std::shared_ptr<DI::Function>> functions_;
    std::map<std::u16string, std::shared_ptr<DIInjectedObject>, std::less<>> globalObjects_;
    State state_ = State::New;
    std::shared_ptr<const DITypeRegistry> registry_;
};
