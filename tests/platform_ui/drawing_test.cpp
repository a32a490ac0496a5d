/*
 * Checks GDI by drawing into small bitmaps in memory and comparing their pixels with rows of
 * letters, so a failed comparison prints the picture itself. Picture owns a context with a bitmap
 * selected into it, paints it and reads it back through letterOf. The Drawing fixture compares the
 * number of drawing objects before and after a test, so whatever a test body makes has to be
 * deleted by its end. The BitmapFiles tests build whole bitmap files byte by byte, write them to
 * the folder that stands for drive C and load them from there.
 */
#include <gtest/gtest.h>
#include <platform/display.h>
#include <windows.h>

#include <array>
#include <filesystem>
#include <fstream>
#include <map>
#include <string_view>
#include <vector>

#include "support/platform_test.h"

namespace {

constexpr COLORREF black = RGB(0, 0, 0);
constexpr COLORREF white = RGB(255, 255, 255);
constexpr COLORREF red = RGB(255, 0, 0);
constexpr COLORREF green = RGB(0, 255, 0);
constexpr COLORREF blue = RGB(0, 0, 255);
constexpr COLORREF key = RGB(255, 0, 255);

// A colour outside the six gives '?', which no expected picture contains. This includes
// CLR_INVALID, which GetPixel returns outside the bitmap, so a blended or missing pixel fails the
// comparison instead of passing for a near colour.
char letterOf(COLORREF colour) {
    switch (colour) {
        case black:
            return '#';
        case white:
            return '.';
        case red:
            return 'r';
        case green:
            return 'g';
        case blue:
            return 'b';
        case key:
            return 'k';
    }
    return '?';
}

// A picture in memory that reads and writes as rows of letters.
class Picture {
public:
    Picture(int width, int height, bool isMonochrome = false) : width_(width), height_(height) {
        // The screen context is needed only as a model for the colour format and is given back
        // before the first drawing.
        const HDC screen = GetDC(nullptr);
        context = CreateCompatibleDC(screen);
        // A new memory context starts with a monochrome bitmap selected, so a bitmap compatible
        // with it has one bit per pixel. Only the screen as a model gives a coloured one.
        bitmap = CreateCompatibleBitmap(isMonochrome ? context : screen, width, height);
        // The object that was selected at first is kept, because the destructor has to put it back
        // before the bitmap can be deleted.
        before_ = SelectObject(context, bitmap);
        ReleaseDC(nullptr, screen);
        fill({0, 0, width, height}, white);
    }
    // Takes the width from the first row, so there must be at least one row and none may be
    // shorter than the first. The other constructor has already painted everything white, which is
    // why white is missing from the colours tried here: '.' and unknown letters simply stay white.
    explicit Picture(const std::vector<std::string_view>& rows)
        : Picture(static_cast<int>(rows.front().size()), static_cast<int>(rows.size())) {
        for (int y = 0; y < height_; ++y)
            for (int x = 0; x < width_; ++x)
                for (COLORREF colour : {black, red, green, blue, key})
                    if (letterOf(colour) ==
                        rows[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)])
                        fill({x, y, x + 1, y + 1}, colour);
    }
    ~Picture() {
        // A bitmap can't be deleted while it is selected, so the old one goes back first. The two
        // checks also fail if a test leaves the context or bitmap in a state that prevents
        // deletion.
        SelectObject(context, before_);
        EXPECT_TRUE(DeleteObject(bitmap));
        EXPECT_TRUE(DeleteDC(context));
    }
    // FillRect leaves out the right and bottom edge, so {x, y, x + 1, y + 1} is exactly one pixel.
    void fill(const RECT& area, COLORREF colour) {
        const HBRUSH brush = CreateSolidBrush(colour);
        FillRect(context, &area, brush);
        DeleteObject(brush);
    }
    // Reads through the context in logical coordinates. A test that changes the layout has to set
    // it back first, or the rows come out mirrored.
    std::vector<std::string> rows() const {
        std::vector<std::string> rows;
        for (int y = 0; y < height_; ++y) {
            rows.emplace_back();
            for (int x = 0; x < width_; ++x)
                rows.back() += letterOf(GetPixel(context, x, y));
        }
        return rows;
    }

    HDC context;
    HBITMAP bitmap;

private:
    int width_;
    int height_;
    HGDIOBJ before_;
};

