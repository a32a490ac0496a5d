#pragma once

#include <atomic>
#include <boost/smart_ptr/intrusive_ptr.hpp>
#include <concepts>
#include <string>
#include <string_view>

struct PooledText {
    explicit PooledText(std::u16string_view text) : text(text) {}

    const std::u16string text;
    std::atomic<unsigned> holders = 0;
};
void intrusive_ptr_add_ref(PooledText* text);
void intrusive_ptr_release(PooledText* text);

// A text of a description. Nearly all of them are the same few, in every model, so equal texts are
// kept once in the process.
class SharedText {
public:
    SharedText() = default;
    template <std::convertible_to<std::u16string_view> Text>
    SharedText(const Text& text) : pooled_(findOrAdd(text)) {}

    const std::u16string& text() const { return pooled_ ? pooled_->text : none; }
    operator const std::u16string&() const { return text(); }
    operator std::u16string_view() const { return text(); }
    friend bool operator==(const SharedText& shared, std::u16string_view text) {
        return shared.text() == text;
    }

private:
    using Pooled = boost::intrusive_ptr<PooledText>;
    static Pooled findOrAdd(std::u16string_view text);

    static const std::u16string none;
    // Null for the empty text.
    Pooled pooled_;
};
