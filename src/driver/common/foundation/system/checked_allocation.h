// Allocation failures are reported with the name of what could not be made.
#pragma once

#include <memory>
#include <new>
#include <stdexcept>
#include <string>
#include <utility>

// Thrown as "Bad Allocation : " and the subject, which carries its own full stop where it has one.
class BadAllocation : public std::runtime_error {
public:
    explicit BadAllocation(const std::string& subject)
        : std::runtime_error(subject.empty() ? "Bad Allocation" : "Bad Allocation : " + subject) {}
};

// For a class that makes its own objects; `object` comes from `new (std::nothrow)`.
template <class T>
std::unique_ptr<T> ownChecked(const char* subject, T* object) {
    if (!object)
        throw BadAllocation(subject);
    return std::unique_ptr<T>(object);
}

template <class T, class... Arguments>
std::unique_ptr<T> makeUniqueChecked(const char* subject, Arguments&&... arguments) {
    return ownChecked(subject, new (std::nothrow) T(std::forward<Arguments>(arguments)...));
}

// Takes over an object that a factory made; none is a failed allocation.
template <class T>
std::shared_ptr<T> makeSharedChecked(std::unique_ptr<T> object) {
    if (!object)
        throw BadAllocation("");
    return std::shared_ptr<T>(std::move(object));
}
