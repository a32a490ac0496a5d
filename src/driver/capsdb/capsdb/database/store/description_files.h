// The files of a description archive: what they are called, and which models they describe.
#pragma once

#include "foundation/system/basic_types.h"

class PsdReader;

// Entries of a fixed name. The shared description is listed beside the models.
inline constexpr char16_t sharedDescriptionName[] = u"innerdata.psd";
inline constexpr char16_t extendedCapabilitiesName[] = u"extcapsdata.psd";
inline constexpr char16_t extendedCapabilitiesCheckName[] = u"extcapsdata.chk";
inline constexpr char16_t specFilterName[] = u"specfilter.dat";
inline constexpr char16_t modelListName[] = u"modelssdlist.msl";

// Also true for "model.psd.bak".
bool hasDescriptionExtension(const std::u16string& name);
// "a.b" of "a.b.psd".
std::u16string withoutExtension(const std::u16string& name);

// A model element's own name and the other names by which it is known.
struct ModelNames {
    std::u16string primaryName;
    WideStrings cloneNames;

    bool contain(const std::u16string& name) const;
};

// Of every model element, in document order.
std::vector<ModelNames> readModelNames(const PsdReader& description);
// "1.0" when the description states none.
std::u16string readReleaseVersion(const PsdReader& description);