using Rows = std::vector<std::string>;

// The count is taken when the fixture is constructed, before the test body, and compared in the
// destructor, after the body's pictures are gone. One forgotten brush or context is enough to
// fail.
class Drawing : public testing::Test {
protected:
    // Every test gives back what it made.
    ~Drawing() override { EXPECT_EQ(countDrawingObjectsAtFirst_, platform::countDrawingObjects()); }

private:
    int countDrawingObjectsAtFirst_ = platform::countDrawingObjects();
};

TEST_F(Drawing, ShapesLeaveOutTheirRightAndBottomEdge) {
    Picture picture(6, 5);
    const HPEN pen = CreatePen(PS_SOLID, 1, red);
    const HBRUSH brush = CreateSolidBrush(blue);
    const HGDIOBJ penBefore = SelectObject(picture.context, pen);
    const HGDIOBJ brushBefore = SelectObject(picture.context, brush);
    // The corners 1, 0 and 5, 4 cover the columns 1 to 4 and the rows 0 to 3. The red pen draws
    // the border inside that area, which leaves 2 by 2 pixels for the blue brush.
    Rectangle(picture.context, 1, 0, 5, 4);
    EXPECT_EQ((Rows{".rrrr.", ".rbbr.", ".rbbr.", ".rrrr.", "......"}), picture.rows());

    EXPECT_FALSE(DeleteObject(pen)) << "it is selected";
    // The refused deletion must not have harmed the pen: it is still the selected object that
    // SelectObject hands back.
    EXPECT_EQ(pen, SelectObject(picture.context, penBefore));
    EXPECT_EQ(brush, SelectObject(picture.context, brushBefore));
    EXPECT_TRUE(DeleteObject(pen));
    EXPECT_TRUE(DeleteObject(brush));
}

// A line from 0, 0 to 3, 0 paints the columns 0 to 2. The closed square shows no gap, because its
// last point is also its first, which the first side has painted.
TEST_F(Drawing, LinesLeaveOutTheirLastPixel) {
    struct Case {
        std::vector<POINT> points;
        Rows rows;
    };
    for (const Case& line : {
             Case{{{0, 0}, {3, 0}}, {"###.", "....", "....", "...."}},
             Case{{{3, 1}, {0, 1}}, {"....", ".###", "....", "...."}},
             Case{{{1, 3}, {1, 0}}, {"....", ".#..", ".#..", ".#.."}},
             Case{{{0, 0}, {3, 3}}, {"#...", ".#..", "..#.", "...."}},
             Case{{{0, 0}, {3, 0}, {3, 3}, {0, 3}, {0, 0}}, {"####", "#..#", "#..#", "####"}},
         }) {
        Picture picture(4, 4);
        // The nines are there to be overwritten: MoveToEx stores the former position, which is 0,
        // 0 in a new context.
        POINT before{9, 9};
        MoveToEx(picture.context, line.points[0].x, line.points[0].y, &before);
        EXPECT_EQ(0, before.x);
        // PolylineTo starts at the current position, so the first point, already reached by
        // MoveToEx, is skipped in both the pointer and the count.
        PolylineTo(picture.context, line.points.data() + 1,
                   static_cast<DWORD>(line.points.size() - 1));
        EXPECT_EQ(line.rows, picture.rows());
        // The position moves on to the last point even though that pixel isn't painted.
        MoveToEx(picture.context, 0, 0, &before);
        EXPECT_EQ(line.points.back().x, before.x);
    }
}

TEST_F(Drawing, CopiesTurnAndMirror) {
    const Picture source({"rg", "b#"});
    struct Case {
        // Where the upper left, upper right and lower left corner of the source go; the fourth
        // corner follows from them. With {2, 0}, {2, 2}, {0, 0} the upper left goes to the upper
        // right, a quarter turn clockwise, so "rg", "b#" becomes "br", "#g".
        std::array<POINT, 3> corners;
        Rows rows;
    };
    for (const Case& turn : {
             Case{{{{0, 0}, {2, 0}, {0, 2}}}, {"rg", "b#"}},
             Case{{{{2, 0}, {2, 2}, {0, 0}}}, {"br", "#g"}},
             Case{{{{1, 1}, {-1, 1}, {1, -1}}}, {"#b", "gr"}},
             Case{{{{0, 2}, {0, 0}, {2, 2}}}, {"g#", "rb"}},
         }) {
        Picture target(2, 2);
        EXPECT_TRUE(
            PlgBlt(target.context, turn.corners.data(), source.context, 0, 0, 2, 2, nullptr, 0, 0));
        EXPECT_EQ(turn.rows, target.rows());
    }
}

