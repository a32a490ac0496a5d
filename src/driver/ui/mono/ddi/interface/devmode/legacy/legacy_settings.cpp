#include "devmode/legacy/legacy_settings.h"

#include <algorithm>
#include <cstring>
#include <iterator>

#include "devmode/legacy/legacy_devmode_layouts.h"
#include "devmode/legacy/legacy_options.h"
#include "foundation/text/strings.h"
#include "services/record/stream_access.h"

namespace {

// Covers, slip sheets and chapters, within mdmSubScreen.
constexpr WORD subScreen = newestLegacyOffset(u"mdmSubScreen");
constexpr WORD chapters = subScreen + 616;
constexpr int mostChapters = 104;
constexpr WORD chapterSize = 8;

class LegacyReader {
public:
    explicit LegacyReader(const LegacyDevmode& devmode) : devmode_(devmode) {}

    const DEVMODEW& publicPart() const {
        return *reinterpret_cast<const DEVMODEW*>(devmode_.data());
    }
    BYTE byte(WORD offset) const { return devmode_[offset]; }
    WORD word(WORD offset) const { return read<WORD>(offset); }
    LONG number(WORD offset) const { return read<LONG>(offset); }

private:
    template <class Value>
    Value read(WORD offset) const {
        Value value;
        std::memcpy(&value, devmode_.data() + offset, sizeof value);
        return value;
    }

    const LegacyDevmode& devmode_;
};

template <class Options>
std::u16string_view findOption(const Options& options, DWORD number) {
    const auto found = std::ranges::find(options, number,
                                         &std::iter_value_t<decltype(std::begin(options))>::number);
    return found == std::end(options) ? std::u16string_view() : found->option;
}

#define FIELD(name) newestLegacyOffset(u##name)

class LegacySettings {
public:
    LegacySettings(const LegacyDevmode& devmode, StreamAccess& settings)
        : old_(devmode), settings_(settings) {}

    void convert() {
        convertPaper();
        convertLayout();
        convertColor();
        convertFinishing();
        convertCovers();
        convertPrintTime();
    }

private:
    void set(std::u16string_view setting, std::u16string_view option) {
        settings_.setValue(setting, option);
    }
    // Without an option the setting stays as it is.
    template <class Options>
    void choose(std::u16string_view setting, const Options& options, DWORD number) {
        const std::u16string_view option = findOption(options, number);
        if (!option.empty())
            set(setting, option);
    }
    void setSwitch(std::u16string_view setting, bool on) { set(setting, on ? u"on" : u"off"); }
    void copySwitch(std::u16string_view setting, WORD offset) {
        setSwitch(setting, old_.number(offset) != 0);
    }
    void setNumber(std::u16string_view setting, LONG number) { set(setting, toWideNumber(number)); }

    void convertPaper() {
        const DEVMODEW& devmode = old_.publicPart();
        setNumber(u"copies", static_cast<WORD>(devmode.dmCopies));
        set(u"orientation",
            devmode.dmOrientation == DMORIENT_LANDSCAPE ? u"landscape" : u"portrait");
        choose(u"documentsize", papers, static_cast<WORD>(devmode.dmPaperSize));
        setNumber(u"custompapersize_width_inch", old_.number(FIELD("mdmCustomPaperInch")));
        setNumber(u"custompapersize_length_inch", old_.number(FIELD("mdmCustomPaperInch") + 4));
        setNumber(u"custompapersize_width_mm", old_.number(FIELD("mdmCustomPaperCM")));
        setNumber(u"custompapersize_length_mm", old_.number(FIELD("mdmCustomPaperCM") + 4));
        constexpr LegacyOption units[] = {{1, u"inch"}, {2, u"mm"}};
        choose(u"custompapersize_unit", units, old_.byte(FIELD("mdmCustomPaperUnit")));
        choose(u"standardpages_inputtray", inputTrays, old_.word(subScreen + 12));
        choose(u"standardpages_mediatype", mediaTypes, old_.word(subScreen + 14));
        choose(u"transparency_inputtray", inputTrays, old_.word(subScreen + 24));
        choose(u"transparency_mediatype", mediaTypes, old_.word(subScreen + 26));
        copySwitch(u"standardpages_tabstockprinting", subScreen + 16);
        copySwitch(u"standardpages_shiftprintposition", subScreen + 20);
    }

