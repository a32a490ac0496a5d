#include "pictures.h"

#include <cstdint>
#include <stdexcept>
#include <vector>

namespace {

struct Colour {
    std::uint8_t red;
    std::uint8_t green;
    std::uint8_t blue;
};

Colour parseColour(const Json::Value& value) {
    const std::string text = value.asString();
    if (text.size() != 7 || text[0] != '#')
        throw std::runtime_error("\"" + text + "\" is no colour");
    const unsigned long rgb = std::stoul(text.substr(1), nullptr, 16);
    return {static_cast<std::uint8_t>(rgb >> 16), static_cast<std::uint8_t>(rgb >> 8),
            static_cast<std::uint8_t>(rgb)};
}

// Whether the middle of a pixel lies in a polygon.
bool isInPolygon(const Json::Value& corners, double x, double y) {
    bool inside = false;
    for (Json::ArrayIndex i = 0; i < corners.size(); ++i) {
        const Json::Value& a = corners[i];
        const Json::Value& b = corners[(i + 1) % corners.size()];
        const double ay = a[1].asDouble();
        const double by = b[1].asDouble();
        if ((ay > y) != (by > y) &&
            x < a[0].asDouble() + (b[0].asDouble() - a[0].asDouble()) * (y - ay) / (by - ay))
            inside = !inside;
    }
    return inside;
}

bool isInShape(const Json::Value& shape, int column, int row) {
    const double x = column + 0.5;
    const double y = row + 0.5;
    if (shape.isMember("polygon"))
        return isInPolygon(shape["polygon"], x, y);
    const bool isEllipse = shape.isMember("ellipse");
    const Json::Value& area = shape[isEllipse ? "ellipse" : "rectangle"];
    const double width = area[2].asDouble();
    const double height = area[3].asDouble();
    const double dx = (x - area[0].asDouble()) / width;
    const double dy = (y - area[1].asDouble()) / height;
    if (isEllipse)
        return (dx - 0.5) * (dx - 0.5) + (dy - 0.5) * (dy - 0.5) <= 0.25;
    return dx >= 0 && dx < 1 && dy >= 0 && dy < 1;
}

void append(std::string& bytes, std::uint32_t value, int size) {
    for (int i = 0; i < size; ++i)
        bytes.push_back(static_cast<char>(value >> (8 * i)));
}

std::string makeBitmapFile(const std::vector<Colour>& pixels, int width, int height) {
    constexpr int headersSize = 54;
    const int padding = (4 - width * 3 % 4) % 4;
    const int rowsSize = (width * 3 + padding) * height;
    std::string file = "BM";
    append(file, headersSize + rowsSize, 4);
    append(file, 0, 4);
    append(file, headersSize, 4);
    append(file, 40, 4);
    append(file, width, 4);
    append(file, height, 4);
    append(file, 1, 2);
    append(file, 24, 2);
    file.append(24, '\0');
    for (int y = height - 1; y >= 0; --y) {
        for (int x = 0; x < width; ++x) {
            const Colour& pixel = pixels[y * width + x];
            append(file, pixel.blue | pixel.green << 8 | pixel.red << 16, 3);
        }
        file.append(padding, '\0');
    }
    return file;
}

}  // namespace

std::string drawPicture(const Json::Value& description) {
    const int width = description["size"][0].asInt();
    const int height = description["size"][1].asInt();
    if (width <= 0 || height <= 0)
        throw std::runtime_error("a picture needs a size");
    std::vector<Colour> pixels(width * height, parseColour(description["background"]));
    for (const Json::Value& shape : description["shapes"]) {
        const Colour fill = parseColour(shape["fill"]);
        const Colour edge = shape.isMember("edge") ? parseColour(shape["edge"]) : fill;
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                if (!isInShape(shape, x, y))
                    continue;
                const bool isEdge = !isInShape(shape, x - 1, y) || !isInShape(shape, x + 1, y) ||
                                    !isInShape(shape, x, y - 1) || !isInShape(shape, x, y + 1);
                pixels[y * width + x] = isEdge ? edge : fill;
            }
        }
    }
    return makeBitmapFile(pixels, width, height);
}
