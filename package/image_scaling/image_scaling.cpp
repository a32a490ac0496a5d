// Stands in for the library with which the driver scales pictures: what the driver calls works, the
// rest of the library's functions is only there.
#include <windows.h>

#include <algorithm>

namespace {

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

constexpr int succeeded = 0;
constexpr int badArgument = -5;

// Each pixel is the mean of those that it covers.
int resize(int channels, const BYTE* source, int sourceStep, Area from, BYTE* target,
           int targetStep, Size to) {
    if (!source || !target || from.width <= 0 || from.height <= 0 || to.width <= 0 ||
        to.height <= 0)
        return badArgument;
    for (int y = 0; y < to.height; ++y) {
        const int top = from.y + y * from.height / to.height;
        const int bottom = std::max(top + 1, from.y + (y + 1) * from.height / to.height);
        for (int x = 0; x < to.width; ++x) {
            const int left = from.x + x * from.width / to.width;
            const int right = std::max(left + 1, from.x + (x + 1) * from.width / to.width);
            for (int channel = 0; channel < channels; ++channel) {
                unsigned sum = 0;
                for (int row = top; row < bottom; ++row)
                    for (int column = left; column < right; ++column)
                        sum += source[row * sourceStep + column * channels + channel];
                const unsigned count = (bottom - top) * (right - left);
                target[y * targetStep + x * channels + channel] =
                    static_cast<BYTE>((sum + count / 2) / count);
            }
        }
    }
    return succeeded;
}

}  // namespace

MODULE_EXPORT int WINAPI ippiResize_8u_C1R(const BYTE* source, Size, int sourceStep, Area area,
                                           BYTE* target, int targetStep, Size size, double, double,
                                           int) {
    return resize(1, source, sourceStep, area, target, targetStep, size);
}

MODULE_EXPORT int WINAPI ippiResize_8u_C3R(const BYTE* source, Size, int sourceStep, Area area,
                                           BYTE* target, int targetStep, Size size, double, double,
                                           int) {
    return resize(3, source, sourceStep, area, target, targetStep, size);
}

#define NOT_CALLED(name)              \
    MODULE_EXPORT int WINAPI name() { \
        return badArgument;           \
    }
NOT_CALLED(ippFree)
NOT_CALLED(ippMalloc)
NOT_CALLED(ippiBGRToYCbCr411LS_MCU_8u16s_C3P3R)
NOT_CALLED(ippiColorToGray_8u_C3C1R)
NOT_CALLED(ippiCopyReplicateBorder_8u_C1R)
NOT_CALLED(ippiCopyReplicateBorder_8u_C3R)
NOT_CALLED(ippiQuantFwdTableInit_JPEG_8u16u)
NOT_CALLED(ippiDCTQuantFwd8x8_JPEG_16s_C1I)
NOT_CALLED(ippiEncodeHuffman8x8_Direct_JPEG_16s1u_C1)
NOT_CALLED(ippiEncodeHuffmanSpecGetBufSize_JPEG_8u)
NOT_CALLED(ippiEncodeHuffmanSpecInit_JPEG_8u)
NOT_CALLED(ippiMirror_8u_C1IR)
NOT_CALLED(ippiMirror_8u_C3IR)
NOT_CALLED(ippiSwapChannels_8u_C3IR)
NOT_CALLED(ippiSwapChannels_8u_C3R)
NOT_CALLED(ippsZero_16s)
NOT_CALLED(ippsZero_8u)
