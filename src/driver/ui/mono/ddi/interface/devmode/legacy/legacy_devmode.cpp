/*
 * Turns a DEVMODE written by one of six former generations into current settings. The total size
 * tells the generation, a leading word or a byte sum confirms it, and the fields are copied by
 * name into a zeroed buffer in the newest former layout, so that the value conversion meets a
 * single layout. The basic public fields are taken over first, then the private values, and last
 * the public values that follow from them.
 */
#include "devmode/legacy/legacy_devmode.h"

#include <algorithm>
#include <cstring>
#include <numeric>

#include "devmode/legacy/legacy_devmode_layouts.h"
#include "devmode/legacy/legacy_settings.h"

namespace {

constexpr std::size_t privateStart = sizeof(DEVMODEW);
constexpr DWORD signatureVXUI = 0x56585549;

// How a generation is told, and where its check word lies: the sum of all bytes from `checkedFrom`.
struct Generation {
    WORD size;
    DWORD firstWord;   // 0 when the check word stands there
    WORD checkWordAt;  // 0 for none
    WORD checkedFrom;
    LegacyLayout layout;
};
// Newest first, since newestGeneration is the first entry, whereas the layouts' index counts from
// the oldest. No two sizes are equal, so a size picks at most one entry.
constexpr Generation generations[] = {
    {4128, 0x2020, 224, 228, legacyLayout<5>}, {4112, 0x2010, 224, 228, legacyLayout<4>},
    {4104, 0x2001, 224, 228, legacyLayout<3>}, {4100, 0, 220, 224, legacyLayout<2>},
    {3844, 0, 220, 224, legacyLayout<1>},      {2992, signatureVXUI, 0, 0, legacyLayout<0>},
};
constexpr const Generation& newestGeneration = generations[0];

const Generation* generationOf(const DEVMODEW& devmode) {
    const auto found = std::ranges::find_if(generations, [&](const Generation& generation) {
        return devmode.dmSize == sizeof(DEVMODEW) &&
               devmode.dmSize + devmode.dmDriverExtra == generation.size;
    });
    return found == std::end(generations) ? nullptr : found;
}

DWORD wordAt(std::span<const BYTE> bytes, std::size_t offset) {
    DWORD word;
    std::memcpy(&word, bytes.data() + offset, sizeof word);
    return word;
}

DWORD sumOf(std::span<const BYTE> bytes) {
    return std::accumulate(bytes.begin(), bytes.end(), DWORD{0});
}

// The generation of 4100 bytes has no leading word and rests on its sum alone, the one of 2992
// bytes on its signature alone.
bool isSound(const Generation& generation, std::span<const BYTE> bytes) {
    if (generation.firstWord && wordAt(bytes, privateStart) != generation.firstWord)
        return false;
    return !generation.checkWordAt ||
           sumOf(bytes.subspan(generation.checkedFrom)) == wordAt(bytes, generation.checkWordAt);
}

// The other public fields follow from the settings.
void copyPublicDevmodeBasics(const DEVMODEW& from, DEVMODEW& to) {
    to.dmColor = from.dmColor;
    to.dmCopies = from.dmCopies;
    to.dmCollate = from.dmCollate;
    to.dmOrientation = from.dmOrientation;
    to.dmPaperLength = from.dmPaperLength;
    to.dmPaperWidth = from.dmPaperWidth;
    to.dmICMMethod = from.dmICMMethod;
}

}  // namespace

bool migrateLegacyPrivateDevmode(const DEVMODEW* input, LegacyDevmode& newest) {
    // Fields that an older generation lacks stay zero.
    newest.fill(0);
    const Generation* const generation = input ? generationOf(*input) : nullptr;
    if (!generation)
        return false;
    // The caller's buffer must really hold the size its header claims, such as 220 + 3908 = 4128
    // bytes.
    const std::span bytes(reinterpret_cast<const BYTE*>(input), generation->size);
    if (!isSound(*generation, bytes))
        return false;
    if (generation == &newestGeneration) {
        std::ranges::copy(bytes, newest.begin());
        return true;
    }
    if (!copyLegacyFieldsByName(newest, newestGeneration.layout, bytes, generation->layout))
        return false;
    auto& devmode = *reinterpret_cast<DEVMODEW*>(newest.data());
    // The copied "dm" field brought the old header along, whose sizes describe the old block.
    devmode.dmSpecVersion = drvDevmodeVersion;
    devmode.dmDriverVersion = 0x100;
    devmode.dmSize = sizeof devmode;
    devmode.dmDriverExtra = newestLegacySize - sizeof devmode;
    // Summed after the copy, because the sum covers the fields from 228 on.
    const DWORD sum = sumOf(std::span(newest).subspan(newestGeneration.checkedFrom));
    std::memcpy(newest.data() + newestGeneration.checkWordAt, &sum, sizeof sum);
    return true;
}

bool convertLegacyDevmode(const DEVMODEW* input, DrvDevmode_S* output) try {
    alignas(DEVMODEW) LegacyDevmode newest;
    if (!output || !isDriverDevmodeSize(&output->dmPublic) ||
        !migrateLegacyPrivateDevmode(input, newest))
        return false;
    copyPublicDevmodeBasics(*reinterpret_cast<const DEVMODEW*>(newest.data()), output->dmPublic);
    if (!convertLegacyDevmodeValues(newest, *output))
        return false;
    applyLegacyPublicValues(*output);
    return true;
} catch (const std::exception&) {
    return false;
}
