// What the driver's package tells of a device's looks. Places are pixels in the picture of the part
// that they belong to.
#pragma once

#include <windef.h>

#include <optional>

#include "foundation/storage/local_storage.h"
#include "shortcut/pictures/machine_image/image_condition.h"

// Where on a tray's square a pointer ends. None is the side that faces the pointer's start.
enum class TraySide { Left, Right, Up, Down };

struct InputArrowSlot {
    POINT position{};
    // A line leads from here to the tray.
    bool hasPointer = false;
    std::optional<TraySide> tip;
};

struct OutputArrow {
    POINT position{};
    // Quarter turns, clockwise.
    int turns = 0;
    std::optional<ImageCondition> condition;
};

struct MachineTray {
    std::u16string name;
    std::optional<RECT> square;
    std::vector<InputArrowSlot> inputArrows;
    std::optional<OutputArrow> outputArrow;
};

struct ConditionalPosition {
    ImageCondition condition;
    POINT position;
};

struct MachinePart {
    std::u16string name;
    // "base_machine", "common_option", "left_option" or "right_option".
    std::u16string kind;
    Bytes bitmap;
    // Where its neighbours to the left and to the right begin.
    std::optional<std::pair<LONG, LONG>> offset;
    // Of the base machine.
    POINT fixedPosition{};
    std::vector<ConditionalPosition> positions;
    // Those that stand between it and the base machine.
    WideStrings insideOptions;
    std::vector<MachineTray> trays;
};

// In the package's order; none for a model without a picture.
std::vector<MachinePart> loadMachineParts(LocalStorage& machineStorage,
                                          const std::u16string& model);
