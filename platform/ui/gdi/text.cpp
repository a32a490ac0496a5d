// Writing and measuring text.
#include <windows.h>

#include <QFontMetrics>

#include "ui/gdi/colours.h"
#include "ui/gdi/context.h"

using platform::Canvas;

namespace {

// Font metrics need a running Qt application, so drawing is started before the lookup. If that
// fails, callers see the same null as for a bad handle.
std::shared_ptr<platform::DeviceContext> findContext(HDC context) {
    return platform::startDrawing() ? platform::findContext(context) : nullptr;
}

// Qt takes a negative length as text up to its terminator, so the callers refuse those first.
QString toQString(LPCWSTR text, int length) {
    return QString::fromUtf16(text, length);
}

int averageWidth(const QFontMetrics& metrics) {
    constexpr int letters = 52;
    const int width =
        metrics.horizontalAdvance("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz");
    // Adding half the divisor rounds to the nearest: a width of 340 gives 366 / 52 = 7, where
    // plain division gives 6.
    return (width + letters / 2) / letters;
}

// The next stop behind a place. Without stops there is one every eight letters, and a single one is
// repeated.
int nextTabStop(int place, std::span<const INT> tabs, int letterWidth) {
    // With letters 7 wide and no stops the distance is 56: place 60 goes to (1 + 1) * 56 = 112. A
    // place right on a stop moves to the next one, so 56 gives 112 too.
    const int distance = tabs.empty() ? 8 * letterWidth : tabs.size() == 1 ? tabs.front() : 0;
    if (distance > 0)
        return (place / distance + 1) * distance;
    // The search needs stops in rising order. Behind the last one, text goes on after the width of
    // one letter.
    const auto stop = std::upper_bound(tabs.begin(), tabs.end(), place);
    return stop == tabs.end() ? place + letterWidth : *stop;
}

}  // namespace

HFONT CreateFontIndirectW(const LOGFONTW* description) {
    return description && platform::startDrawing()
               ? static_cast<HFONT>(
                     platform::addDrawingObject(std::make_shared<platform::Font>(*description)))
               : nullptr;
}

BOOL GetTextExtentPoint32W(HDC handle, LPCWSTR text, int length, SIZE* extent) {
    const auto context = findContext(handle);
    if (!context || !extent || length < 0 || (length && !text))
        return FALSE;
    // The height is that of a whole line, also for empty text, whose width is 0.
    const QFontMetrics metrics(context->font->font);
    *extent = {metrics.horizontalAdvance(toQString(text, length)), metrics.height()};
    return TRUE;
}

DWORD GetTabbedTextExtentW(HDC handle, LPCWSTR text, int length, int tabCount, const INT* tabs) {
    const auto context = findContext(handle);
    if (!context || !text || length <= 0)
        return 0;
    const QFontMetrics metrics(context->font->font);
    // Without an array, or with a negative count, there are no stops.
    const std::span stops(tabs, tabs ? static_cast<std::size_t>(std::max(tabCount, 0)) : 0);
    // Stops count from the start of the text. Each column begins at the first stop behind the
    // width reached so far: with letters 7 wide and no stops given, a column after 14 pixels of
    // text starts at 56.
    const QStringList columns = toQString(text, length).split('\t');
    int width = metrics.horizontalAdvance(columns.front());
    for (int i = 1; i < columns.size(); ++i)
        width = nextTabStop(width, stops, averageWidth(metrics)) +
                metrics.horizontalAdvance(columns[i]);
    // The width goes into the low word and the height into the high one. Clamping keeps a wide
    // text from wrapping round: 70000 becomes 65535, not 4464.
    return MAKELONG(static_cast<WORD>(std::clamp(width, 0, 0xFFFF)),
                    static_cast<WORD>(metrics.height()));
}

BOOL TextOutW(HDC handle, int x, int y, LPCWSTR text, int length) {
    const auto context = findContext(handle);
    if (!context || !text || length < 0)
        return FALSE;
    const QFont& font = context->font->font;
    const QFontMetrics metrics(font);
    const QString line = toQString(text, length);
    // The whole rectangle is placed, not just its corner, so that in a mirrored context left() is
    // still where the text begins in the picture.
    const QRect place =
        context->place(QRect(x, y, metrics.horizontalAdvance(line), metrics.height()));
    Canvas canvas(*context);
    if (context->backgroundMode == OPAQUE)
        canvas->fillRect(place, platform::colourOf(context->backgroundColour));
    canvas->setFont(font);
    canvas->setPen(platform::colourOf(context->textColour));
    // Qt wants the baseline, while y is the top of the line, so the ascent is added.
    canvas->drawText(place.left(), place.top() + metrics.ascent(), line);
    return TRUE;
}
