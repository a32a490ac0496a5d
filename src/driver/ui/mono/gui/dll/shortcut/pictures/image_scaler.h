#pragma once

#include <windef.h>

#include <memory>

#include "foundation/system/basic_types.h"

class DllFile;

// Scales pictures with a library that the driver's installation names.
class ImageScaler {
public:
    // The module beside which the configuration lies.
    explicit ImageScaler(HMODULE module);
    ~ImageScaler();

    // Rows of 24 bits a pixel, as bitmap files have them. Empty when they can't be scaled.
    Bytes resize(const Bytes& rows, SIZE from, SIZE to);

private:
    struct Size {
        int width;
        int height;
    };
    struct Area {
        int x;
        int y;
        int width;
        int height;
    };
    using Resize = int(WINAPI*)(const BYTE* source, Size sourceSize, int sourceStep,
                                Area sourceArea, BYTE* target, int targetStep, Size targetSize,
                                double factorX, double factorY, int interpolation);

    bool ensureLoaded();

    HMODULE module_;
    std::unique_ptr<DllFile> library_;
    Resize resize_ = nullptr;
};
