#include "text/code_page.h"

#include <iconv.h>

#include <map>
#include <memory>
#include <mutex>

namespace platform {

namespace {

// The host's converter between a code page and UTF-16, one character at a time.
class Converter {
public:
    Converter(const std::string& to, const std::string& from)
        : handle_(iconv_open(to.c_str(), from.c_str())) {}
    ~Converter() {
        if (isOpen())
            iconv_close(handle_);
    }
    Converter(const Converter&) = delete;
    Converter& operator=(const Converter&) = delete;

    bool isOpen() const { return handle_ != reinterpret_cast<iconv_t>(-1); }

    // The length of the result; 0 when there is none.
    std::size_t convert(char* input, std::size_t size, char* output, std::size_t capacity) {
        iconv(handle_, nullptr, nullptr, nullptr, nullptr);
        const std::size_t whole = capacity;
        if (iconv(handle_, &input, &size, &output, &capacity) == static_cast<std::size_t>(-1))
            return 0;
        // Some pages hold a letter back, for an accent that may follow.
        iconv(handle_, nullptr, nullptr, &output, &capacity);
        return whole - capacity;
    }

    // All characters of one lead byte: calls with each trail byte that has one.
    template <class Action>
    void decodeRow(BYTE lead, Action action) {
        std::string pairs;
        for (int trail = firstTrail; trail < 0xFF; ++trail)
            (pairs += static_cast<char>(lead)) += static_cast<char>(trail);
        iconv(handle_, nullptr, nullptr, nullptr, nullptr);
        // The converter stops at each pair without a character.
        for (std::size_t at = 0; at < pairs.size(); at += 2) {
            WCHAR units[0x100];
            char* input = pairs.data() + at;
            char* output = reinterpret_cast<char*>(units);
            std::size_t size = pairs.size() - at;
            std::size_t capacity = sizeof units;
            iconv(handle_, &input, &size, &output, &capacity);
            const std::size_t count = (sizeof units - capacity) / sizeof(WCHAR);
            for (std::size_t i = 0; i < count; ++i, at += 2)
                action(static_cast<BYTE>(pairs[at + 1]), units[i]);
        }
    }

private:
    static constexpr int firstTrail = 0x30;

    iconv_t handle_;
};

bool isDoubleByte(UINT number) {
    return number == 932 || number == 936 || number == 949 || number == 950;
}

bool mayLead(UINT number, BYTE byte) {
    if (number == 932)
        return (byte >= 0x81 && byte <= 0x9F) || (byte >= 0xE0 && byte <= 0xFC);
    return isDoubleByte(number) && byte >= 0x81 && byte <= 0xFE;
}

}  // namespace

const CodePage* CodePage::find(UINT number) {
    static std::mutex mutex;
    // Never destroyed: other statics may convert while the process ends.
    static auto& pages = *new std::map<UINT, std::unique_ptr<CodePage>>;
    std::lock_guard lock(mutex);
    auto [entry, isNew] = pages.try_emplace(number);
    if (isNew) {
        std::unique_ptr<CodePage> page(new CodePage(number));
        if (page->load())
            entry->second = std::move(page);
    }
    return entry->second.get();
}

bool CodePage::load() {
    const std::string name = "CP" + std::to_string(number_);
    Converter decoder("UTF-16LE", name);
    Converter encoder(name, "UTF-16LE");
    if (!decoder.isOpen() || !encoder.isOpen())
        return false;

    const unsigned codeCount = isDoubleByte(number_) ? 0x10000 : 0x100;
    characters_.resize(codeCount);
    codes_.resize(0x10000);
    for (unsigned first = 0; first < 0x100; ++first) {
        leads_[first] = mayLead(number_, static_cast<BYTE>(first));
        if (!leads_[first]) {
            char byte = static_cast<char>(first);
            WCHAR units[4];
            if (decoder.convert(&byte, 1, reinterpret_cast<char*>(units), sizeof units) ==
                sizeof(WCHAR))
                add(static_cast<WORD>(first), units[0]);
            // Control characters without a place in the host's table stand for themselves.
            else if (first <= 0xA0)
                add(static_cast<WORD>(first), static_cast<WCHAR>(first));
            continue;
        }
        decoder.decodeRow(static_cast<BYTE>(first), [&](BYTE trail, WCHAR character) {
            add(static_cast<WORD>(first << 8 | trail), character);
        });
    }

    // Where several codes give one character, the encoder knows the one to write.
    for (unsigned code = 0x100; code < codeCount; ++code) {
        WCHAR character = characters_[code];
        if (!character || codes_[character] == code)
            continue;
        unsigned char bytes[4] = {};
        if (encoder.convert(reinterpret_cast<char*>(&character), sizeof character,
                            reinterpret_cast<char*>(bytes), sizeof bytes) == 2)
            codes_[character] = static_cast<WORD>(bytes[0] << 8 | bytes[1]);
    }
    return true;
}

void CodePage::add(WORD code, WCHAR character) {
    characters_[code] = character;
    if (!codes_[character])
        codes_[character] = code;
}

std::u16string CodePage::decode(std::string_view bytes, bool& isExact) const {
    const WCHAR defaultCharacter = number_ == 932 ? u'\u30FB' : u'?';
    std::u16string text;
    text.reserve(bytes.size());
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        WORD code = static_cast<BYTE>(bytes[i]);
        // A lead byte never swallows the text's end.
        if (isLead(static_cast<BYTE>(code)) && i + 1 < bytes.size() && bytes[i + 1] != '\0')
            code = static_cast<WORD>(code << 8 | static_cast<BYTE>(bytes[++i]));
        WCHAR character = characters_[code];
        if (!character && code) {
            character = defaultCharacter;
            isExact = false;
        }
        text += character;
    }
    return text;
}

std::string CodePage::encode(std::u16string_view text, std::string_view defaultBytes,
                             bool& isExact) const {
    std::string bytes;
    bytes.reserve(text.size() * 2);
    for (std::size_t i = 0; i < text.size(); ++i) {
        const WORD code = codes_[text[i]];
        if (!code && text[i]) {
            bytes += defaultBytes;
            isExact = false;
            // A pair is one character, so it gets one default.
            if (text[i] >= 0xD800 && text[i] < 0xDC00 && i + 1 < text.size() &&
                text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000)
                ++i;
            continue;
        }
        if (code > 0xFF)
            bytes += static_cast<char>(code >> 8);
        bytes += static_cast<char>(code);
    }
    return bytes;
}

}  // namespace platform
