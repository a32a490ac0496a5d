// The methods that descriptions may call. An object of another class than the method's has none.
#pragma once

#include <string>

#include "script/di/method_adapter.h"
#include "window/coordinator.h"
#include "window/gui_component.h"

// An operation without arguments. Its result doesn't count.
template <class Target>
class MemberMethod final : public MethodAdapter {
public:
    explicit MemberMethod(void (Target::*member)()) : member_(member) {}

    std::shared_ptr<Action> bind(const std::shared_ptr<BuiltObject>& target) const override {
        return makeBoundAction(std::dynamic_pointer_cast<Target>(target), member_);
    }

private:
    void (Target::*member_)();
};

// An operation that takes so many texts; the action gives it its first arguments.
template <class Target, class... Texts>
class NameMethod final : public MethodAdapter {
public:
    using Member = void (Target::*)(const Texts&...);
    explicit NameMethod(Member member) : member_(member) {}

    std::shared_ptr<Action> bind(const std::shared_ptr<BuiltObject>& target) const override {
        return bindWeakly(std::dynamic_pointer_cast<Target>(target),
                          [member = member_](Target& object, const ActionArguments& arguments) {
                              return call(object, member, arguments,
                                          std::index_sequence_for<Texts...>());
                          });
    }

private:
    template <std::size_t... index>
    static bool call(Target& object, Member member, const ActionArguments& arguments,
                     std::index_sequence<index...>) {
        if (arguments.size() < sizeof...(Texts) ||
            !(std::holds_alternative<std::u16string>(arguments[index]) && ...))
            return false;
        (object.*member)(std::get<std::u16string>(arguments[index])...);
        return true;
    }

    Member member_;
};

// An operation of the coordinator behind a component. One that answers may stop a chain of actions.
template <class Target, class Result>
class CoordinatorMethod final : public MethodAdapter {
public:
    CoordinatorMethod(const WCHAR* className, Result (Target::*member)())
        : className_(className), member_(member) {}

    std::shared_ptr<Action> bind(const std::shared_ptr<BuiltObject>& target) const override {
        const auto component = std::dynamic_pointer_cast<GuiComponent>(target);
        const auto coordinator =
            component
                ? std::dynamic_pointer_cast<Target>(component->findCoordinator(className_, {}))
                : nullptr;
        if constexpr (std::is_same_v<Result, bool>)
            return makeBoundActionBool(coordinator, member_);
        else
            return makeBoundAction(coordinator, member_);
    }

private:
    std::u16string className_;
    Result (Target::*member_)();
};
