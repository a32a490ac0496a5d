#pragma once

#include <deque>
#include <string>

#include "script/di/set.h"

// Turns one described component into its runtime object, and keeps what it made for it.
class ComponentBuilder {
public:
    virtual ~ComponentBuilder() = default;

    // The built object; empty when it could not be made.
    virtual std::shared_ptr<BuiltObject> getResult() const = 0;
    // Runs once every component of the description is built.
    virtual void link(const DI::Set::Hash&) {}
    virtual void build(const std::u16string& name, const DI::Set::Hash& parameters) = 0;

protected:
    // Keeps the object alive as long as the builder; answers it.
    template <class T>
    std::shared_ptr<T> retain(std::shared_ptr<T> object) {
        if (object)
            retained_.push_back(object);
        return object;
    }

private:
    std::deque<std::shared_ptr<void>> retained_;
};

// Makes the builder of a type and lets it build. Never answers an empty pointer.
using DIFactory = std::shared_ptr<ComponentBuilder> (*)(const std::u16string& name,
                                                        const DI::Set::Hash& parameters);

template <class Builder>
std::shared_ptr<ComponentBuilder> buildWith(const std::u16string& name,
                                            const DI::Set::Hash& parameters) {
    const auto builder = std::make_shared<Builder>();
    builder->build(name, parameters);
    return builder;
}