TEST_F(Drawing, TransparentCopiesKeepTheGround) {
    const Picture source({"kr", "gk"});
    Picture target(4, 4);
    target.fill({0, 0, 4, 4}, blue);
    EXPECT_EQ(TRUE, TransparentBlt(target.context, 0, 0, 2, 2, source.context, 0, 0, 2, 2, key));
    EXPECT_EQ(TRUE, TransparentBlt(target.context, 2, 2, 2, 2, source.context, 0, 0, 2, 2, key));
    EXPECT_EQ((Rows{"brbb", "gbbb", "bbbr", "bbgb"}), target.rows());
    // Stretched to 4 by 4, each source pixel covers 2 by 2. The two key coloured pixels leave the
    // upper left and lower right quarters as the earlier copies made them.
    EXPECT_EQ(TRUE, TransparentBlt(target.context, 0, 0, 4, 4, source.context, 0, 0, 2, 2, key));
    EXPECT_EQ((Rows{"brrr", "gbrr", "ggbr", "gggb"}), target.rows());
}

TEST_F(Drawing, MonochromeBitmapsTakeTheColoursOfTheirContexts) {
    const Picture coloured({"rg", "r#"});
    Picture stencil(2, 2, true);
    // When colours are copied to a monochrome bitmap, pixels in the background colour of the
    // source context become white and all others black. With red as background, both "rg" and "r#"
    // turn into ".#".
    SetBkColor(coloured.context, red);
    BitBlt(stencil.context, 0, 0, 2, 2, coloured.context, 0, 0, SRCCOPY);
    EXPECT_EQ((Rows{".#", ".#"}), stencil.rows());

    Picture target(2, 2);
    // The way back uses the colours of the target context: black takes the text colour, here blue,
    // and white the background colour, here green.
    SetTextColor(target.context, blue);
    SetBkColor(target.context, green);
    BitBlt(target.context, 0, 0, 2, 2, stencil.context, 0, 0, SRCCOPY);
    EXPECT_EQ((Rows{"gb", "gb"}), target.rows());
}

TEST_F(Drawing, RightToLeftLayoutCountsFromTheRight) {
    Picture target(4, 1);
    // SetLayout returns the former layout, and 0 is left to right.
    EXPECT_EQ(0u, SetLayout(target.context, LAYOUT_RTL));
    target.fill({0, 0, 1, 1}, red);
    const Picture source({"gb"});
    // Logical columns 1 and 2 are counted from the right, and the copy is mirrored as well: g
    // lands in column 2 and b in column 1. The red pixel filled at logical 0 is in column 3.
    BitBlt(target.context, 1, 0, 2, 1, source.context, 0, 0, SRCCOPY);
    SetLayout(target.context, 0);
    EXPECT_EQ((Rows{".bgr"}), target.rows());

    // With this flag the place is still counted from the right, but the source keeps its own
    // direction, so the same columns now read "gb".
    SetLayout(target.context, LAYOUT_RTL | LAYOUT_BITMAPORIENTATIONPRESERVED);
    BitBlt(target.context, 1, 0, 2, 1, source.context, 0, 0, SRCCOPY);
    SetLayout(target.context, 0);
    EXPECT_EQ((Rows{".gbr"}), target.rows());
}

