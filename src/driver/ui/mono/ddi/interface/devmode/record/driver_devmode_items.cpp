// The public fields of the DEVMODE, and the capability items that they stand for.
#include <algorithm>
#include <map>

#include "devmode/capabilities/item_values.h"
#include "devmode/record/driver_devmode.h"
#include "foundation/capabilities/paper_db_if.h"
#include "foundation/text/strings.h"

namespace {

// Sizes that programs worked out from inches or pixels are less exact than the driver's: a
// millimetre, as in print tickets.
constexpr LONG paperTolerance = 10;

bool isSideBinding(std::u16string_view duplex) {
    return duplex == u"opentoleft" || duplex == u"opentoright";
}

// The number for sheets that are bound at their top. Two or six pages lie sideways on the sheet,
// which exchanges its edges.
SHORT topBindingNumber(std::u16string_view layout, bool portrait) {
    const bool sideways = layout == u"2pagespersheet" || layout == u"6pagespersheet";
    return sideways == portrait ? DMDUP_VERTICAL : DMDUP_HORIZONTAL;
}

SHORT duplexNumber(std::u16string_view duplex, std::u16string_view layout, bool portrait) {
    if (duplex == u"off")
        return DMDUP_SIMPLEX;
    const SHORT topBinding = topBindingNumber(layout, portrait);
    if (duplex == u"opentotop")
        return topBinding;
    if (isSideBinding(duplex))
        return topBinding == DMDUP_VERTICAL ? DMDUP_HORIZONTAL : DMDUP_VERTICAL;
    return duplex == u"longedgeleftortop" || duplex == u"longedgerightortop" ? DMDUP_VERTICAL
                                                                             : DMDUP_HORIZONTAL;
}

// Models name the sides either by their edges or by how the finished pages open.
enum class DuplexNaming { None, Edge, Book };

DuplexNaming duplexNamingOf(CapsDBIF* capsDB) {
    const CapsItemStaticInfo duplex = getCapsItemStaticInfo(capsDB, u"duplex");
    for (auto option = duplex ? duplex->options : nullptr; option; option = option->next) {
        const std::u16string_view name = option->name ? option->name : u"";
        if (name == u"longedgeleftortop")
            return DuplexNaming::Edge;
        if (name == u"opentoleft")
            return DuplexNaming::Book;
    }
    return DuplexNaming::None;
}

// The option for the number; among several, one close to the present value.
std::u16string_view duplexOption(DuplexNaming naming, SHORT number, std::u16string_view present,
                                 std::u16string_view layout, bool portrait) {
    if (number != DMDUP_VERTICAL && number != DMDUP_HORIZONTAL)
        return u"off";
    if (naming == DuplexNaming::Edge) {
        const bool right = present == u"longedgerightortop" || present == u"shortedgetoporright";
        if (number == DMDUP_VERTICAL)
            return right ? u"longedgerightortop" : u"longedgeleftortop";
        return right ? u"shortedgetoporright" : u"shortedgetoporleft";
    }
    if (number == topBindingNumber(layout, portrait))
        return u"opentotop";
    return isSideBinding(present) ? present : u"opentoleft";
}

DWORD icmMethod(std::u16string_view profile, std::u16string_view distribution) {
    if (profile != u"useicm")
        return DMICMMETHOD_NONE;
    if (distribution == u"printer" || distribution == u"printerdriver")
        return DMICMMETHOD_DRIVER;
    return distribution == u"printercalibration" ? DMICMMETHOD_DEVICE : DMICMMETHOD_SYSTEM;
}

DWORD icmIntent(std::u16string_view intent) {
    if (intent == u"saturation")
        return DMICM_SATURATE;
    if (intent == u"relativecolormetric")
        return DMICM_COLORIMETRIC;
    return intent == u"absolutecolormetric" ? DMICM_ABS_COLORIMETRIC : DMICM_CONTRAST;
}

}  // namespace

