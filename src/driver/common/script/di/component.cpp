/*
 * Builds the objects behind a description on demand. setType() and addParam() fill a component,
 * value() runs its factory on first use, and link() follows once the others are built. A Function
 * gives an action only when it has both a target and an adapter.
 */
#include "script/di/component.h"

#include "foundation/system/contain_failures.h"
#include "foundation/system/scope_guard.h"

namespace DI {

void Component::setType(std::u16string_view typeName, DIFactory factory) {
    if (factory_ || !factory)
        return;
    typeName_ = typeName;
    factory_ = factory;
}

void Component::addParam(std::u16string_view name, std::shared_ptr<Value> value) {
    parameters_->add(std::move(value), name);
}

std::shared_ptr<Value> Component::getParam(std::u16string_view name) const {
    return parameters_->get(name);
}

void Component::build() {
    // Components that name each other ask for one another while they are built.
    if (!factory_ || builder_ || isBuilding_)
        return;
    // Keeps the parameters alive for the factory even if dropParams() replaces them meanwhile.
    const std::shared_ptr<Set::Hash> parameters = parameters_;
    isBuilding_ = true;
    const ScopeGuard built([this] { isBuilding_ = false; });
    containFailures([&] { builder_ = factory_(name_, *parameters); });
}

void Component::link() {
    const std::shared_ptr<ComponentBuilder> builder = builder_;
    if (builder)
        containFailures([&] { builder->link(*parameters_); });
}

void Component::dropParams() {
    parameters_ = std::make_shared<Set::Hash>();
}

std::shared_ptr<BuiltObject> Component::value() {
    build();
    std::shared_ptr<BuiltObject> result;
    // Still empty when the factory failed, or when this component is asked for during its own
    // build; a later call tries again.
    if (builder_)
        containFailures([&] { result = builder_->getResult(); });
    return result;
}

std::shared_ptr<BuiltObject> Function::value() {
    std::shared_ptr<Action> action;
    if (adapter_ && target_)
        containFailures([&] { action = adapter_->bind(target_); });
    return action;
}

}  // namespace DI