TEST_F(Drawing, SectionsShareTheirRowsWithTheProgram) {
    BITMAPINFO info{};
    // A positive height stores the rows from the bottom up. Two pixels of 3 bytes make 6, padded
    // to 8, so the upper row starts at byte 8.
    info.bmiHeader = {sizeof info.bmiHeader, 2, 2, 1, 24, BI_RGB, 0, 0, 0, 0, 0};
    BYTE* rows = nullptr;
    const HDC context = CreateCompatibleDC(nullptr);
    const HBITMAP section = CreateDIBSection(context, &info, DIB_RGB_COLORS,
                                             reinterpret_cast<LPVOID*>(&rows), nullptr, 0);
    ASSERT_TRUE(rows);
    const HGDIOBJ before = SelectObject(context, section);
    const HDC second = CreateCompatibleDC(nullptr);
    EXPECT_FALSE(SelectObject(second, section)) << "a bitmap is in one context at a time";
    DeleteDC(second);

    // The lowest row comes first, each is padded to 4 bytes, blue comes before red.
    rows[2] = 255;
    // Byte 2 is the red part of the first pixel in the lowest row, hence y is 1.
    EXPECT_EQ(red, GetPixel(context, 0, 1));
    const HBRUSH brush = CreateSolidBrush(blue);
    const RECT upperRight{1, 0, 2, 1};
    FillRect(context, &upperRight, brush);
    DeleteObject(brush);
    // The upper right pixel starts at 8 + 3 = 11, and its blue part comes first. The comparison
    // stops at 14, before the padding of the second row.
    EXPECT_EQ((std::vector<BYTE>{0, 0, 255, 0, 0, 0, 0, 0, 0, 0, 0, 255, 0, 0}),
              std::vector<BYTE>(rows, rows + 14));
    SelectObject(context, before);
    // The memory behind rows belongs to the section and goes with it, so the pointer must not be
    // used from here on.
    DeleteObject(section);
    DeleteDC(context);
}

TEST_F(Drawing, GradientsReachFromTheFirstColourToTheLast) {
    Picture picture(1, 5);
    // The colour parts have 16 bits here, so 0xFF00 corresponds to 255 in a COLORREF.
    TRIVERTEX corners[] = {{0, 0, 0xFF00, 0, 0, 0}, {1, 5, 0, 0, 0xFF00, 0}};
    GRADIENT_RECT area{0, 1};
    ASSERT_TRUE(GradientFill(picture.context, corners, 2, &area, 1, GRADIENT_FILL_RECT_V));
    for (int y = 1; y < 5; ++y) {
        EXPECT_LT(GetRValue(GetPixel(picture.context, 0, y)),
                  GetRValue(GetPixel(picture.context, 0, y - 1)));
        EXPECT_GT(GetBValue(GetPixel(picture.context, 0, y)),
                  GetBValue(GetPixel(picture.context, 0, y - 1)));
    }
    // There are two corners, with the indexes 0 and 1, so 2 points past them and the call has to
    // fail.
    area.LowerRight = 2;
    EXPECT_FALSE(GradientFill(picture.context, corners, 2, &area, 1, GRADIENT_FILL_RECT_V));
}

TEST_F(Drawing, TextIsMeasuredInItsFont) {
    const HDC screen = GetDC(nullptr);
    LOGFONTW description{};
    // A negative height asks for the size of the characters without the leading above them; a
    // positive one would mean the whole cell.
    description.lfHeight = -22;
    description.lfFaceName[0] = u'T';
    const HFONT font = CreateFontIndirectW(&description);
    SIZE small;
    SIZE large;
    GetTextExtentPoint32W(screen, u"Print", 5, &small);
    const HGDIOBJ before = SelectObject(screen, font);
    GetTextExtentPoint32W(screen, u"Print", 5, &large);
    EXPECT_GT(large.cx, small.cx);
    EXPECT_GT(large.cy, small.cy);
    LOGFONTW read;
    EXPECT_EQ(int{sizeof read}, GetObjectW(font, sizeof read, &read));
    EXPECT_EQ(-22, read.lfHeight);
    SelectObject(screen, before);
    DeleteObject(font);

    // The first font is selected again by now, so the width has to match small. The low word holds
    // the width and the high word the height.
    EXPECT_EQ(small.cx, LOWORD(GetTabbedTextExtentW(screen, u"Print", 5, 0, nullptr)));
    const INT stop = 100;
    // The tab moves the second word to the stop at 100, which gives 100 plus one word. This holds
    // only while the first word is narrower than 100.
    EXPECT_EQ(100 + small.cx, LOWORD(GetTabbedTextExtentW(screen, u"Print\tPrint", 11, 1, &stop)));
    ReleaseDC(nullptr, screen);
}

