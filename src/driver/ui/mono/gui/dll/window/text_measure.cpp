#include "window/text_measure.h"

#include <algorithm>

#include "foundation/text/strings.h"
#include "window/gdi_objects.h"

namespace {

class TextMeasure {
public:
    explicit TextMeasure(HWND window)
        : context_(window),
          previousFont_(context_ ? SelectObject(context_, reinterpret_cast<HGDIOBJ>(SendMessageW(
                                                              window, WM_GETFONT, 0, 0)))
                                 : nullptr) {}
    ~TextMeasure() {
        if (previousFont_)
            SelectObject(context_, previousFont_);
    }

    SIZE extentOf(std::u16string_view text) const {
        SIZE extent{};
        if (context_)
            GetTextExtentPoint32W(context_, text.data(), static_cast<int>(text.size()), &extent);
        return extent;
    }

private:
    WindowContext context_;
    HGDIOBJ previousFont_;
};

}  // namespace

SIZE measureTextExtent(const std::u16string& text, HWND window, bool multiline) {
    const TextMeasure measure(window);
    SIZE whole{};
    for (const std::u16string& line :
         multiline ? splitString(text, u"\n", true) : WideStrings{text}) {
        const SIZE extent = measure.extentOf(line);
        if (extent.cx <= 0 || extent.cy <= 0)
            continue;
        whole.cx = std::max(whole.cx, extent.cx);
        whole.cy += extent.cy;
    }
    return whole;
}

std::u16string wrapTextToWidth(std::u16string text, LONG width, HWND window) {
    std::erase(text, u'\r');
    const TextMeasure measure(window);
    std::u16string wrapped;
    std::size_t start = 0;
    std::size_t blank = text.npos;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == u' ') {
            blank = i;
            continue;
        }
        const std::u16string_view line = std::u16string_view(text).substr(start, i + 1 - start);
        std::size_t end = text.npos;
        std::size_t next = i;
        if (text[i] == u'\n') {
            end = i;
            next = i + 1;
        } else if (measure.extentOf(line).cx > width && i > start) {
            end = blank == text.npos ? i : blank;
            next = blank == text.npos ? i : blank + 1;
        }
        if (end == text.npos)
            continue;
        wrapped.append(text, start, end - start).push_back(u'\n');
        start = next;
        blank = text.npos;
    }
    if (start == text.size() && !wrapped.empty())
        wrapped.pop_back();
    return wrapped.append(text, start);
}
