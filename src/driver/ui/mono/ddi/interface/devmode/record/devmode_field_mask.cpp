/*
 * Builds dmFields in steps. computeDevmodeFields starts from the factory's mask and adds bits for
 * items that are switched on; getDevmodeFields then narrows the result by the model's filter text
 * and by an item that rules out the paper's lengths. Those later steps can only clear bits.
 */
#include "devmode/record/devmode_field_mask.h"

#include "foundation/capabilities/feature_values.h"
#include "foundation/text/strings.h"

namespace {

constexpr DWORD defaultFields = DM_ORIENTATION | DM_PAPERSIZE | DM_PAPERLENGTH | DM_PAPERWIDTH |
                                DM_COPIES | DM_DEFAULTSOURCE | DM_PRINTQUALITY | DM_COLOR |
                                DM_YRESOLUTION | DM_TTOPTION | DM_MEDIATYPE;
constexpr DWORD supportedFields =
    defaultFields | DM_SCALE | DM_DUPLEX | DM_COLLATE | DM_ICMMETHOD | DM_ICMINTENT | DM_DITHERTYPE;
static_assert(defaultFields == 0x2006F0F && supportedFields == 0x780FF1F);

}  // namespace

DWORD computeDevmodeFields(CapsDBIF* capsDB, DeviceDBIF* deviceDB, PaperDB* paperDB,
                           const WCHAR* duplexName, const WCHAR* collateName,
                           const WCHAR* zoomName) {
    DWORD fields = defaultFields;
    DrvDevmode_S factory{};
    // The factory's mask replaces the defaults instead of adding to them. The items below only add
    // bits, so DM_DUPLEX in the factory's mask stays even when the duplex item is off.
    if (deviceDB && deviceDB->getFactoryDevmode(&factory))
        fields = factory.dmPublic.dmFields;
    if (!capsDB)
        return fields;

    const auto addWhen = [&](const WCHAR* itemName, std::u16string_view value, DWORD bits) {
        if (getItemCurrentValueString(capsDB, itemName) == value)
            fields |= bits;
    };
    addWhen(duplexName, u"on", DM_DUPLEX);
    addWhen(collateName, u"on", DM_COLLATE);
    addWhen(u"printer_colorspec", u"color", DM_ICMMETHOD | DM_ICMINTENT);
    addWhen(zoomName, u"on", DM_SCALE);

    const std::u16string paper = getItemCurrentValueString(capsDB, u"documentsize");
    PaperExtent size;
    // One side that is too long clears both bits: 2100 by 40000 loses them, since 40000 is above
    // 32767, while 2100 by 32767 keeps them.
    if (paperDB && isAnyCustomPaperSizeName(paper) &&
        paperDB->getPaperSize(size, nullptr, paper.c_str(), PaperUnit::Millimetre, sameResolution,
                              sameResolution) &&
        (size.width > longestPublicPaper || size.length > longestPublicPaper))
        fields &= ~(DM_PAPERLENGTH | DM_PAPERWIDTH);
    return fields;
}

DWORD getDevmodeFields(CapsDBIF* capsDB, DeviceDBIF* deviceDB, PaperDB* paperDB) {
    const DWORD fields =
        filterDevmodeFields(computeDevmodeFields(capsDB, deviceDB, paperDB, u"supportduplex",
                                                 u"supportcollate", u"applicationzoom"),
                            getItemCurrentValueString(capsDB, u"dmfieldsoutfilter"));
    const bool withoutPaperSides =
        getItemCurrentValueString(capsDB, u"donotsupport_dmfields_dmpaperlength_width") == u"on";
    return withoutPaperSides ? maskDevmodeFields(fields, ~(DM_PAPERLENGTH | DM_PAPERWIDTH))
                             : fields;
}

DWORD filterDevmodeFields(DWORD mask, std::u16string_view text) {
    // A text of 0 is a number as well and clears the whole mask.
    const auto number = parseWholeNumber<DWORD>(text);
    return number ? maskDevmodeFields(mask, *number) : mask;
}

DWORD maskDevmodeFields(DWORD first, DWORD second) {
    // supportedFields is applied too, so a bit outside it is dropped even when both arguments have
    // it. With 0x2006F0F and ~(DM_PAPERLENGTH | DM_PAPERWIDTH) the result is 0x2006F03.
    return first & second & supportedFields;
}