class BitmapFiles : public PlatformTest {
protected:
    // A bitmap of 2 by 1 pixels: red and blue.
    static std::string makeFile(WORD bitCount) {
        // The lengths are given because the strings contain zero bytes, which would otherwise end
        // them. A row is padded to a multiple of 4 bytes: at 24 bits, 2 * 3 = 6 becomes 8.
        const std::map<WORD, std::string> rows = {
            {1, std::string("\x40\0\0\0", 4)},
            {4, std::string("\x01\0\0\0", 4)},
            {8, std::string("\0\x01\0\0", 4)},
            {24, std::string("\0\0\xFF\xFF\0\0\0\0", 8)},
            {32, std::string("\0\0\xFF\0\xFF\0\0\0", 8)},
        };
        // Up to 8 bits a pixel is an index into this table of two colours with 4 bytes each.
        // Deeper pixels hold their colour themselves, so the table is empty and its count below 0.
        const std::string colours = bitCount > 8 ? "" : std::string("\0\0\xFF\0\xFF\0\0\0", 8);
        const BITMAPINFOHEADER info{sizeof info,
                                    2,
                                    1,
                                    1,
                                    bitCount,
                                    BI_RGB,
                                    0,
                                    0,
                                    0,
                                    static_cast<DWORD>(colours.size() / 4),
                                    0};
        // The last field is the offset of the rows: 14 + 40 + 8 = 62 with a colour table, 54
        // without one.
        const BITMAPFILEHEADER file{0x4D42, 0, 0, 0,
                                    static_cast<DWORD>(sizeof file + sizeof info + colours.size())};
        return std::string(reinterpret_cast<const char*>(&file), sizeof file) +
               std::string(reinterpret_cast<const char*>(&info), sizeof info) + colours +
               rows.at(bitCount);
    }
    // Returns null when the file is refused; otherwise the caller has to delete the bitmap.
    HBITMAP load(const std::string& contents) {
        std::filesystem::create_directories(rootFolder() + "/c");
        // The stream is a temporary, so the file is written and closed at the end of this
        // statement, before LoadImageW opens it. Each call replaces the former contents.
        std::ofstream(rootFolder() + "/c/picture.bmp", std::ios::binary) << contents;
        return static_cast<HBITMAP>(
            LoadImageW(nullptr, u"C:\\picture.bmp", IMAGE_BITMAP, 0, 0, LR_LOADFROMFILE));
    }
};

TEST_F(BitmapFiles, AreReadInEveryDepth) {
    for (const WORD bitCount : {1, 4, 8, 24, 32}) {
        const HBITMAP bitmap = load(makeFile(bitCount));
        ASSERT_TRUE(bitmap) << bitCount;
        BITMAP description;
        EXPECT_EQ(int{sizeof description}, GetObjectW(bitmap, sizeof description, &description));
        EXPECT_EQ(2, description.bmWidth);
        EXPECT_EQ(1, description.bmHeight);
        const HDC context = CreateCompatibleDC(nullptr);
        const HGDIOBJ before = SelectObject(context, bitmap);
        EXPECT_EQ(red, GetPixel(context, 0, 0)) << bitCount;
        EXPECT_EQ(blue, GetPixel(context, 1, 0)) << bitCount;
        EXPECT_EQ(CLR_INVALID, GetPixel(context, 2, 0));
        SelectObject(context, before);
        DeleteObject(bitmap);
        DeleteDC(context);
    }
}

// Every shorter beginning of each file has to be refused, even one that lacks only padding. Then
// single header bytes are changed: an offset of 127 lies behind the end of these files, 0x7F or
// 0xFF as the highest byte makes the width huge or negative, and 7 is no valid depth.
TEST_F(BitmapFiles, AreRefusedWhenDamaged) {
    constexpr std::size_t rowsOffset = 10;
    constexpr std::size_t widthOffset = 18;
    constexpr std::size_t depthOffset = 28;
    constexpr std::size_t compressionOffset = 30;
    for (const WORD bitCount : {1, 4, 8, 24, 32}) {
        const std::string file = makeFile(bitCount);
        for (std::size_t size = 0; size < file.size(); ++size)
            EXPECT_FALSE(load(file.substr(0, size))) << bitCount << " cut to " << size;
        for (const auto& [offset, value] :
             {std::pair(rowsOffset, '\x7F'), std::pair(widthOffset + 3, '\x7F'),
              std::pair(widthOffset + 3, '\xFF'), std::pair(depthOffset, '\x07'),
              std::pair(compressionOffset, '\x01')}) {
            std::string damaged = file;
            damaged[offset] = value;
            EXPECT_FALSE(load(damaged)) << bitCount << " with another byte " << offset;
        }
    }
}

}  // namespace
