/*
 * Reads the parts of a machine's picture from JSON documents in the driver's package. The model's
 * name leads to a group folder, whose documents each describe a part and name its bitmap.
 * readPart() fills in everything but the bitmap, which loadMachineParts() adds before it keeps the
 * part. Entries that lack something essential are skipped, so one incomplete entry doesn't cost
 * the others.
 */
#include "shortcut/pictures/machine_image/machine_parts.h"

#include <algorithm>

#include "foundation/json/json_helper.h"
#include "foundation/storage/read_only_storage.h"

namespace {

const Json::Value& member(const Json::Value& object, const char* name) {
    // Static, because a reference to it is returned. Lookups can thus be nested without checks: a
    // missing object leads to a null value, which toPoint() and forEach() take as nothing.
    static const Json::Value none;
    return object.isObject() ? object[name] : none;
}

std::u16string textOf(const Json::Value& object, const char* name) {
    return getJsonString(member(object, name), u".");
}

std::optional<POINT> toPoint(const Json::Value& value) {
    // Exactly two elements, or there is no point. The callers use that to recognise a missing or
    // malformed place.
    if (!value.isArray() || value.size() != 2)
        return std::nullopt;
    return POINT{getJsonInt(value[0], u"."), getJsonInt(value[1], u".")};
}

std::optional<TraySide> toSide(const std::u16string& name) {
    constexpr std::pair<const WCHAR*, TraySide> sides[] = {{u"left", TraySide::Left},
                                                           {u"right", TraySide::Right},
                                                           {u"up", TraySide::Up},
                                                           {u"down", TraySide::Down}};
    // The projection makes strings of the entries, so that text is compared and not addresses.
    const auto* const side = std::ranges::find(
        sides, name, [](const auto& entry) { return std::u16string(entry.first); });
    // An unknown or missing name leaves the side open, and makeTrayPointer() then picks the one
    // that faces the picture.
    return side == std::end(sides) ? std::nullopt : std::optional(side->second);
}

// Elements of anything but an array: none.
template <class Visit>
void forEach(const Json::Value& array, Visit visit) {
    if (array.isArray())
        std::for_each(array.begin(), array.end(), visit);
}

MachineTray readTray(const Json::Value& entry) {
    MachineTray tray;
    tray.name = textOf(entry, "trayname");
    const Json::Value& square = member(entry, "traysquare");
    const std::optional<POINT> leftTop = toPoint(member(square, "lefttop"));
    const std::optional<POINT> rightBottom = toPoint(member(square, "rightbottom"));
    // Half a square is none. Such a tray gets neither a frame nor input arrows when it is drawn.
    if (leftTop && rightBottom)
        tray.square = {leftTop->x, leftTop->y, rightBottom->x, rightBottom->y};
    const Json::Value& output = member(entry, "outputarrow");
    // The position decides whether there is an arrow at all; a direction or condition without one
    // is ignored.
    if (const std::optional<POINT> position = toPoint(member(output, "position"))) {
        const std::u16string direction = textOf(output, "direction");
        tray.outputArrow.emplace();
        tray.outputArrow->position = *position;
        // The picture as stored points down, so a clockwise quarter turn makes it point left, two
        // make it point up and three right. Other directions leave it unturned.
        tray.outputArrow->turns = direction == u"left"    ? 1
                                  : direction == u"up"    ? 2
                                  : direction == u"right" ? 3
                                                          : 0;
        // Without a condition the field stays empty, and the arrow depends on the tray's role
        // alone.
        if (const std::u16string condition = textOf(output, "condition"); !condition.empty())
            tray.outputArrow->condition.emplace(condition);
    }
    forEach(member(entry, "inputarrow"), [&](const Json::Value& slot) {
        if (const std::optional<POINT> position = toPoint(member(slot, "position")))
            tray.inputArrows.push_back({*position, getJsonBool(member(slot, "pointer"), u"."),
                                        toSide(textOf(slot, "tippos"))});
    });
    return tray;
}

// Entries of one tray complete each other; of two squares or output arrows, the later one counts.
void addTray(std::vector<MachineTray>& trays, MachineTray tray) {
    const auto known = std::ranges::find(trays, tray.name, &MachineTray::name);
    if (known == trays.end()) {
        trays.push_back(std::move(tray));
        return;
    }
    if (tray.square)
        known->square = tray.square;
    if (tray.outputArrow)
        known->outputArrow = std::move(tray.outputArrow);
    // Slots are added up rather than replaced, and in the order of the entries, since the drawing
    // code fills them from the front.
    known->inputArrows.insert(known->inputArrows.end(), tray.inputArrows.begin(),
                              tray.inputArrows.end());
}

MachinePart readPart(const Json::Value& document) {
    MachinePart part;
    part.name = textOf(document, "option_name");
    part.kind = textOf(document, "machine_type");
    // Not really a point: the first number is where the left neighbour begins, the second where
    // the right one does.
    if (const std::optional<POINT> offset = toPoint(member(document, "offset")))
        part.offset = {offset->x, offset->y};
    part.insideOptions = getJsonStringArray(member(document, "inside_options"), u".");
    forEach(member(document, "position_list"), [&](const Json::Value& entry) {
        const std::u16string condition = textOf(entry, "condition");
        const std::optional<POINT> position = toPoint(member(entry, "position"));
        // Checked before the word is interpreted, so a fixed position needs its coordinates too.
        if (condition.empty() || !position)
            return;
        // This word stands in the place of a condition and isn't parsed as one. If it occurs
        // repeatedly, the last position counts. The conditional ones keep their order, because the
        // first that holds is used.
        if (condition == u"fixed_position")
            part.fixedPosition = *position;
        else
            part.positions.push_back({ImageCondition(condition), *position});
    });
    forEach(member(document, "trayinfo"), [&](const Json::Value& entry) {
        // A tray is found by its name, both for merging and for its roles, so one without a name
        // is of no use.
        if (MachineTray tray = readTray(entry); !tray.name.empty())
            addTray(part.trays, std::move(tray));
    });
    return part;
}

// The folder of the models that look the same; empty for an unknown one.
std::u16string findModelGroup(LocalStorage& machineStorage, const std::u16string& model) {
    std::u16string group;
    const Json::Value* index = machineStorage.getDocument({}, u"modelinfo.json");
    forEach(index ? member(*index, "modelinfo") : Json::Value(), [&](const Json::Value& entry) {
        const WideStrings names = getJsonStringArray(member(entry, "modelname"), u".");
        // The first matching entry that yields a group wins. One that names the model but has no
        // group doesn't end the search.
        if (group.empty() && std::ranges::find(names, model) != names.end())
            group = textOf(entry, "modelgroup");
    });
    return group;
}

}  // namespace

