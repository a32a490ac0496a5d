// What is known of every index that DeviceCapabilities may be asked for.
#pragma once

#include <wingdi.h>

#include "foundation/system/basic_types.h"

// What this driver answers beside the DC_ indices.
enum PrivateCapability : WORD {
    DC_CONTROLLERPLATFORMTYPE = 0x80,
    DC_EXTENDEDMODEL = 0x81,
    DC_MODELSELECTION = 0x82,
    DC_INSTALLEXTENDEDMODEL = 0x83,
    DC_INSTALLEXTENDEDWORDING = 0x84,
};

// The fields in which texts are answered, in characters.
inline constexpr DWORD paperNameWidth = 64;
inline constexpr DWORD binNameWidth = 24;
inline constexpr DWORD personalityWidth = 32;
inline constexpr DWORD platformTypeWidth = 32;

struct Capability {
    WORD index;
    // How many bytes an element of the list takes in the caller's buffer, which never gets more;
    // 0 when the answer is a mere number.
    DWORD elementSize = 0;
    // Lists about the same thing are as long as each other, so that callers count only one of them.
    WORD countedList = index;
    // The private ones tell or do something new each time.
    bool isKept = true;

    bool isList() const { return elementSize != 0; }
};

inline constexpr Capability capabilities[] = {
    {DC_FIELDS},
    {DC_PAPERS, sizeof(WORD)},
    {DC_PAPERSIZE, 2 * sizeof(LONG), DC_PAPERS},
    {DC_MINEXTENT},
    {DC_MAXEXTENT},
    {DC_BINS, sizeof(WORD)},
    {DC_DUPLEX},
    {DC_SIZE},
    {DC_EXTRA},
    {DC_VERSION},
    {DC_DRIVER},
    {DC_BINNAMES, binNameWidth * sizeof(WCHAR), DC_BINS},
    {DC_ENUMRESOLUTIONS, 2 * sizeof(LONG)},
    {DC_FILEDEPENDENCIES},
    {DC_TRUETYPE},
    {DC_PAPERNAMES, paperNameWidth * sizeof(WCHAR), DC_PAPERS},
    {DC_ORIENTATION},
    {DC_COPIES},
    {DC_BINADJUST},
    {DC_EMF_COMPLIANT},
    {DC_DATATYPE_PRODUCED},
    {DC_COLLATE},
    {DC_MANUFACTURER},
    {DC_MODEL},
    {DC_PERSONALITY, personalityWidth * sizeof(WCHAR)},
    {DC_PRINTRATE},
    {DC_PRINTRATEUNIT},
    {DC_PRINTERMEM},
    {DC_MEDIAREADY, paperNameWidth * sizeof(WCHAR)},
    {DC_STAPLE},
    {DC_PRINTRATEPPM},
    {DC_COLORDEVICE},
    {DC_MEDIATYPENAMES, paperNameWidth * sizeof(WCHAR), DC_MEDIATYPES},
    {DC_MEDIATYPES, sizeof(DWORD)},
    {.index = DC_CONTROLLERPLATFORMTYPE,
     .elementSize = platformTypeWidth * sizeof(WCHAR),
     .isKept = false},
    {.index = DC_EXTENDEDMODEL, .elementSize = sizeof(char), .isKept = false},
    {.index = DC_MODELSELECTION, .elementSize = sizeof(char), .isKept = false},
    {.index = DC_INSTALLEXTENDEDMODEL, .elementSize = sizeof(BYTE), .isKept = false},
    {.index = DC_INSTALLEXTENDEDWORDING, .elementSize = sizeof(BYTE), .isKept = false},
};
