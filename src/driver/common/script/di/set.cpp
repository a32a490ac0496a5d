#include "script/di/set.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/text/strings.h"

namespace DI {

namespace {

template <class T, class Fallback>
T scalarOr(const std::shared_ptr<Value>& value, const Fallback& fallback) {
    const auto* scalar = dynamic_cast<const Scalar<T>*>(value.get());
    return scalar ? scalar->get() : T(fallback);
}

}  // namespace

void Set::Array::add(std::shared_ptr<Value> value, std::u16string_view name) {
    if (!value || (!name.empty() && !names_.emplace(name).second))
        return;
    elements_.push_back(std::move(value));
}

std::shared_ptr<Value> Set::Array::get(std::u16string_view key) const {
    if (key.empty() || elements_.empty())
        return nullptr;
    const bool isNumber =
        std::all_of(key.begin(), key.end(), [](WCHAR c) { return c >= u'0' && c <= u'9'; });
    const auto index = isNumber ? parseWholeNumber<std::uint32_t>(key) : std::nullopt;
    if (!index)
        throw std::invalid_argument("The key of an array element is no number.");
    return *index < elements_.size() ? elements_[*index] : nullptr;
}

void Set::Hash::add(std::shared_ptr<Value> value, std::u16string_view name) {
    if (value && !name.empty())
        entries_.try_emplace(std::u16string(name), std::move(value));
}

std::shared_ptr<Value> Set::Hash::get(std::u16string_view key) const {
    const auto entry = entries_.find(key);
    return entry != entries_.end() ? entry->second : nullptr;
}

WideStrings Set::Hash::keys() const {
    WideStrings keys;
    for (const auto& [key, value] : entries_)
        keys.push_back(key);
    return keys;
}

std::shared_ptr<Value> Set::Hash::getTyped(std::u16string_view key,
                                           std::u16string_view pattern) const {
    std::shared_ptr<Value> value = get(key);
    return value && (pattern.empty() || TypePattern(pattern).matches(value->typeName())) ? value
                                                                                         : nullptr;
}

std::shared_ptr<Set::Array> Set::Hash::getArray(std::u16string_view key) const {
    return std::dynamic_pointer_cast<Array>(get(key));
}

std::shared_ptr<Set::Hash> Set::Hash::getHash(std::u16string_view key) const {
    return std::dynamic_pointer_cast<Hash>(get(key));
}

std::shared_ptr<BuiltObject> Set::Hash::findPayload(std::u16string_view key,
                                                    std::u16string_view pattern) const {
    // No value has an empty type name, so here an empty pattern finds nothing.
    const std::shared_ptr<Value> value = pattern.empty() ? nullptr : getTyped(key, pattern);
    return value ? value->value() : nullptr;
}

std::u16string Set::Hash::getTextOr(std::u16string_view key, std::u16string_view fallback) const {
    return scalarOr<std::u16string>(get(key), fallback);
}

bool Set::Hash::getBoolOr(std::u16string_view key, bool fallback) const {
    return scalarOr<bool>(get(key), fallback);
}

std::int32_t Set::Hash::getIntOr(std::u16string_view key, std::int32_t fallback) const {
    return scalarOr<std::int32_t>(get(key), fallback);
}

}  // namespace DI
