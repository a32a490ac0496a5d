/*
 * Collects one description while it is read and turns it into live objects. The begin and end
 * calls nest and move state_ from New through InComponent and InSet to Complete; calls that fill
 * the description do nothing in a state that doesn't suit them. openComponents_ and openSets_ are
 * stacks, so a value goes to the innermost open holder. resolve() then hands out the global
 * objects, binds the functions, builds and links. release() drops the objects but keeps the
 * description, so resolve() can build again.
 */
#include "script/di/di_definition_set.h"

#include <algorithm>

#include "foundation/system/contain_failures.h"

DIDefinitionSet::DIDefinitionSet(std::shared_ptr<const DITypeRegistry> registry)
    : registry_(std::move(registry)) {}

// Components that hold each other as parameters form a cycle of shared pointers, which would never
// be freed; dropping the parameters breaks it.
DIDefinitionSet::~DIDefinitionSet() {
    release();
    for (const auto& component : components_)
        component->dropParams();
}

// Without a registry no type has a factory.
DIFactory DIDefinitionSet::findFactory(std::u16string_view typeName) const {
    return registry_ ? registry_->findFactory(typeName) : nullptr;
}

std::shared_ptr<DI::Component> DIDefinitionSet::findComponent(std::u16string_view name) const {
    const auto found = componentsByName_.find(name);
    return found != componentsByName_.end() ? found->second : nullptr;
}

// A reference may come before the module it names. The component entered here has no type yet, and
// beginModule() later finds it by name and gives it one.
std::shared_ptr<DI::Component> DIDefinitionSet::findOrAddComponent(const std::u16string& name) {
    std::shared_ptr<DI::Component> component = findComponent(name);
    if (!component) {
        component = std::make_shared<DI::Component>(name);
        enterComponent(component);
    }
    return component;
}

void DIDefinitionSet::enterComponent(const std::shared_ptr<DI::Component>& component) {
    components_.push_back(component);
    // The first component of a name keeps it; a later one is still built and linked through
    // components_.
    componentsByName_.try_emplace(component->name(), component);
}

void DIDefinitionSet::open(std::shared_ptr<DI::Component> component) {
    openComponents_.push_back({std::move(component), std::make_shared<DI::Set::Array>()});
}

void DIDefinitionSet::closeInnermost() {
    // Only a reference into the stack, so it must not be used after pop_back().
    const OpenComponent& innermost = openComponents_.back();
    innermost.component->addParam(u"@children", innermost.children);
    openComponents_.pop_back();
}

void DIDefinitionSet::beginComponent(const std::u16string& name, std::u16string_view typeName) {
    if (state_ != State::New && state_ != State::Complete)
        return;
    // Set even when the type is unknown. Then nothing is open and values are dropped, but modules
    // inside can still be entered and endComponent() still completes the description.
    state_ = State::InComponent;
    const DIFactory factory = findFactory(typeName);
    if (!factory)
        return;
    const auto component = std::make_shared<DI::Component>(name);
    component->setType(typeName, factory);
    open(component);
}

void DIDefinitionSet::beginUntypedComponent() {
    if (state_ == State::New || state_ == State::Complete)
        state_ = State::InComponent;
}

void DIDefinitionSet::endComponent() {
    if (state_ != State::InComponent)
        return;
    state_ = State::Complete;
    if (openComponents_.empty())
        return;
    // Copied before closeInnermost() pops it. The root enters components_ only here, after the
    // modules inside it.
    const std::shared_ptr<DI::Component> root = openComponents_.back().component;
    closeInnermost();
    enterComponent(root);
}

// Gives up a component that was begun: the root never enters components_, while modules already
// entered stay. A set that is still New stays so, and resolve() does nothing for it.
void DIDefinitionSet::dropOpenComponent() {
    openSets_.clear();
    openComponents_.clear();
    if (state_ != State::New)
        state_ = State::Complete;
}

// After false nothing was opened, so the caller must not call endModule() for it; that would close
// the module around it.
bool DIDefinitionSet::beginModule(const std::u16string& name, std::u16string_view typeName) {
    if (state_ != State::InComponent)
        return false;
    const std::shared_ptr<DI::Component> component = findOrAddComponent(name);
    // A component can't lie inside itself, or it would become its own descendant through
    // "@children".
    if (std::any_of(openComponents_.begin(), openComponents_.end(),
                    [&](const OpenComponent& open) { return open.component == component; }))
        return false;
    component->setType(typeName, findFactory(typeName));
    if (!openComponents_.empty())
        openComponents_.back().children->add(component, name);
    open(component);
    return true;
}

void DIDefinitionSet::endModule() {
    if (state_ == State::InComponent && !openComponents_.empty())
        closeInnermost();
}

// False inside a component whose type has no factory, because nothing was opened to hold the
// value.
bool DIDefinitionSet::acceptsValues() const {
    return state_ == State::InSet ? !openSets_.empty()
                                  : state_ == State::InComponent && !openComponents_.empty();
}