void DriverDevmode::actSetItemToPublicDevmode() try {
    constexpr const WCHAR* function = u"DriverDevmode::actSetItemToPublicDevmode";
    DEVMODEW& devmode = working_.dmPublic;
    log(LogPhase::In, function, u"pDevmode", &devmode);
    CapsDBIF* const capsDB = settings_->getCapsDB();
    const auto optionNumber = [&](const WCHAR* item, const std::u16string& option) {
        return getPickOneOptionValue(getCapsItemStaticInfo(capsDB, item).get(), option);
    };
    const auto firstStored = [&](const WCHAR* item, const WCHAR* otherItem) {
        const std::u16string value = storedValue(item);
        return value.empty() ? storedValue(otherItem) : value;
    };

    const std::u16string orientation = storedValue(u"orientation");
    devmode.dmOrientation =
        orientation.empty() || orientation == u"portrait" ? DMORIENT_PORTRAIT : DMORIENT_LANDSCAPE;

    const std::u16string paper = storedValue(u"documentsize");
    if (!paper.empty()) {
        devmode.dmPaperSize = static_cast<SHORT>(optionNumber(u"documentsize", paper));
        PaperExtent size;
        if (devmode.dmPaperSize != 0 && getPaperSize(storedValue(paperTableItem()), paper, size)) {
            devmode.dmPaperWidth = static_cast<SHORT>(size.width);
            devmode.dmPaperLength = static_cast<SHORT>(size.length);
        }
    }

    devmode.dmScale =
        storedValue(u"applicationzoom") == u"on"
            ? parseWholeNumber<SHORT>(storedValue(u"applicationzoomvalue")).value_or(100)
            : 100;
    devmode.dmCopies = parseWholeNumber<SHORT>(storedValue(u"copies")).value_or(1);

    const bool transparencies = storedValue(u"slipsheet") == u"on";
    const WCHAR* const trayItem =
        transparencies ? u"transparency_inputtray" : u"standardpages_inputtray";
    if (const std::u16string tray = storedValue(trayItem); !tray.empty())
        devmode.dmDefaultSource = static_cast<SHORT>(optionNumber(trayItem, tray));

    const bool color = storedValue(u"fixdmcolor") == u"on" || storedValue(u"colorbw") == u"color";
    devmode.dmColor = color ? DMCOLOR_COLOR : DMCOLOR_MONOCHROME;

    const std::u16string duplex = storedValue(u"duplex");
    const std::u16string layout = storedValue(u"layout");
    devmode.dmDuplex = duplex.empty() || orientation.empty() || layout.empty()
                           ? DMDUP_SIMPLEX
                           : duplexNumber(duplex, layout, orientation == u"portrait");

    setResolutionFields(storedValue(u"resolution"));

    devmode.dmICMMethod = icmMethod(firstStored(u"colorprofile", u"pcp_colorprofile"),
                                    firstStored(u"colorprofile_distribution", u"pcp_distribution"));
    devmode.dmICMIntent = icmIntent(firstStored(u"icmintent", u"pcp_icmintent"));

    const WCHAR* const mediaItem =
        transparencies ? u"transparency_mediatype" : u"standardpages_mediatype";
    if (const std::u16string media = storedValue(mediaItem); !media.empty())
        devmode.dmMediaType = static_cast<DWORD>(optionNumber(mediaItem, media));
    log(LogPhase::OutWithArguments, function, u"pDevmode", &devmode);
} catch (const std::exception&) {
    // The validation that follows replaces what was not set.
}

void DriverDevmode::setResolutionFields(const std::u16string& option) {
    const CapsItemStaticInfo info = getCapsItemStaticInfo(settings_->getCapsDB(), u"resolution");
    if (!info || !isItemKind(info->kind, u"pickone"))
        return;
    const auto* element = info->options;
    while (element && !(element->name && element->name == option))
        element = element->next;
    if (!element)
        return;
    const auto number = [](const CDB_DataValue_S* value) {
        return value && value->value ? parseWholeNumber<SHORT>(value->value).value_or(0) : SHORT(0);
    };
    const CDB_DataValue_S* const first = element->dataValues;
    working_.dmPublic.dmPrintQuality = number(first);
    working_.dmPublic.dmYResolution = number(first ? first->next : nullptr);
}