    void convertLayout() {
        const WORD pagesPerSheet = old_.word(FIELD("mdmLayout"));
        const BYTE order = old_.byte(FIELD("mdmLayoutPageOrder"));
        copySwitch(u"rotated", FIELD("mdmRotated"));
        choose(u"layout", layouts, pagesPerSheet);
        copySwitch(u"drawframeborder", FIELD("mdmLayoutDrawFrame"));
        if (pagesPerSheet == 1) {
            set(u"pageorder", u"none");
        } else if (pagesPerSheet == 2) {
            if (order >= 1 && order <= 4)
                set(u"pageorder", order <= 2 ? u"lefttoright" : u"righttoleft");
        } else {
            choose(u"pageorder", pageOrders, order);
        }
        convertDuplex(pagesPerSheet);
        copySwitch(u"reverseorder", FIELD("mdmReverseOrder"));
        const bool fit = old_.number(FIELD("mdmFitToPrintSize")) != 0;
        const bool zoom = old_.number(FIELD("mdmZoom")) != 0;
        set(u"reduceenlarge", fit ? u"fittoprintsize" : zoom ? u"zoom" : u"off");
        setNumber(u"zoomvalue", old_.word(FIELD("mdmZoomValue")));
        set(u"printsize", printSize());
        copySwitch(u"edgetoedgeprint", FIELD("mdmMarginLess"));
    }

    // The edge was told for the sheet as it lies; two and six pages turn it.
    void convertDuplex(WORD pagesPerSheet) {
        const BYTE type = old_.byte(FIELD("mdmDuplexType"));
        set(u"booklet", type == 4 ? u"booklet" : u"off");
        if (type == 1 || type == 4)
            set(u"duplex", u"off");
        if (type != 2 && type != 3)
            return;
        const bool turned = pagesPerSheet == 2 || pagesPerSheet == 6;
        const bool landscape = old_.publicPart().dmOrientation == DMORIENT_LANDSCAPE;
        const bool longEdge = (type == 2) != (turned != landscape);
        set(u"duplex", longEdge ? u"longedgeleftortop" : u"shortedgetoporleft");
    }

    std::u16string_view printSize() const {
        std::u16string_view size;
        if (old_.number(FIELD("mdmNonReductionBooklet")))
            size = findOption(nextLargerPapers, static_cast<WORD>(old_.publicPart().dmPaperSize));
        else if (old_.number(FIELD("mdmPrintOn")))
            size = findOption(papers, old_.word(FIELD("mdmDstPaperSize")));
        return size.empty() ? u"sameasoriginalsize" : size;
    }

    void convertColor() {
        set(u"colorbw", old_.publicPart().dmColor == DMCOLOR_COLOR ? u"color" : u"blackandwhite");
        constexpr LegacyOption graphicsModes[] = {{0, u"vector"}, {1, u"raster"}};
        choose(u"graphicsmode", graphicsModes, old_.byte(FIELD("mdmRenderingMode")));
        copySwitch(u"tonersaving", FIELD("mdmTonerSaving"));
        copySwitch(u"printalltextasblack", FIELD("mdmPrintAllTextAsBlack"));
        convertColorManagement();
        setSwitch(u"edgesmoothing", old_.byte(FIELD("mdmAntiAlias")) != 0);
        choose(u"imageprocessing", imageProcessings, old_.byte(FIELD("mdmCompressMode")));
        choose(u"grayreproduction", grayReproductions, old_.byte(FIELD("mdmGrayReproduction")));
        setSwitch(u"blackoverprint", old_.byte(FIELD("mdmBlackOverPrint")) == 1);
        // A profile has a byte for the colours and one for dithering.
        choose(u"text_colorprofile", colorProfiles, old_.byte(FIELD("mdmTextProfile")));
        choose(u"photo_colorprofile", colorProfiles, old_.byte(FIELD("mdmPhotoProfile")));
        choose(u"graphics_colorprofile", colorProfiles, old_.byte(FIELD("mdmGraphicsProfile")));
        choose(u"text_dithering", ditherProfiles, old_.byte(FIELD("mdmTextProfile") + 1));
        choose(u"photo_dithering", ditherProfiles, old_.byte(FIELD("mdmPhotoProfile") + 1));
        choose(u"graphics_dithering", ditherProfiles, old_.byte(FIELD("mdmGraphicsProfile") + 1));
        const std::u16string_view resolution = this->resolution();
        if (!resolution.empty())
            set(u"resolution", resolution);
        copySwitch(u"economycolormode", FIELD("mdmEconomyColorMode"));
        copySwitch(u"coloruniversaldesign", FIELD("mdmColorUniversalDesign"));
    }

