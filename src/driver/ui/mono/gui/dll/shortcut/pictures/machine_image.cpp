/*
 * Builds a picture of a machine from its parts and marks the trays on it. The constructor sorts
 * the loaded parts into the base machine, two side chains and the options on top, and reads the
 * role pictures. For a drawing, placeParts() turns the settings into positions, the parts are
 * painted in that order, and the tray marks follow. Tray coordinates count from the picture of
 * their part, so the part's position is added to them. Without a base machine nothing is drawn,
 * and placeParts() relies on draw() having checked that.
 */
#include "shortcut/pictures/machine_image.h"

#include <algorithm>
#include <array>

#include "shortcut/pictures/machine_image/tray_pointer.h"
#include "window/bitmap_files.h"
#include "window/gdi_objects.h"

namespace {

constexpr COLORREF innerColour = RGB(61, 137, 246);
constexpr COLORREF outerColour = RGB(254, 254, 254);

// The order decides who gets a place: drawInputArrows() hands out the slots in this sequence, and
// roles at the end go without when the slots run out.
const WCHAR* const inputRoles[] = {
    u"frontcover_inputtray",           u"backcover_inputtray",       u"slipsheet_inputtray",
    u"chapterpages_inputtray",         u"bannerpageprint_inputtray", u"perfectbinding_inputtray",
    u"insertseparationsheet_inputtray"};

Bytes readRolePicture(LocalStorage& storage, const std::u16string& role) {
    Bytes bytes;
    storage.readData(bytes, u"gui/img/", u"machineimage_" + role + u".bmp",
                     StorageLayer::UserThenPackage);
    return bytes;
}

SIZE sizeOf(const Bytes& bitmap) {
    const std::optional<BITMAPINFOHEADER> header = getBitmapInfoHeader(bitmap);
    return header ? SIZE{header->biWidth, header->biHeight} : SIZE{};
}

bool contains(const WideStrings& names, const std::u16string& name) {
    return std::ranges::find(names, name) != names.end();
}

POINT operator+(POINT a, POINT b) {
    return {a.x + b.x, a.y + b.y};
}

// Where the corners of a picture go that is turned clockwise by quarters, for PlgBlt.
std::array<POINT, 3> turnedCorners(SIZE size, int turns) {
    const LONG w = size.cx;
    const LONG h = size.cy;
    switch (turns) {
        case 1:
            return {{{w, 0}, {w, h}, {0, 0}}};
        case 2:
            // PlgBlt takes the targets of the upper left, upper right and lower left corners. In
            // the half turn both axes run backwards, from the last pixel to -1: a width of 10 goes
            // from 9 to -1.
            return {{{w - 1, h - 1}, {-1, h - 1}, {w - 1, -1}}};
        case 3:
            return {{{0, h}, {0, 0}, {w, h}}};
        default:
            return {{{0, 0}, {w, 0}, {0, h}}};
    }
}

// Opaque pictures cover what is there; of others, the first pixel's colour is left out.
bool drawBitmap(HDC context, const Bytes& file, POINT position, bool opaque, int turns = 0) {
    const SIZE size = sizeOf(file);
    const UniqueBitmap bitmap(createBitmapFromBmpFile(file, context, 0, 0));
    if (!bitmap)
        return false;
    const BitmapContext source(context, bitmap.get());
    if (opaque)
        return BitBlt(context, position.x, position.y, size.cx, size.cy, source, 0, 0, SRCCOPY);
    // Made compatible with the source context, which holds the picture. A memory context without a
    // colour bitmap would give a monochrome copy.
    const UniqueBitmap turned(CreateCompatibleBitmap(source, size.cx, size.cy));
    const BitmapContext target(source, turned.get());
    const std::array<POINT, 3> corners = turnedCorners(size, turns);
    // The colour to leave out comes from the unturned source, because turning moves the first
    // pixel to another corner.
    return PlgBlt(target, corners.data(), source, 0, 0, size.cx, size.cy, nullptr, 0, 0) &&
           TransparentBlt(context, position.x, position.y, size.cx, size.cy, target, 0, 0, size.cx,
                          size.cy, GetPixel(source, 0, 0));
}

// Draws with a pen, and a brush where shapes are filled.
class Pencil {
public:
    // The members are set up in the order of their declaration, so pen and brush exist before they
    // are selected.
    Pencil(HDC context, COLORREF colour, int width, COLORREF fill = innerColour)
        : context_(context),
          pen_(CreatePen(PS_SOLID, width, colour)),
          brush_(CreateSolidBrush(fill)),
          previousPen_(SelectObject(context, pen_.get())),
          previousBrush_(SelectObject(context, brush_.get())) {}
    ~Pencil() {
        // The former objects go back first, since GDI can't delete a pen or brush properly while
        // it is selected. The members release theirs after this body.
        SelectObject(context_, previousPen_);
        SelectObject(context_, previousBrush_);
    }

