/*
 * Finds IPP's resize function in a library named by a configuration file and uses it to scale
 * 24-bit pictures. Loading waits for the first request with usable input. Once it has succeeded,
 * the function pointer is kept and later requests go straight to the scaling. After a failed load
 * the pointer stays null, so the next request tries again. A caller sees every failure as an empty
 * result.
 */
#include "shortcut/pictures/image_scaler.h"

#include <algorithm>

#include "foundation/storage/ini_configuration.h"
#include "foundation/system/dll_file.h"
#include "window/bitmap_files.h"

namespace {

// A library that lacks one of them is another library.
constexpr const char* requiredFunctions[] = {
    "ippFree",
    "ippMalloc",
    "ippiBGRToYCbCr411LS_MCU_8u16s_C3P3R",
    "ippiColorToGray_8u_C3C1R",
    "ippiCopyReplicateBorder_8u_C1R",
    "ippiCopyReplicateBorder_8u_C3R",
    "ippiQuantFwdTableInit_JPEG_8u16u",
    "ippiDCTQuantFwd8x8_JPEG_16s_C1I",
    "ippiEncodeHuffman8x8_Direct_JPEG_16s1u_C1",
    "ippiEncodeHuffmanSpecGetBufSize_JPEG_8u",
    "ippiEncodeHuffmanSpecInit_JPEG_8u",
    "ippiMirror_8u_C1IR",
    "ippiMirror_8u_C3IR",
    "ippiResize_8u_C1R",
    "ippiResize_8u_C3R",
    "ippiSwapChannels_8u_C3IR",
    "ippiSwapChannels_8u_C3R",
    "ippsZero_16s",
    "ippsZero_8u",
};

constexpr int superSampling = 8;

}  // namespace

ImageScaler::ImageScaler(HMODULE module) : module_(module) {}

ImageScaler::~ImageScaler() = default;

bool ImageScaler::ensureLoaded() {
    if (resize_)
        return true;
    library_ = DllFile::create(readConfigFilePath(module_, u"IPP_DllName", u"common_scope").c_str(),
                               false);
    // The resize function is looked up last, so a set pointer means that the whole list was found.
    // ensureLoaded() relies on this when it returns early.
    return library_ &&
           std::ranges::all_of(requiredFunctions,
                               [this](const char* name) {
                                   return library_->function<void (*)()>(name) != nullptr;
                               }) &&
           library_->find(resize_, "ippiResize_8u_C3R");
}

Bytes ImageScaler::resize(const Bytes& rows, SIZE from, SIZE to) {
    const int sourceStep = getDibStride(from.cx, 24);
    const int targetStep = getDibStride(to.cx, 24);
    // Sizes are checked before the library is loaded. The rows must cover the full height, padding
    // included, because the library gets bare pointers.
    if (from.cx <= 0 || from.cy <= 0 || to.cx <= 0 || to.cy <= 0 ||
        rows.size() < static_cast<std::size_t>(sourceStep) * from.cy || !ensureLoaded())
        return {};
    Bytes scaled(static_cast<std::size_t>(targetStep) * to.cy);
    const int status =
        resize_(rows.data(), {from.cx, from.cy}, sourceStep, {0, 0, from.cx, from.cy},
                scaled.data(), targetStep, {to.cx, to.cy}, static_cast<double>(to.cx) / from.cx,
                static_cast<double>(to.cy) / from.cy, superSampling);
    // IPP reports errors as negative numbers and warnings as positive ones, so a warning keeps the
    // picture.
    return status < 0 ? Bytes() : scaled;
}
