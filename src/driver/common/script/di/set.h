#pragma once

#include <map>
#include <set>
#include <type_traits>
#include <vector>

#include "foundation/system/basic_types.h"
#include "script/di/type_pattern.h"
#include "script/di/value.h"

namespace DI {

// Values below one name. Nothing that was added is ever replaced.
class Set : public Value, public std::enable_shared_from_this<Set> {
public:
    class Array;
    class Hash;

    virtual void add(std::shared_ptr<Value> value, std::u16string_view name) = 0;
    virtual std::shared_ptr<Value> get(std::u16string_view key) const = 0;

    std::shared_ptr<BuiltObject> value() override { return weak_from_this().lock(); }
};

// Values in the order in which they were added. The names only tell which are there already.
class Set::Array final : public Set {
public:
    void add(std::shared_ptr<Value> value, std::u16string_view name) override;
    // The key is a position; throws std::invalid_argument for a text that is no number.
    std::shared_ptr<Value> get(std::u16string_view key) const override;
    std::u16string_view typeName() const override { return u"DI::Set::Array"; }

    const std::vector<std::shared_ptr<Value>>& elements() const { return elements_; }

    // The texts, the numbers (std::int32_t), or the objects of class T among the elements whose
    // type name matches; an empty pattern takes every type.
    template <class T>
    auto valuesOfType(std::u16string_view pattern = {}) const;

private:
    std::vector<std::shared_ptr<Value>> elements_;
    std::set<std::u16string, std::less<>> names_;
};

// Values by name. The readers give the fallback for a missing name and for another type of value;
// the type is a pattern for the whole type name.
class Set::Hash final : public Set {
public:
    // Values without a name are left out.
    void add(std::shared_ptr<Value> value, std::u16string_view name) override;
    std::shared_ptr<Value> get(std::u16string_view key) const override;
    std::u16string_view typeName() const override { return u"DI::Set::Hash"; }

    WideStrings keys() const;

    // The value itself. An empty pattern takes every type.
    std::shared_ptr<Value> getTyped(std::u16string_view key, std::u16string_view pattern) const;
    std::shared_ptr<Array> getArray(std::u16string_view key) const;
    std::shared_ptr<Hash> getHash(std::u16string_view key) const;

    // What the value stands for, as in Value::value. Empty also for an object of another class.
    template <class T = BuiltObject>
    std::shared_ptr<T> getPayload(std::u16string_view key, std::u16string_view pattern) const {
        return std::dynamic_pointer_cast<T>(findPayload(key, pattern));
    }
    template <class T>
    std::shared_ptr<T> getPayloadOr(std::u16string_view key, std::shared_ptr<T> fallback,
                                    std::u16string_view pattern) const {
        std::shared_ptr<T> payload = getPayload<T>(key, pattern);
        return payload ? payload : fallback;
    }
    std::u16string getTextOr(std::u16string_view key, std::u16string_view fallback = {}) const;
    bool getBoolOr(std::u16string_view key, bool fallback) const;
    std::int32_t getIntOr(std::u16string_view key, std::int32_t fallback) const;

private:
    std::shared_ptr<BuiltObject> findPayload(std::u16string_view key,
                                             std::u16string_view pattern) const;

    std::map<std::u16string, std::shared_ptr<Value>, std::less<>> entries_;
};

template <class T>
auto Set::Array::valuesOfType(std::u16string_view pattern) const {
    constexpr bool isObject = std::is_base_of_v<BuiltObject, T>;
    std::vector<std::conditional_t<isObject, std::shared_ptr<T>, T>> values;
    const TypePattern types(pattern);
    for (const std::shared_ptr<Value>& element : elements_) {
        if (!pattern.empty() && !types.matches(element->typeName()))
            continue;
        if constexpr (isObject) {
            if (std::shared_ptr<T> object = std::dynamic_pointer_cast<T>(element->value()))
                values.push_back(std::move(object));
        } else if (const auto* scalar = dynamic_cast<const Scalar<T>*>(element.get())) {
            values.push_back(scalar->get());
        }
    }
    return values;
}

}  // namespace DI