void DriverDevmode::findPaperByLengths() {
    constexpr DWORD lengths = DM_PAPERLENGTH | DM_PAPERWIDTH;
    DEVMODEW& devmode = working_.dmPublic;
    const bool hasNumber = (devmode.dmFields & DM_PAPERSIZE) && devmode.dmPaperSize != 0;
    if (hasNumber || (devmode.dmFields & lengths) != lengths || devmode.dmPaperLength < 1 ||
        devmode.dmPaperWidth < 1)
        return;
    devmode.dmFields |= DM_PAPERSIZE;
    devmode.dmPaperSize = DMPAPER_USER;
    const CapsItemStaticInfo papers =
        getCapsItemStaticInfo(settings_->getCapsDB(), u"documentsize");
    const std::u16string table = storedValue(paperTableItem());
    LONG nearest = paperTolerance + 1;
    for (auto paper = papers ? papers->options : nullptr; paper; paper = paper->next) {
        const std::u16string name = paper->name ? paper->name : u"";
        PaperExtent size;
        if (name == u"custompapersize" || !getPaperSize(table, name, size))
            continue;
        const LONG distance = std::max(std::abs(size.width - devmode.dmPaperWidth),
                                       std::abs(size.length - devmode.dmPaperLength));
        if (distance < nearest) {
            nearest = distance;
            devmode.dmPaperSize = static_cast<SHORT>(getDataValue(paper->dataValues));
        }
    }
}

void DriverDevmode::setPublicDevmodeToItems() {
    const DEVMODEW& devmode = working_.dmPublic;
    CapsDBIF* const capsDB = settings_->getCapsDB();
    // Reading an item's value evaluates the rules, which would judge the fields one by one: all
    // that must be read comes first.
    const bool takesCopies = isItemValue(u"copies", devmode.dmCopies, 0);
    const bool transparencies = getItemCurrentValueString(capsDB, u"slipsheet") == u"on";
    std::map<std::u16string_view, std::u16string> values;
    for (const WCHAR* const item :
         {u"documentsize", u"custompapersize_width_mm", u"custompapersize_length_mm", u"fixdmcolor",
          u"duplex", u"layout", u"resolution", u"slipsheet"})
        values[item] = storedValue(item);
    const auto setOption = [&](const WCHAR* item, DWORD number) {
        const std::u16string option =
            getPickOneOptionNameByValue(getCapsItemStaticInfo(capsDB, item).get(), number);
        if (!option.empty())
            setItem(item, option);
        return option;
    };

    if (devmode.dmOrientation == DMORIENT_PORTRAIT)
        setItem(u"orientation", u"portrait");
    else if (devmode.dmOrientation == DMORIENT_LANDSCAPE)
        setItem(u"orientation", u"landscape");

    if (setOption(u"documentsize", devmode.dmPaperSize) == u"custompapersize")
        setCustomPaperItems(values[u"documentsize"], values[u"custompapersize_width_mm"],
                            values[u"custompapersize_length_mm"]);

    setItem(u"applicationzoomvalue", toWideNumber(static_cast<WORD>(devmode.dmScale)));
    if (takesCopies)
        setItem(u"copies", toWideNumber(devmode.dmCopies));

    setOption(transparencies ? u"transparency_inputtray" : u"standardpages_inputtray",
              devmode.dmDefaultSource);

    if (values[u"fixdmcolor"] != u"on") {
        if (devmode.dmColor == DMCOLOR_COLOR)
            setItem(u"colorbw", u"color");
        else if (devmode.dmColor == DMCOLOR_MONOCHROME)
            setItem(u"colorbw", u"blackandwhite");
    }

    setDuplexItem(values[u"duplex"], values[u"layout"]);

    const WideStrings resolutions = getResolutionOptionNames(
        getCapsItemStaticInfo(capsDB, u"resolution").get(),
        static_cast<WORD>(devmode.dmPrintQuality), static_cast<WORD>(devmode.dmYResolution));
    if (!resolutions.empty()) {
        const auto present = std::ranges::find(resolutions, values[u"resolution"]);
        setItem(u"resolution", present == resolutions.end() ? resolutions.front() : *present);
    }

    setOption(
        values[u"slipsheet"] == u"on" ? u"transparency_mediatype" : u"standardpages_mediatype",
        devmode.dmMediaType);
}