    // Models have either one adjustment of the print quality or presets: the defaults tell which.
    void convertColorManagement() {
        const auto has = [&](std::u16string_view setting) {
            return !settings_.getValue(setting).empty();
        };
        const BYTE mode = old_.byte(FIELD("mdmColorManagementMode"));
        if (mode == 1 && has(u"printqualityadjustment")) {
            set(u"printqualityadjustment", u"advanced");
            for (const auto setting : {u"colorprofile_setting", u"dithering_setting"})
                if (has(setting))
                    set(setting, u"seteachobject");
        } else if (mode == 1) {
            setQualityPreset(u"manual");
        } else if (old_.number(FIELD("mdmUseICM"))) {
            if (has(u"printqualityadjustment"))
                set(u"printqualityadjustment", u"advanced");
            else
                set(u"printqualitypreset", u"manual");
            set(u"colorprofile", u"useicm");
        } else if (mode == 0) {
            setQualityPreset(u"automatic");
        }
    }
    void setQualityPreset(std::u16string_view preset) {
        for (const auto setting : {u"printqualitypreset", u"dithering", u"colorprofile"})
            set(setting, preset);
    }

    std::u16string_view resolution() const {
        const WORD dots = old_.word(FIELD("mdmResolutionX"));
        if (dots != old_.word(FIELD("mdmResolutionY")))
            return {};
        const BYTE bits = old_.byte(FIELD("mdmBitsPerDot"));
        const BYTE gradation = old_.byte(FIELD("mdmGradation"));
        const bool plain = bits == 1 || gradation == 1;
        if (dots == 600)
            return gradation == 2   ? u"2400x600"
                   : bits == 2      ? u"1200x600"
                   : gradation == 4 ? u"9600x600"
                   : plain          ? u"600"
                                    : u"";
        if (dots == 1200)
            return gradation == 2 || bits == 2 ? u"4800x1200" : plain ? u"1200" : u"";
        return {};
    }

    void convertFinishing() {
        choose(u"outputtray", outputTrays, old_.word(FIELD("mdmOutputTray")));
        choose(u"staple", staples, old_.byte(FIELD("mdmStaple")));
        const std::u16string_view punch = this->punch();
        if (!punch.empty())
            set(u"punch", punch);
        constexpr LegacyOption folds[] = {
            {0, u"off"}, {1, u"rightzfold"}, {2, u"leftzfold"}, {3, u"bottomzfold"}};
        choose(u"fold", folds, old_.byte(FIELD("mdmZFold")));
        choose(u"joboffset", jobOffsets, old_.word(FIELD("mdmJobOffset")));
        set(u"collate",
            old_.number(FIELD("mdmIgnoreApplicationCollate")) ? u"printer" : u"application");
        copySwitch(u"insertseparationsheet", FIELD("mdmSeparationSheet"));
        setNumber(u"insertseparationsheet_percopies",
                  old_.word(FIELD("mdmSeparationSheetPerCopies")));
    }

    // Many holes are possible on one edge only, which depends on how the sheet lies.
    std::u16string_view punch() const {
        const BYTE punch = old_.byte(FIELD("mdmPunch"));
        const std::u16string_view option = findOption(punches, punch);
        if (option != u"multi")
            return option;
        if (old_.publicPart().dmOrientation == DMORIENT_PORTRAIT)
            return punch == 10 ? u"multiatleftortop" : punch == 12 ? u"multiatrightortop" : u"off";
        return punch == 11 ? u"multiatleftortop" : u"off";
    }

    void convertCovers() {
        const WORD mode = old_.word(subScreen + 4);
        setSwitch(u"frontcover", mode == 2 || mode == 4 || mode == 7 || mode == 9);
        setSwitch(u"backcover", mode == 3 || mode == 4 || mode == 8 || mode == 9);
        setSwitch(u"slipsheet", mode == 5);
        setSwitch(u"chapterpages", mode >= 6 && mode <= 9);
        choose(u"frontcover_printmode", coverModes, old_.word(subScreen + 28));
        choose(u"frontcover_inputtray", inputTrays, old_.word(subScreen + 30));
        const WORD backCoverPrinted = old_.word(subScreen + 32);
        const WORD backCoverSide = old_.word(subScreen + 36);
        if (backCoverPrinted == 0)
            set(u"backcover_printmode", u"leaveblank");
        else if (backCoverPrinted == 1 && backCoverSide <= 1)
            set(u"backcover_printmode", backCoverSide ? u"printonouter" : u"printonbackcover");
        choose(u"backcover_inputtray", inputTrays, old_.word(subScreen + 34));
        choose(u"slipsheet_printmode", slipSheetModes, old_.word(subScreen + 38));
        choose(u"slipsheet_inputtray", inputTrays, old_.word(subScreen + 40));
        set(u"chapterpages_setting", chapterPages());
    }

