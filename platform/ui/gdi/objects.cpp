/*
 * Keeps one table for the whole process that maps handle numbers to shared drawing objects, and
 * makes the pens, brushes, fonts and bitmaps that go into it. The creating functions build an
 * object, add it and return its number cast to the handle type. Finding one answers a shared
 * pointer, so an object in use outlives its removal from the table. The mutex guards the table
 * alone, not the objects behind it.
 */
#include "ui/gdi/objects.h"

#include <QFontMetrics>
#include <mutex>
#include <unordered_map>

#include "ui/gdi/colours.h"

namespace platform {
namespace {

class ObjectTable {
public:
    // Kept to the end of the process: windows of other threads may still draw then.
    static ObjectTable& instance() {
        static auto* table = new ObjectTable;
        return *table;
    }

    // Numbers go up by one and start over after the last; those still in the table are skipped, so
    // a living object is never replaced. The step comes before the test, so the first handle is
    // 0x01000001.
    HANDLE add(std::shared_ptr<DrawingObject> object) {
        std::lock_guard lock(mutex_);
        do {
            next_ = next_ < lastHandle ? next_ + 1 : firstHandle;
        } while (objects_.contains(next_));
        objects_[next_] = std::move(object);
        return reinterpret_cast<HANDLE>(next_);
    }
    std::shared_ptr<DrawingObject> find(HANDLE handle) {
        std::lock_guard lock(mutex_);
        const auto found = objects_.find(reinterpret_cast<ULONG_PTR>(handle));
        return found == objects_.end() ? nullptr : found->second;
    }
    // Null for an unknown handle. The caller gets the table's share, so the object's destructor
    // runs after the lock is released. Neither uses nor isStock is looked at here.
    std::shared_ptr<DrawingObject> take(HANDLE handle) {
        std::lock_guard lock(mutex_);
        auto node = objects_.extract(reinterpret_cast<ULONG_PTR>(handle));
        return node ? std::move(node.mapped()) : nullptr;
    }
    // Stock objects share the table, so they have to be left out one by one.
    int count() {
        std::lock_guard lock(mutex_);
        return static_cast<int>(
            std::count_if(objects_.begin(), objects_.end(),
                          [](const auto& entry) { return !entry.second->isStock; }));
    }

private:
    static constexpr ULONG_PTR firstHandle = 0x01000000;
    static constexpr ULONG_PTR lastHandle = 0x7FFFFFFF;

