#pragma once

#include "script/di/component_builder.h"
#include "script/di/method_adapter.h"

namespace DI {

// A described component. Its runtime object is built when it is first asked for, once.
class Component final : public Value {
public:
    explicit Component(std::u16string name) : name_(std::move(name)) {}

    const std::u16string& name() const { return name_; }
    // The first type that has a factory stays.
    void setType(std::u16string_view typeName, DIFactory factory);
    void addParam(std::u16string_view name, std::shared_ptr<Value> value);
    std::shared_ptr<Value> getParam(std::u16string_view name) const;

    void build();
    void link();
    void releaseBuilt() { builder_.reset(); }
    // Components may refer to one another; this parts them.
    void dropParams();

    std::shared_ptr<BuiltObject> value() override;
    std::u16string_view typeName() const override { return typeName_; }

private:
    std::u16string name_;
    std::u16string typeName_ = u"#Undefined#";
    std::shared_ptr<Set::Hash> parameters_ = std::make_shared<Set::Hash>();
    std::shared_ptr<ComponentBuilder> builder_;
    DIFactory factory_ = nullptr;
    bool isBuilding_ = false;
};

// A method of a component, as an action once both are known.
class Function final : public Value {
public:
    Function(std::u16string componentName, std::u16string methodName)
        : componentName_(std::move(componentName)), methodName_(std::move(methodName)) {}

    const std::u16string& componentName() const { return componentName_; }
    const std::u16string& methodName() const { return methodName_; }
    void setTarget(std::shared_ptr<BuiltObject> target) { target_ = std::move(target); }
    void setAdapter(std::shared_ptr<MethodAdapter> adapter) { adapter_ = std::move(adapter); }
    void clearTarget() { target_.reset(); }

    std::shared_ptr<BuiltObject> value() override;
    std::u16string_view typeName() const override { return u"DI::Function"; }

private:
    std::u16string componentName_;
    std::u16string methodName_;
    std::shared_ptr<BuiltObject> target_;
    std::shared_ptr<MethodAdapter> adapter_;
};

}  // namespace DI
