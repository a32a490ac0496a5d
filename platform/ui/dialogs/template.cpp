/*
 * Turns a dialog template, a packed run of bytes, into a DialogTemplate with its list of items.
 * Reader walks through the bytes with a single position, so the constructor has to read the fields
 * in exactly the order in which they are stored, even those it throws away. The older and the
 * extended form share one path and differ only in the places that test isExtended.
 */
#include "ui/dialogs/template.h"

#include <cstring>

namespace platform {
namespace {

class Reader {
public:
    explicit Reader(const void* source) : start_(static_cast<const BYTE*>(source)), next_(start_) {}

    // Copied bytewise because a value may lie at an address that isn't a multiple of its size.
    template <class Value>
    Value read() {
        Value value;
        std::memcpy(&value, next_, sizeof value);
        next_ += sizeof value;
        return value;
    }
    std::u16string readText() {
        std::u16string text;
        while (const WCHAR unit = read<WCHAR>())
            text += unit;
        return text;
    }
    // A text, or a number behind 0xFFFF.
    std::u16string readTextOrNumber(WORD& number) {
        number = 0;
        // Only looked at, without moving on: if it isn't the mark, it is already the text's first
        // letter, or the zero of an empty text.
        WORD first;
        std::memcpy(&first, next_, sizeof first);
        if (first != 0xFFFF)
            return readText();
        read<WORD>();
        number = read<WORD>();
        return {};
    }
    void skip(std::size_t size) { next_ += size; }
    // Rounds up to a multiple of 4, counted from the template's start and not from address 0: 18
    // becomes (18 + 3) / 4 * 4 = 20, and 20 stays 20.
    void align() { next_ = start_ + (static_cast<std::size_t>(next_ - start_) + 3) / 4 * 4; }

private:
    const BYTE* start_;
    const BYTE* next_;
};

// The numbers 0x80 to 0x85 stand for these classes in this order, so 0x82 is Static. Any other
// number gives an empty name.
std::u16string classOf(WORD number) {
    constexpr const char16_t* names[] = {u"Button",  u"Edit",      u"Static",
                                         u"ListBox", u"ScrollBar", u"ComboBox"};
    return number >= 0x80 && number < 0x80 + std::size(names) ? names[number - 0x80] : u"";
}

}  // namespace

DialogTemplate::DialogTemplate(LPCDLGTEMPLATEW source) {
    Reader reader(source);
    // The extended form begins with the words 1 and 0xFFFF, where the older one has its style.
    // They are copied aside, so the reader still stands at the start.
    WORD signature[2];
    std::memcpy(signature, source, sizeof signature);
    const bool isExtended = signature[0] == 1 && signature[1] == 0xFFFF;
    // The version, the mark and the help number.
    if (isExtended)
        reader.skip(8);
    // The two forms store the style and the extended style in opposite orders.
    const auto readStyles = [&](DWORD& plain, DWORD& extended) {
        (isExtended ? extended : plain) = reader.read<DWORD>();
        (isExtended ? plain : extended) = reader.read<DWORD>();
    };
    readStyles(style, extendedStyle);
    const WORD count = reader.read<WORD>();
    x = reader.read<SHORT>();
    y = reader.read<SHORT>();
    width = reader.read<SHORT>();
    height = reader.read<SHORT>();
    WORD number;
    reader.readTextOrNumber(number);  // menu
    reader.readTextOrNumber(number);  // class
    title = reader.readText();
    // The font fields are there only with this style; reading them without it would shift
    // everything after them.
    if (style & DS_SETFONT) {
        pointSize = reader.read<WORD>();
        if (isExtended)
            reader.skip(4);  // weight, italics, character set
        face = reader.readText();
    }
    for (WORD i = 0; i < count; ++i) {
        Item item;
        reader.align();
        if (isExtended)
            reader.skip(4);  // help
        readStyles(item.style, item.extendedStyle);
        item.x = reader.read<SHORT>();
        item.y = reader.read<SHORT>();
        item.width = reader.read<SHORT>();
        item.height = reader.read<SHORT>();
        item.id = isExtended ? reader.read<DWORD>() : reader.read<WORD>();
        item.className = reader.readTextOrNumber(number);
        if (item.className.empty())
            item.className = classOf(number);
        item.title = reader.readTextOrNumber(number);
        reader.skip(reader.read<WORD>());  // data of the control's own
        items.push_back(std::move(item));
    }
}

}  // namespace platform