void DriverDevmode::setCustomPaperItems(std::u16string_view paper, std::u16string_view width,
                                        std::u16string_view length) {
    if (width.empty() || length.empty())
        return;
    // Sizes that the public fields can't hold are told by the streams alone.
    const auto fits = [](std::u16string_view text) {
        const auto number = parseWholeNumber<SHORT>(text);
        return number && *number >= 0;
    };
    if (paper == u"custompapersize" && !(fits(width) && fits(length)))
        return;
    setItem(u"custompapersize_length_mm", toWideNumber(working_.dmPublic.dmPaperLength));
    setItem(u"custompapersize_width_mm", toWideNumber(working_.dmPublic.dmPaperWidth));
}

void DriverDevmode::setDuplexItem(std::u16string_view present, std::u16string_view layout) {
    const DuplexNaming naming = duplexNamingOf(settings_->getCapsDB());
    if (present.empty() || naming == DuplexNaming::None ||
        (naming == DuplexNaming::Book && layout.empty()))
        return;
    const DEVMODEW& devmode = working_.dmPublic;
    setItem(u"duplex", duplexOption(naming, devmode.dmDuplex, present, layout,
                                    devmode.dmOrientation == DMORIENT_PORTRAIT));
}

// Deferred, as many follow one another.
void DriverDevmode::setItem(const WCHAR* item, std::u16string_view value) {
    CapsDBIF* const capsDB = settings_->getCapsDB();
    if (capsDB)
        capsDB->SetItemCurrentValue(item, std::u16string(value).c_str(), 1);
}

const WCHAR* DriverDevmode::paperTableItem() {
    PaperDB* const paperDB = settings_->getPaperDB();
    const WCHAR* const selector = paperDB ? paperDB->getSelector() : nullptr;
    return selector ? selector : u"";
}

bool DriverDevmode::getPaperSize(const std::u16string& table, const std::u16string& paper,
                                 PaperExtent& size) {
    PaperDB* const paperDB = settings_->getPaperDB();
    return paperDB && paperDB->getPaperSize(size, table.c_str(), paper.c_str(),
                                            PaperUnit::Millimetre, sameResolution, sameResolution);
}

void DriverDevmode::setCustomPaperFeedDirection(Bytes& stream) {
    const auto settings = StreamAccess::create(stream);
    if (!settings)
        return;
    const std::u16string paper = settings->getValue(u"documentsize");
    PaperExtent size;
    if (paper == u"custompapersize") {
        const auto width = parseWholeNumber(settings->getValue(u"custompapersize_width_mm"));
        const auto length = parseWholeNumber(settings->getValue(u"custompapersize_length_mm"));
        if (!width || !length)
            return;
        size = {static_cast<LONG>(*width), static_cast<LONG>(*length)};
    } else if (isCustomPaperSizeName(paper)) {
        getPaperSize(settings->getValue(paperTableItem()), paper, size);
    }
    const std::u16string_view direction = size.length < size.width ? u"lef" : u"sef";
    // A change has the whole stream compressed anew.
    if (settings->getValue(u"custompapersize_feeddirection") != direction)
        settings->setValue(u"custompapersize_feeddirection", direction);
}
