#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "script/di/built_object.h"

using ActionArgument = std::variant<std::int32_t, bool, std::u16string>;
using ActionArguments = std::vector<ActionArgument>;

// A command that a button, a dialog or a script runs. Actions hang behind one another in a chain,
// which stops at the first one that answers false.
class Action : public Updatable, public std::enable_shared_from_this<Action> {
public:
    // At the end of the chain.
    void append(std::shared_ptr<Action> action);
    // Runs the chain; whether all of it answered true.
    bool execute();
    // Runs this action alone.
    virtual bool invoke() = 0;
    ActionArguments& arguments() { return arguments_; }

    void update() override { execute(); }

private:
    std::shared_ptr<Action> next_;
    ActionArguments arguments_;
};

// Calls an operation of an object for as long as the object lives, and answers false afterwards.
class BoundAction final : public Action {
public:
    using Callable = std::function<bool(const ActionArguments&)>;

    // An empty callable is an operation that could not be bound.
    explicit BoundAction(Callable callable) : callable_(std::move(callable)) {}

    bool invoke() override { return callable_ && callable_(arguments()); }

private:
    Callable callable_;
};

// `call` gets the living target and the arguments.
template <class Target, class Call>
std::shared_ptr<BoundAction> bindWeakly(const std::shared_ptr<Target>& target, Call call) {
    return std::make_shared<BoundAction>(
        [weak = std::weak_ptr<Target>(target), call](const ActionArguments& arguments) {
            const std::shared_ptr<Target> target = weak.lock();
            return target && call(*target, arguments);
        });
}

// `member` is an operation without arguments, or anything that takes the target alone. Its result
// doesn't count.
template <class Target, class Member>
std::shared_ptr<BoundAction> makeBoundAction(const std::shared_ptr<Target>& target, Member member) {
    return bindWeakly(target, [member](Target& object, const ActionArguments&) {
        std::invoke(member, object);
        return true;
    });
}

// An answer of false stops the chain.
template <class Target, class Member>
std::shared_ptr<BoundAction> makeBoundActionBool(const std::shared_ptr<Target>& target,
                                                 Member member) {
    return bindWeakly(target, [member](Target& object, const ActionArguments&) -> bool {
        return std::invoke(member, object);
    });
}

// `member` takes the text.
template <class Target, class Member>
std::shared_ptr<BoundAction> makeBoundActionWithArgument(const std::shared_ptr<Target>& target,
                                                         Member member, std::u16string text) {
    return makeBoundAction(target, [member, text = std::move(text)](Target& object) {
        std::invoke(member, object, text);
    });
}