    // Empty when one chapter can't be told.
    std::u16string chapterPages() const {
        std::u16string text;
        for (int i = 0; i < mostChapters; ++i) {
            const WORD chapter = chapters + i * chapterSize;
            const WORD page = old_.word(chapter);
            if (page == 0)
                break;
            const std::u16string_view mode = findOption(coverModes, old_.byte(chapter + 2));
            const std::u16string_view tray = findOption(inputTrays, old_.word(chapter + 4));
            if (mode.empty() || (tray.empty() && mode != u"leadchapterpage"))
                return {};
            text.append(toWideNumber(page)).append(u":").append(mode).append(u":");
            text.append(tray).append(u";");
        }
        return text;
    }

    void convertPrintTime() {
        choose(u"jobtype", jobTypes, old_.byte(FIELD("mdmJobType")));
        copySwitch(u"scheduledprint", FIELD("mdmScheduledPrint"));
        setNumber(u"scheduledprint_hour", old_.word(FIELD("mdmScheduledPrintHour")));
        setNumber(u"scheduledprint_minute", old_.word(FIELD("mdmScheduledPrintMinute")));
        copySwitch(u"bannerpageprint", FIELD("mdmBannerPage"));
        choose(u"bannerpageprint_mediatype", mediaTypes,
               old_.word(FIELD("mdmBannerPageMediaType")));
        choose(u"bannerpageprint_inputtray", inputTrays,
               old_.word(FIELD("mdmBannerPageInputTray")));
    }

    LegacyReader old_;
    StreamAccess& settings_;
};

#undef FIELD

Bytes coreOf(const DrvDevmode_S& devmode) {
    return {std::begin(devmode.core), std::end(devmode.core)};
}

template <class Options, class Number>
short publicNumber(const Options& options, Number number, std::u16string_view option,
                   short otherwise) {
    for (const auto& known : options)
        if (known.option == option)
            return static_cast<short>(known.*number);
    return otherwise;
}

}  // namespace

bool convertLegacyDevmodeValues(const LegacyDevmode& legacy, DrvDevmode_S& output) {
    Bytes stream = coreOf(output);
    {
        const auto settings = StreamAccess::create(stream);
        if (!settings)
            return false;
        LegacySettings(legacy, *settings).convert();
    }
    if (stream.size() >= sizeof output.core)
        return false;
    std::ranges::fill(output.core, BYTE{0});
    std::ranges::copy(stream, output.core);
    output.privateCheckWord = computePrivateDevmodeChecksum(&output.dmPublic);
    return true;
}

void applyLegacyPublicValues(DrvDevmode_S& output) {
    Bytes stream = coreOf(output);
    const auto settings = StreamAccess::create(stream);
    if (!settings)
        return;
    DEVMODEW& devmode = output.dmPublic;
    const std::u16string duplex = settings->getValue(u"duplex");
    const bool longEdge = duplex == u"longedgeleftortop" || duplex == u"longedgerightortop";
    devmode.dmDuplex = duplex == u"off" ? DMDUP_SIMPLEX
                       : longEdge       ? DMDUP_VERTICAL
                                        : DMDUP_HORIZONTAL;
    devmode.dmPaperSize = publicNumber(papers, &RenumberedOption::publicNumber,
                                       settings->getValue(u"documentsize"), DMPAPER_A4);
    const std::u16string pages =
        settings->getValue(u"slipsheet") == u"on" ? u"transparency" : u"standardpages";
    devmode.dmMediaType = publicNumber(mediaTypes, &RenumberedOption::publicNumber,
                                       settings->getValue(pages + u"_mediatype"), 512);
    devmode.dmDefaultSource = publicNumber(inputTrays, &LegacyOption::number,
                                           settings->getValue(pages + u"_inputtray"), DMBIN_AUTO);
    const std::u16string resolution = settings->getValue(u"resolution");
    devmode.dmPrintQuality = resolution == u"1200" || resolution == u"4800x1200" ? 1200 : 600;
    devmode.dmYResolution = devmode.dmPrintQuality;
    devmode.dmScale = 100;
    output.publicCheckWord = computePublicDevmodeChecksum(&devmode);
}