std::vector<MachinePart> loadMachineParts(LocalStorage& machineStorage,
                                          const std::u16string& model) {
    std::vector<MachinePart> parts;
    const std::u16string group = findModelGroup(machineStorage, model);
    if (group.empty())
        return parts;
    // The names come from the read-only archive, while the contents are read through both layers.
    // A document that can't be read or parsed is passed over.
    for (const std::u16string& file :
         machineStorage.getReadOnly()->archive()->listFiles(group + u"/bmpinfo/")) {
        Bytes bytes;
        if (!machineStorage.readData(bytes, {}, file, StorageLayer::UserThenPackage))
            continue;
        const std::unique_ptr<JsonHelper> document = JsonHelper::createFromBytes(bytes, file);
        if (!document)
            continue;
        MachinePart part = readPart(document->root());
        const std::u16string bitmapName = textOf(document->root(), "bmp_name");
        // The first part of a name stays. One whose bitmap couldn't be read was not added, so a
        // later document of the same name can still take its place.
        const bool isKnown = std::ranges::find(parts, part.name, &MachinePart::name) != parts.end();
        if (!isKnown && !bitmapName.empty() &&
            machineStorage.readData(part.bitmap, group + u"/bmpdata/", bitmapName,
                                    StorageLayer::UserThenPackage))
            parts.push_back(std::move(part));
    }
    return parts;
}