    void line(POINT from, POINT to) const {
        MoveToEx(context_, from.x, from.y, nullptr);
        LineTo(context_, to.x, to.y);
    }
    void outline(const RECT& area) const {
        const POINT corners[] = {{area.right, area.top},
                                 {area.right, area.bottom},
                                 {area.left, area.bottom},
                                 {area.left, area.top}};
        MoveToEx(context_, area.left, area.top, nullptr);
        // PolylineTo leaves out the last pixel, but here that is the starting corner, which is
        // already drawn. The right and bottom coordinates belong to the frame.
        PolylineTo(context_, corners, std::size(corners));
    }
    void dot(POINT centre, LONG diameter) const {
        const LONG left = centre.x - diameter / 2;
        const LONG top = centre.y - diameter / 2;
        Ellipse(context_, left, top, left + diameter, top + diameter);
    }

private:
    HDC context_;
    UniqueGdiObject<HPEN> pen_;
    UniqueGdiObject<HBRUSH> brush_;
    HGDIOBJ previousPen_;
    HGDIOBJ previousBrush_;
};

// A blue frame of two pixels between near-white ones.
void drawSquare(HDC context, RECT area) {
    for (const COLORREF colour : {outerColour, innerColour, innerColour, outerColour}) {
        // The temporary lives until the end of the statement, so its pen is deselected before the
        // next colour. An area from 10 to 50 gets frames at 10 to 50, 11 to 49, 12 to 48 and 13 to
        // 47.
        Pencil(context, colour, 1).outline(area);
        area = {area.left + 1, area.top + 1, area.right - 1, area.bottom - 1};
    }
}

}  // namespace

// The storages are read during construction and not kept. A result that isn't null may still have
// no base machine, so isLoaded() has to be asked as well.
std::shared_ptr<MachineImage> MachineImage::create(
    const std::shared_ptr<LocalStorage>& storage,
    const std::shared_ptr<LocalStorage>& machineStorage, const std::u16string& model) {
    if (!storage || !machineStorage || model.empty())
        return nullptr;
    return std::make_shared<MachineImage>(*storage, *machineStorage, model);
}

MachineImage::MachineImage(LocalStorage& storage, LocalStorage& machineStorage,
                           const std::u16string& model) {
    for (MachinePart& part : loadMachineParts(machineStorage, model)) {
        if (!getBitmapInfoHeader(part.bitmap))
            continue;
        // The first base machine counts and later ones are dropped. Common options after the first
        // go in at index 1, in front of those already there: A, B, C, D end up as A, D, C, B,
        // which paints B last.
        if (part.kind == u"base_machine") {
            if (!base_)
                base_ = std::move(part);
        } else if (part.kind == u"common_option") {
            // The second of them is on top.
            if (!part.positions.empty())
                commonOptions_.insert(commonOptions_.begin() + !commonOptions_.empty(),
                                      std::move(part));
        } else if (part.offset && (part.kind == u"left_option" || part.kind == u"right_option")) {
            // The chains run outward. A part goes in front of the first one that names it as
            // standing further inside, and to the end if there is none. If the chain holds a part
            // B that lists A as inside, A lands before B.
            std::vector<MachinePart>& chain =
                part.kind == u"left_option" ? leftOptions_ : rightOptions_;
            const auto outer = std::ranges::find_if(chain, [&](const MachinePart& other) {
                return contains(other.insideOptions, part.name);
            });
            chain.insert(outer, std::move(part));
        }
    }
    if (!base_)
        return;
    outputPicture_ = readRolePicture(storage, u"outputtray");
    for (const std::u16string role : inputRoles) {
        if (Bytes bitmap = readRolePicture(storage, role); !bitmap.empty())
            inputPictures_.push_back({role, std::move(bitmap)});
    }
}

// Measures the base machine's bitmap alone. Options that reach beyond it don't enlarge the result.
SIZE MachineImage::getSize() const {
    return base_ ? sizeOf(base_->bitmap) : SIZE{};
}

std::vector<MachineImage::PlacedPart> MachineImage::placeParts(const Settings& settings) const {
    const POINT base = base_->fixedPosition;
    // Without an offset both edges are 0, so the options of both sides start from the base
    // machine's left border.
    const auto [leftEdge, rightEdge] = base_->offset.value_or(std::pair<LONG, LONG>());
    std::vector<PlacedPart> placed = {{&*base_, base}};
    const auto isInstalled = [&](const MachinePart& part) {
        const auto setting = settings.find(part.name);
        return setting != settings.end() && setting->second == u"on";
    };
    // The edge is where the next part has to join. With the base at 100 and a left edge of 10, it
    // is 110; a part with the offsets 5 and 60 then stands at 110 - 60 = 50 and moves the edge to
    // 55. An option that isn't installed leaves the edge alone, so the chain closes up.
    POINT edge{base.x + leftEdge, base.y};
    for (const MachinePart& part : leftOptions_) {
        if (!isInstalled(part))
            continue;
        edge.x -= part.offset->second;
        placed.push_back({&part, edge});
        edge.x += part.offset->first;
    }
    // The mirror image of the left side: a right edge of 200 gives 300, a part with the offsets 8
    // and 70 stands at 292, and the next one joins at 362.
    edge.x = base.x + rightEdge;
    for (const MachinePart& part : rightOptions_) {
        if (!isInstalled(part))
            continue;
        edge.x -= part.offset->first;
        placed.push_back({&part, edge});
        edge.x += part.offset->second;
    }
    // These don't depend on a setting of their own name. The first position whose condition holds
    // is taken, and a part without one is left out.
    for (const MachinePart& part : commonOptions_) {
        const auto place = std::ranges::find_if(part.positions, [&](const auto& candidate) {
            return candidate.condition.evaluate(settings);
        });
        if (place != part.positions.end())
            placed.push_back({&part, base + place->position});
    }
    return placed;
}