    std::mutex mutex_;
    std::unordered_map<ULONG_PTR, std::shared_ptr<DrawingObject>> objects_;
    ULONG_PTR next_ = firstHandle;
};

// A width of 0 would give Qt's cosmetic pen, so it is raised to 1.
QPen makePen(int style, int width, COLORREF colour) {
    QPen pen(colourOf(colour), std::max(width, 1));
    // Thick pens have round ends.
    pen.setCapStyle(width > 1 ? Qt::RoundCap : Qt::SquareCap);
    pen.setJoinStyle(width > 1 ? Qt::RoundJoin : Qt::MiterJoin);
    // Both libraries list the dash styles in the same order, so the distance from PS_DASH carries
    // over: PS_DOT is one further and gives Qt::DotLine. Thick pens stay solid whatever dash they
    // ask for.
    if (style == PS_NULL)
        pen.setStyle(Qt::NoPen);
    else if (width <= 1 && style >= PS_DASH && style <= PS_DASHDOTDOT)
        pen.setStyle(static_cast<Qt::PenStyle>(Qt::DashLine + style - PS_DASH));
    return pen;
}

// The system's dialog fonts are shown in one whose dialog units are the same. It has no Japanese
// letters; theirs are no higher.
QStringList familiesFor(const WCHAR (&name)[LF_FACESIZE]) {
    // A name that fills the whole array has no terminator; then the array's end bounds it.
    const QString family =
        QString::fromUtf16(name, std::find(std::begin(name), std::end(name), 0) - std::begin(name));
    static const QStringList dialogFonts = {"",
                                            "Tahoma",
                                            "MS Shell Dlg",
                                            "Segoe UI",
                                            "MS Sans Serif",
                                            "MS Shell Dlg 2",
                                            "MS UI Gothic",
                                            "Microsoft Sans Serif"};
    if (dialogFonts.contains(family, Qt::CaseInsensitive))
        return {"DejaVu Sans Condensed", "IPAPGothic"};
    return {family};
}

QFont makeFont(const LOGFONTW& description) {
    constexpr LONG longestHeight = 2000;
    QFont font(familiesFor(description.lfFaceName));
    // Without a weight the font's own is meant.
    font.setWeight(static_cast<QFont::Weight>(
        description.lfWeight ? std::clamp<LONG>(description.lfWeight, 1, 1000) : FW_NORMAL));
    font.setItalic(description.lfItalic);
    font.setUnderline(description.lfUnderline);
    font.setStrikeOut(description.lfStrikeOut);
    font.setStyleStrategy(QFont::NoSubpixelAntialias);
    // Clamping comes first so that neither std::abs nor the square below can overflow: 2000 * 2000
    // still fits.
    const LONG height = std::clamp(description.lfHeight, -longestHeight, longestHeight);
    font.setPixelSize(height ? std::abs(height) : 12);
    if (height > 0) {
        // The height of a whole line was given, not that of the letters.
        const int lineHeight = QFontMetrics(font).height();
        // The font was measured at the asked height, and its size is now scaled by asked over
        // measured. With 16 asked and a line of 19, the size becomes 16 * 16 / 19 = 13.
        font.setPixelSize(std::max(1, height * height / std::max(lineHeight, 1)));
    }
    return font;
}

}  // namespace

Pen::Pen(int style, int width, COLORREF colour) : pen(makePen(style, width, colour)) {}

Font::Font(const LOGFONTW& value) : description(value), font(makeFont(value)) {}

// Members are initialised in the order of the class: isMonochrome reads the layout before it is
// moved away, and rows asks the finished format for its size.
Bitmap::Bitmap(DibFormat layout)
    : isMonochrome(layout.bitCount == 1), format(std::move(layout)), rows(format.size()) {
    load();
}

// Without rows the image is the only copy, and load and store do nothing. With them, load replaces
// the image, so changes to the image that weren't stored are lost.
void Bitmap::load() {
    if (!rows.empty())
        image = readDibRows(format, rows.data());
}

void Bitmap::store() {
    if (!rows.empty())
        writeDibRows(format, image, rows.data());
}

HANDLE addDrawingObject(std::shared_ptr<DrawingObject> object) {
    return ObjectTable::instance().add(std::move(object));
}

std::shared_ptr<DrawingObject> findDrawingObject(HANDLE handle) {
    return ObjectTable::instance().find(handle);
}

std::shared_ptr<DrawingObject> takeDrawingObject(HANDLE handle) {
    return ObjectTable::instance().take(handle);
}

int countDrawingObjects() {
    return ObjectTable::instance().count();
}

}  // namespace platform

HPEN CreatePen(int style, int width, COLORREF colour) {
    return static_cast<HPEN>(
        platform::addDrawingObject(std::make_shared<platform::Pen>(style, width, colour)));
}

HBRUSH CreateSolidBrush(COLORREF colour) {
    return static_cast<HBRUSH>(platform::addDrawingObject(
        std::make_shared<platform::Brush>(QBrush(platform::colourOf(colour)))));
}

HBRUSH CreatePatternBrush(HBITMAP handle) {
    const auto bitmap = platform::findDrawingObject<platform::Bitmap>(handle);
    if (!bitmap)
        return nullptr;
    // Brings in what was written straight into the rows. The brush keeps the picture of this
    // moment; later drawing on the bitmap doesn't reach it.
    bitmap->load();
    return static_cast<HBRUSH>(
        platform::addDrawingObject(std::make_shared<platform::Brush>(QBrush(bitmap->image))));
}
