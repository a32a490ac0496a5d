#pragma once

#include <string>
#include <utility>

// The text of an attribute, which may be absent.
class XmlValue {
public:
    XmlValue() = default;
    explicit XmlValue(std::u16string text) : text_(std::move(text)), present_(true) {}

    bool isPresent() const { return present_; }
    // Empty when absent.
    const std::u16string& text() const& { return text_; }
    std::u16string text() && { return std::move(text_); }

private:
    std::u16string text_;
    bool present_ = false;
};