void MachineImage::draw(HDC context, const Settings& settings, const TrayRoles& trayRoles,
                        bool showTrays) const {
    if (!base_)
        return;
    const std::vector<PlacedPart> parts = placeParts(settings);
    // The base machine comes first and is opaque, so it would wipe out whatever was painted before
    // it. If it fails, the rest is given up, while a failed option is skipped.
    for (const PlacedPart& placed : parts) {
        const bool isBase = placed.part == &*base_;
        if (!drawBitmap(context, placed.part->bitmap, placed.position, isBase) && isBase)
            return;
    }
    if (!showTrays)
        return;
    // A second pass, so that no part painted later covers the marks of an earlier one.
    for (const PlacedPart& placed : parts) {
        for (const MachineTray& tray : placed.part->trays) {
            if (const auto roles = trayRoles.find(tray.name); roles != trayRoles.end())
                drawTray(context, placed.position, tray, roles->second, settings);
        }
    }
}

void MachineImage::drawTray(HDC context, POINT origin, const MachineTray& tray,
                            const WideStrings& roles, const Settings& settings) const {
    if (tray.square && contains(roles, u"standard_inputtray"))
        drawSquare(context, {tray.square->left + origin.x, tray.square->top + origin.y,
                             tray.square->right + origin.x, tray.square->bottom + origin.y});
    if (tray.square)
        drawInputArrows(context, origin, tray, roles);
    const std::optional<OutputArrow>& arrow = tray.outputArrow;
    if (arrow && contains(roles, u"outputtray") &&
        (!arrow->condition || arrow->condition->evaluate(settings)))
        drawBitmap(context, outputPicture_, arrow->position + origin, false, arrow->turns);
}

void MachineImage::drawInputArrows(HDC context, POINT origin, const MachineTray& tray,
                                   const WideStrings& roles) const {
    // A tray's own slots replace the usual ones entirely. The caller has made sure that the tray
    // has a square.
    const std::vector<InputArrowSlot> slots =
        tray.inputArrows.empty() ? makeUsualSlots(*tray.square) : tray.inputArrows;
    auto slot = slots.begin();
    for (const RolePicture& picture : inputPictures_) {
        if (!contains(roles, picture.role))
            continue;
        if (slot == slots.end())
            return;
        const SIZE size = sizeOf(picture.bitmap);
        const POINT at = slot->position;
        // Worked out in the part's coordinates, like the square and the slot; the origin is added
        // to both ends afterwards.
        const TrayPointer pointer =
            makeTrayPointer({at.x, at.y, at.x + size.cx, at.y + size.cy}, *tray.square, slot->tip);
        const POINT start = pointer.start + origin;
        const POINT tip = pointer.tip + origin;
        // The layers matter. The broad light line lies under the picture, which hides its
        // beginning; the dot and the narrow blue line come on top, so that the line keeps a light
        // rim of one pixel on both sides.
        if (slot->hasPointer)
            Pencil(context, outerColour, 4).line(start, tip);
        drawBitmap(context, picture.bitmap, at + origin, false);
        if (slot->hasPointer) {
            Pencil(context, outerColour, 1).dot(tip, 8);
            Pencil(context, innerColour, 2).line(start, tip);
        }
        ++slot;
    }
}

// Two to the left of the tray and three to its right, halfway up.
std::vector<InputArrowSlot> MachineImage::makeUsualSlots(const RECT& square) const {
    const SIZE size = inputPictures_.empty() ? SIZE{} : sizeOf(inputPictures_.front().bitmap);
    constexpr LONG gap = 2;
    // The cast cuts towards zero. For a tray 40 high and a picture 20 high it yields -10, so the
    // picture starts 10 below the tray's top; with the heights swapped it yields 9, and the
    // picture starts 9 above.
    const LONG y =
        square.top - static_cast<LONG>(-0.5 * (square.bottom - square.top - size.cy + 0.5));
    const LONG left = square.left - gap;
    const LONG right = square.right + gap;
    // The first picture's width spaces the whole row. With a width of 16 and a tray from 100 to
    // 150, the slots start at 82, 66, 152, 168 and 184. The one next to the tray on either side
    // has the pointer.
    return {{{left - size.cx, y}, true, TraySide::Left},
            {{left - 2 * size.cx, y}, false, {}},
            {{right, y}, true, TraySide::Right},
            {{right + size.cx, y}, false, {}},
            {{right + 2 * size.cx, y}, false, {}}};
}
