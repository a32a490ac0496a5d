#pragma once

#include <QImage>

namespace platform {

// Puts the function's answer in the place of each pixel. The image has 32 bits a pixel.
template <class Change>
void changePixels(QImage& image, Change change) {
    for (int y = 0; y < image.height(); ++y) {
        auto* pixels = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < image.width(); ++x)
            pixels[x] = change(pixels[x]);
    }
}

}  // namespace platform
