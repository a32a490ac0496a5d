// Pictures that are kept as text: a size, a background and the shapes on it, each covering the
// ones before.
//
//     {"size": [16, 16], "background": "#ff00ff", "shapes": [
//         {"rectangle": [0, 0, 16, 8], "fill": "#ffffff", "edge": "#000000"},
//         {"ellipse": [4, 4, 8, 8], "fill": "#3d89f6"},
//         {"polygon": [[0, 0], [8, 0], [4, 8]], "fill": "#000000"}]}
#pragma once

#include <json/json.h>

#include <string>

// A bitmap file. Throws for a description that is none.
std::string drawPicture(const Json::Value& description);
