#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "script/di/built_object.h"

namespace DI {

// One parameter of a description.
class Value : public BuiltObject {
public:
    // What the value stands for: itself for plain values and sets, the built object for a
    // component, the bound action for a function. Empty when there is none.
    virtual std::shared_ptr<BuiltObject> value() = 0;
    virtual std::u16string_view typeName() const = 0;
};

template <class T>
class Scalar final : public Value {
public:
    explicit Scalar(T value) : value_(std::move(value)) {}

    const T& get() const { return value_; }
    void setValue(T value) { value_ = std::move(value); }

    std::shared_ptr<BuiltObject> value() override { return std::make_shared<Scalar>(*this); }
    std::u16string_view typeName() const override;

private:
    T value_;
};

using Integer = Scalar<std::int32_t>;
using Boolean = Scalar<bool>;
using String = Scalar<std::u16string>;

template <>
inline std::u16string_view Integer::typeName() const {
    return u"DI::Integer";
}
template <>
inline std::u16string_view Boolean::typeName() const {
    return u"DI::Boolean";
}
template <>
inline std::u16string_view String::typeName() const {
    return u"DI::String";
}

}  // namespace DI

// An object that was not described but handed to the description, under a type name.
class DIInjectedObject final : public DI::Value {
public:
    DIInjectedObject(std::shared_ptr<BuiltObject> object, std::u16string typeName)
        : object_(std::move(object)), typeName_(std::move(typeName)) {}

    void setValue(std::shared_ptr<BuiltObject> object) { object_ = std::move(object); }

    std::shared_ptr<BuiltObject> value() override { return object_; }
    std::u16string_view typeName() const override { return typeName_; }

private:
    std::shared_ptr<BuiltObject> object_;
    std::u16string typeName_;
};