void DIDefinitionSet::beginSet(std::u16string_view setTypeName, std::u16string_view name) {
    if (state_ != State::InComponent && state_ != State::InSet)
        return;
    std::shared_ptr<DI::Set> set;
    // An array that was described before takes no set by a name: that one is filled for nobody.
    bool hasPlace = false;
    containFailures([&] {
        if (!acceptsValues())
            return;
        const std::shared_ptr<DI::Value> present =
            state_ == State::InSet ? openSets_.back()->get(name)
                                   : openComponents_.back().component->getParam(name);
        // A set already there under this name is filled further, not replaced. A value of another
        // kind casts to null, and a new set is made.
        set = std::dynamic_pointer_cast<DI::Set>(present);
        hasPlace = true;
    });
    if (!set) {
        if (setTypeName == u"DI::Set::Array")
            set = std::make_shared<DI::Set::Array>();
        else
            set = std::make_shared<DI::Set::Hash>();
        // Must run before the push and the change of state, as addValue() puts the new set into
        // the holder that is innermost now.
        if (hasPlace)
            addValue(set, name);
    }
    // Pushed even without a place, so that its values don't land in the set around it and endSet()
    // has its partner.
    openSets_.push_back(std::move(set));
    state_ = State::InSet;
}

void DIDefinitionSet::endSet() {
    if (state_ != State::InSet)
        return;
    openSets_.pop_back();
    // With sets nested two deep, the first endSet() leaves the state at InSet and the second
    // returns to the component.
    if (openSets_.empty())
        state_ = State::InComponent;
}

void DIDefinitionSet::addValue(std::shared_ptr<DI::Value> value, std::u16string_view name) {
    if (!acceptsValues())
        return;
    if (state_ == State::InSet)
        openSets_.back()->add(std::move(value), name);
    else
        openComponents_.back().component->addParam(name, std::move(value));
}

void DIDefinitionSet::addModuleReference(const std::u16string& componentName,
                                         std::u16string_view name) {
    if (state_ == State::InComponent || state_ == State::InSet)
        addValue(findOrAddComponent(componentName), name);
}

void DIDefinitionSet::addFunction(const std::u16string& componentName,
                                  const std::u16string& methodName, std::u16string_view name) {
    // Checked here too, so that a function nobody holds isn't kept for binding.
    if (!acceptsValues())
        return;
    const auto function = std::make_shared<DI::Function>(componentName, methodName);
    addValue(function, name);
    functions_.push_back(function);
}

void DIDefinitionSet::addGlobalObject(const DIGlobalObjectEntry& entry) {
    if (state_ != State::New && state_ != State::Complete)
        return;
    if (const auto present = globalObjects_.find(entry.name); present != globalObjects_.end()) {
        // Components hold the wrapper, not the object, so changing its value reaches them all at
        // once. This also refills a wrapper that release() emptied.
        present->second->setValue(entry.object);
        return;
    }
    const auto wrapper = std::make_shared<DIInjectedObject>(entry.object, entry.typeName);
    globalObjects_.emplace(entry.name, wrapper);
    // Reaches the components known so far; resolve() does the same for those that are read later.
    for (const auto& component : components_)
        component->addParam(entry.name, wrapper);
}

bool DIDefinitionSet::hasGlobalObjects() const {
    // After release() the wrappers are still there but empty, so their number tells nothing.
    return std::ranges::any_of(globalObjects_,
                               [](const auto& entry) { return entry.second->value() != nullptr; });
}

void DIDefinitionSet::bindFunction(DI::Function& function) const {
    std::shared_ptr<DI::Value> holder;
    // A global object goes before a component of the same name, the reverse of getObject().
    if (const auto global = globalObjects_.find(function.componentName());
        global != globalObjects_.end())
        holder = global->second;
    else
        holder = findComponent(function.componentName());
    if (!holder)
        return;
    // Asking a component for its value builds it, so binding can start a build before resolve()
    // comes to its own loop.
    function.setTarget(holder->value());
    if (registry_)
        function.setAdapter(registry_->findMethod(holder->typeName(), function.methodName()));
}

void DIDefinitionSet::resolve() {
    if (state_ != State::Complete)
        return;
    // Comes first, because binding the functions may already build components, and their factories
    // read these parameters.
    for (const auto& component : components_) {
        for (const auto& [name, wrapper] : globalObjects_)
            component->addParam(name, wrapper);
    }
    for (const auto& function : functions_)
        containFailures([&] { bindFunction(*function); });
    // Components built during binding are passed over here. Linking waits for a loop of its own,
    // so that a builder can reach the objects of components after it.
    for (const auto& component : components_)
        component->build();
    for (const auto& component : components_)
        component->link();
}

std::shared_ptr<BuiltObject> DIDefinitionSet::getObject(std::u16string_view name) const {
    if (state_ != State::Complete)
        return nullptr;
    if (const std::shared_ptr<DI::Component> component = findComponent(name)) {
        // May build the component now. One that gives no object falls back to a global object of
        // the same name.
        if (std::shared_ptr<BuiltObject> object = component->value())
            return object;
    }
    const auto global = globalObjects_.find(name);
    return global != globalObjects_.end() ? global->second->value() : nullptr;
}

DIChildList DIDefinitionSet::children(std::u16string_view typePattern) const {
    DIChildList children;
    containFailures([&] {
        const TypePattern pattern(typePattern);
        for (const auto& component : components_) {
            // An empty pattern takes each component, even one that was only referred to and still
            // has the type "#Undefined#".
            if (typePattern.empty() || pattern.matches(component->typeName()))
                children.push_back({component->name(), std::u16string(component->typeName())});
        }
    });
    return children;
}

// Function targets go too, as they would keep the built objects alive. Names, types, parameters
// and the wrappers themselves stay for the next resolve().
void DIDefinitionSet::release() {
    for (const auto& component : components_)
        component->releaseBuilt();
    for (const auto& function : functions_)
        function->clearTarget();
    for (const auto& [name, wrapper] : globalObjects_)
        wrapper->setValue(nullptr);
}
