/*
 * Works out the answer to one capability index from the model's databases, the devmode and the
 * printer's data. query picks a constant or a helper, and most helpers turn one capability item
 * into a number or a list. What they need is opened on demand: metaData makes the settings object
 * and capsDB fills it from a devmode, so constant answers open nothing. Code that uses `settings_`
 * or `capsDB_` directly relies on an earlier call of those two. An empty optional means that there
 * is no answer, which differs from 0 and from an empty list.
 */
#include "entry/capabilities/device_capability_handler.h"

#include <algorithm>
#include <set>

#include "devmode/capabilities/item_values.h"
#include "devmode/record/devmode_field_mask.h"
#include "entry/capabilities/extended_model.h"
#include "foundation/capabilities/table_values.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/text/strings.h"
#include "services/record/drv_devmode.h"

namespace {

constexpr const WCHAR* paperFeature = u"documentsize";
constexpr const WCHAR* trayFeature = u"standardpages_inputtray";
constexpr const WCHAR* mediaTypeFeature = u"standardpages_mediatype";

// Media types that are offered as bins are numbered above all trays.
constexpr LONG mediaTypeBinOffset = 1000;

// DC_ORIENTATION asks by how many degrees portrait is turned to become landscape.
constexpr DWORD landscapeAngle = 90;
// The caller hears of a failure twice: in its buffer, and as the answer of the export.
constexpr DWORD failedInstallation = 0xFFFFFFFF;
constexpr DWORD unknownMemory = 0xFFFFFFFF;
// Applications read both words of the answer as signed numbers.
constexpr DWORD longestExtent = 32767;

// Null when the item is missing or of another kind. The callers hold the item in a variable of
// their own while they read the range, since the pointer leads into its data.
const CDB_RangeInfo_S* rangeOf(const CapsItem& item) {
    return item && isItemKind(item->kind, u"range")
               ? static_cast<const CDB_RangeInfo_S*>(item->kindData)
               : nullptr;
}

}  // namespace

// `withOutput` matters to the private indices alone, where the number can be had more cheaply or
// where a request has effects.
DeviceCapabilityHandler::Answer DeviceCapabilityHandler::query(WORD index, bool withOutput) {
    switch (index) {
        case DC_FIELDS:
            return answerFields();
        case DC_PAPERS:
            return listNumbers<WORD>(paperFeature);
        case DC_PAPERSIZE:
            return answerPaperSizes();
        case DC_MINEXTENT:
            // MAXDWORD switches the upper limit off; the extent is then just cut to its low 16
            // bits.
            return answerExtent(&CDB_RangeInfo_S::minimum, MAXDWORD);
        case DC_MAXEXTENT:
            return answerExtent(&CDB_RangeInfo_S::maximum, longestExtent);
        case DC_BINS:
            return listBins([this](const WCHAR* feature, LONG addend) {
                return listNumbers<WORD>(feature, addend);
            });
        case DC_DUPLEX:
            return answerSwitch(u"supportduplex");
        case DC_SIZE:
            // The public part alone; the private bytes behind it are what DC_EXTRA answers.
            return sizeof(DEVMODEW);
        case DC_EXTRA:
            return drvDevmodeExtra;
        case DC_VERSION:
            return drvDevmodeVersion;
        case DC_DRIVER:
            return answerDriverVersion();
        case DC_BINNAMES:
            // Names have no number to shift, so the addend is dropped. Going through listBins as
            // DC_BINS does keeps names and numbers in the same order.
            return listBins(
                [this](const WCHAR* feature, LONG) { return listNames(feature, binNameWidth); });
        case DC_ENUMRESOLUTIONS:
            return listOptions(u"resolution", [](CapabilityAnswer& answer, const auto& option) {
                // The first value is x and the one chained to it is y. Two numbers are added even
                // when one is missing, because an element of this list is a pair.
                const CDB_DataValue_S* const x = option.dataValues;
                answer.addNumber(getDataValue(x));
                answer.addNumber(getDataValue(x ? x->next : nullptr));
            });
        case DC_TRUETYPE:
            return DCTT_DOWNLOAD;
        case DC_PAPERNAMES:
            return listNames(paperFeature, paperNameWidth);
        case DC_ORIENTATION:
            return landscapeAngle;
        case DC_COPIES:
            return answerCopies();
        case DC_FILEDEPENDENCIES:
        case DC_BINADJUST:
        case DC_EMF_COMPLIANT:
        case DC_DATATYPE_PRODUCED:
        case DC_MANUFACTURER:
        case DC_MODEL:
            // A real answer of 0, unlike the empty optional for an unknown index.
            return 0;
        case DC_COLLATE:
            return answerSwitch(u"supportcollate");
        case DC_PERSONALITY:
            return answerPersonality();
        case DC_PRINTRATE:
        case DC_PRINTRATEPPM:
            return answerPrintRate();
        case DC_PRINTRATEUNIT:
            // Tests whether there is a rate, not its size: a rate of 0 still has a unit.
            return answerPrintRate() ? Answer(PRINTRATEUNIT_PPM) : std::nullopt;
        case DC_PRINTERMEM:
            return unknownMemory;
        case DC_MEDIAREADY:
            return answerReadyPapers();
        case DC_STAPLE:
            return answerSwitch(u"supportstaple");
        case DC_COLORDEVICE:
            return answerColorDevice();
        case DC_MEDIATYPENAMES:
            // Media types are told under the same condition as DC_MEDIATYPES, so that both lists
            // exist or neither does.
            return isMediaTypeAsBinOn() ? listNames(mediaTypeFeature, paperNameWidth)
                                        : std::nullopt;
        case DC_MEDIATYPES:
            return isMediaTypeAsBinOn() ? listNumbers<DWORD>(mediaTypeFeature) : std::nullopt;
        case DC_CONTROLLERPLATFORMTYPE:
            // Always one text: who asks for the number needs no opened model.
            return withOutput ? answerPlatformType() : Answer(1);
        case DC_EXTENDEDMODEL:
        case DC_MODELSELECTION:
        case DC_INSTALLEXTENDEDMODEL:
        case DC_INSTALLEXTENDEDWORDING:
            return answerExtendedModel(index, withOutput);
        default:
            return std::nullopt;
    }
}

// A failure is not remembered, so the next call tries again. Callers get null instead of an
// exception.
MetaDataIF* DeviceCapabilityHandler::metaData() try {
    if (!settings_)
        settings_ = factory_.createMetaData();
    return settings_.get();
} catch (const std::exception&) {
    return nullptr;
}

// Reads the capabilities as they stand for the devmode in use. Success is remembered, while a
// failed attempt leaves `capsDB_` null and is repeated by the next call.
CapsDBIF* DeviceCapabilityHandler::capsDB() try {
    if (capsDB_ || !metaData())
        return capsDB_;
    const auto validation = factory_.createValidation(settings_.get(), nullptr);
    validation->useRegistoryStream();
    if (validation->deserialize(devmodeOrDefault(), nullptr))
        capsDB_ = settings_->getCapsDB();
    return capsDB_;
} catch (const std::bad_alloc&) {
    // Lack of memory must not look like a model without capabilities, so it goes on to the caller,
    // unlike the other failures.
    throw;
} catch (const std::exception&) {
    return nullptr;
}

// The caller's devmode comes first, else the model's factory devmode, which is made once and
// belongs to the handler. As capsDB calls this method, it may use metaData but must not call
// capsDB itself.
const DEVMODEW* DeviceCapabilityHandler::devmodeOrDefault() {
    if (devmode_)
        return devmode_;
    if (!defaultDevmode_) {
        auto devmode = std::make_unique<DrvDevmode_S>();
        DeviceDBIF* const deviceDB = metaData() ? settings_->getDeviceDB() : nullptr;
        if (!deviceDB || !deviceDB->getFactoryDevmode(devmode.get()))
            return nullptr;
        // Kept only once it is filled, so that a failure can't leave a blank devmode for later
        // calls.
        defaultDevmode_ = std::move(devmode);
    }
    return &defaultDevmode_->dmPublic;
}

std::u16string DeviceCapabilityHandler::currentValueOf(const WCHAR* feature) {
    return getItemCurrentValueString(capsDB(), feature);
}

bool DeviceCapabilityHandler::isMediaTypeAsBinOn() {
    return currentValueOf(u"devicecapabilities_mediatypeasbinsupport") == u"on";
}

// Calls `add` for each option that can be chosen and counts the options itself. `add` must
// therefore append exactly one element of the size in the capability table: 3 paper names of 128
// bytes make a result of 3 and a list of 384 bytes.
template <class Add>
DeviceCapabilityHandler::Answer DeviceCapabilityHandler::listOptions(const WCHAR* feature,
                                                                     Add add) {
    const CapsItem item = getCapsItem(capsDB(), feature);
    if (!item)
        return std::nullopt;
    CapabilityAnswer answer;
    // The feature exists but offers no choice: an empty list with count 0, not a missing answer.
    if (!isItemKind(item->kind, u"pickone"))
        return answer;
    // Lists that are asked one after the other are read side by side: every option that can be
    // chosen takes its place in each, with whatever it lacks left empty.
    for (auto option = static_cast<const CDB_PickOneElement_S*>(item->kindData); option;
         option = option->next) {
        if (option->constrained)
            continue;
        add(answer, *option);
        ++answer.result;
    }
    return answer;
}

// `Number` has to match the element size in the capability table: WORD for papers and bins, DWORD
// for media types. The sum is cut to that type.
template <class Number>
DeviceCapabilityHandler::Answer DeviceCapabilityHandler::listNumbers(const WCHAR* feature,
                                                                     LONG addend) {
    return listOptions(feature, [addend](CapabilityAnswer& answer, const auto& option) {
        answer.addNumber(static_cast<Number>(getDataValue(option.dataValues) + addend));
    });
}

// `width` counts characters and must be that of the capability table. An option without a name
// still gets an empty field, or the names behind it would slip against the numbers.
DeviceCapabilityHandler::Answer DeviceCapabilityHandler::listNames(const WCHAR* feature,
                                                                   DWORD width) {
    LangDBIF* const langDB = metaData() ? settings_->getLangDB() : nullptr;
    if (!langDB)
        return std::nullopt;
    return listOptions(feature, [=](CapabilityAnswer& answer, const auto& option) {
        answer.addText(option.name ? langDB->getElementWording(feature, option.name, 0) : u"",
                       width);
    });
}

// Joins trays and media types for numbers and names alike. `list` is called with a feature and an
// addend, in the same order both times, so that entry n of DC_BINS belongs to entry n of
// DC_BINNAMES.
template <class List>
DeviceCapabilityHandler::Answer DeviceCapabilityHandler::listBins(List list) {
    Answer bins = list(trayFeature, 0);
    if (!isMediaTypeAsBinOn())
        return bins;
    // The shift keeps the two kinds apart: media type 5 becomes bin 1005. Without a tray list
    // there is nothing to collide with, and the media types keep their own numbers.
    const Answer mediaTypes = list(mediaTypeFeature, bins ? mediaTypeBinOffset : 0);
    // When one of the two is missing the other stands alone; when both are, there is no answer.
    if (!bins || !mediaTypes)
        return bins ? bins : mediaTypes;
    // Count and elements must grow together: 2 trays and 3 media types give 5 numbers in 10 bytes.
    bins->result += mediaTypes->result;
    bins->list.insert(bins->list.end(), mediaTypes->list.begin(), mediaTypes->list.end());
    return bins;
}

DeviceCapabilityHandler::Answer DeviceCapabilityHandler::answerFields() {
    // Success also guarantees `settings_`, which the next statement uses unchecked.
    if (!capsDB())
        return std::nullopt;
    return getDevmodeFields(capsDB_, settings_->getDeviceDB(), settings_->getPaperDB());
}

// `limit` selects the minimum or the maximum of the ranges, so both extents share this code. Both
// ranges must exist, as half an extent is no answer.
DeviceCapabilityHandler::Answer DeviceCapabilityHandler::answerExtent(LONG CDB_RangeInfo_S::*limit,
                                                                      DWORD longest) {
    const CapsItem widthItem = getCapsItem(capsDB(), u"custompapersize_width_mm");
    const CapsItem lengthItem = getCapsItem(capsDB(), u"custompapersize_length_mm");
    const CDB_RangeInfo_S* const width = rangeOf(widthItem);
    const CDB_RangeInfo_S* const length = rangeOf(lengthItem);
    if (!width || !length)
        return std::nullopt;
    // The limit is applied before the cut to 16 bits. With `longestExtent`, 40000 becomes 32767,
    // where the bare cut would give a word that reads as negative.
    const auto word = [=](LONG extent) {
        return std::min(static_cast<DWORD>(extent), longest) & 0xFFFF;
    };
    // Width goes to the low word and length to the high one: 2159 and 3556 give 0x0DE4086F.
    return word(width->*limit) | word(length->*limit) << 16;
}

DeviceCapabilityHandler::Answer DeviceCapabilityHandler::answerDriverVersion() {
    const DEVMODEW* const devmode = devmodeOrDefault();
    // Comes from the caller's devmode where there is one, so it may differ from the constant that
    // DC_VERSION answers.
    return devmode ? Answer(devmode->dmDriverVersion) : std::nullopt;
}

DeviceCapabilityHandler::Answer DeviceCapabilityHandler::answerCopies() {
    const CapsItem item = getCapsItem(capsDB(), u"copies");
    const CDB_RangeInfo_S* const copies = rangeOf(item);
    return copies ? Answer(static_cast<DWORD>(copies->maximum)) : std::nullopt;
}

DeviceCapabilityHandler::Answer DeviceCapabilityHandler::answerSwitch(const WCHAR* feature) {
    // The comparison becomes 1 for "on" and 0 for any other value.
    return currentValueOf(feature) == u"on";
}

DeviceCapabilityHandler::Answer DeviceCapabilityHandler::answerPersonality() {
    // Read from the printer's data, so neither the settings object nor a devmode is needed.
    const std::u16string language =
        PrinterDataStore(environment_.printer, environment_.lock).getPageLanguage();
    if (language.empty())
        return std::nullopt;
    CapabilityAnswer answer{1};
    answer.addText(language, personalityWidth);
    return answer;
}

DeviceCapabilityHandler::Answer DeviceCapabilityHandler::answerPrintRate() {
    // The optional tells a model without this item from one with a value; the value is text and
    // has to be parsed.
    const auto pagesPerMinute = findItemCurrentValue(capsDB(), u"ppm");
    return pagesPerMinute ? Answer(static_cast<DWORD>(parseInt(*pagesPerMinute))) : std::nullopt;
}

DeviceCapabilityHandler::Answer DeviceCapabilityHandler::answerColorDevice() {
    // Every value but "monochrome" counts as colour, so without settings the answer has to be
    // withheld here.
    if (!metaData())
        return std::nullopt;
    return currentValueOf(u"colorspec") != u"monochrome";
}

DeviceCapabilityHandler::Answer DeviceCapabilityHandler::answerPaperSizes() {
    PaperDB* const paperDB = metaData() ? settings_->getPaperDB() : nullptr;
    if (!paperDB)
        return std::nullopt;
    // The selector names a feature whose current value tells which paper table applies. Without a
    // selector the table name is empty.
    const WCHAR* const selector = paperDB->getSelector();
    const std::u16string table = selector ? currentValueOf(selector) : u"";
    return listOptions(paperFeature, [&](CapabilityAnswer& answer, const auto& option) {
        // Added even when the option has no name or no known size, so that sizes stay in step with
        // DC_PAPERS. Synchrocut papers get their largest cut size instead, and only after the
        // lookup has succeeded.
        PaperExtent size;
        if (option.name &&
            paperDB->getPaperSize(size, table.c_str(), option.name, PaperUnit::Millimetre,
                                  sameResolution, sameResolution) &&
            isSynchrocutFeature(option.name))
            getSynchrocutMaxCutSize(size, capsDB_, PaperUnit::Millimetre);
        answer.addNumber(size.width);
        answer.addNumber(size.length);
    });
}

// What lies in the trays, each paper once.
DeviceCapabilityHandler::Answer DeviceCapabilityHandler::answerReadyPapers() {
    // Has to come before the next line: capsDB() creates `settings_`, which is then read directly.
    const auto trays = findItemCurrentValue(capsDB(), u"papersettings_list");
    LangDBIF* const langDB = settings_ ? settings_->getLangDB() : nullptr;
    if (!trays || !langDB)
        return std::nullopt;
    CapabilityAnswer answer;
    // Starting with "unspecified" lets the test for duplicates drop trays without a known paper as
    // well.
    std::set<std::u16string> listed{u"unspecified"};
    for (const WideStrings& tray : parseTableValue(*trays)) {
        // The paper stands in the second column, and shorter rows have none. Three trays with the
        // papers a, b and a give two entries, in the order of their first appearance.
        if (tray.size() < 2 || !listed.insert(tray[1]).second)
            continue;
        answer.addText(langDB->getElementWording(paperFeature, tray[1].c_str(), 0), paperNameWidth);
        ++answer.result;
    }
    return answer;
}

DeviceCapabilityHandler::Answer DeviceCapabilityHandler::answerPlatformType() {
    // With no value the type falls back to "1".
    std::u16string type = currentValueOf(u"controllerplatformtype");
    if (type.empty())
        type += u'1';
    CapabilityAnswer answer{1};
    // The field is just as long as the text and its zero, at most 32 characters: "1" takes 2
    // characters, or 4 bytes, and not the full 64 that the table allows.
    answer.addText(type, std::min<std::size_t>(type.size() + 1, platformTypeWidth));
    return answer;
}

// Checks go from cheap to costly: the description of the extended model needs no database, the
// model selection needs the capabilities, and installing needs the wordings too.
DeviceCapabilityHandler::Answer DeviceCapabilityHandler::answerExtendedModel(WORD index,
                                                                             bool withOutput) {
    if (!isExtendedModelReady(environment_))
        return std::nullopt;
    const auto answerText = [](const std::string& text) {
        // The elements are single chars and the zero at the end counts: "abc" answers 4 with 4
        // bytes.
        CapabilityAnswer answer{static_cast<DWORD>(text.size() + 1)};
        answer.list.assign(text.c_str(), text.c_str() + answer.result);
        return answer;
    };
    if (index == DC_EXTENDEDMODEL)
        return answerText(describeExtendedModel(environment_));
    if (!capsDB())
        return std::nullopt;
    if (index == DC_MODELSELECTION)
        return answerText(describeModelSelection(*capsDB_));

    // What installs something runs only for callers that want to hear of the outcome.
    if (!withOutput)
        return sizeof(WORD);
    LangDBIF* const langDB = settings_->getLangDB();
    if (!langDB)
        return std::nullopt;
    // Three outcomes: empty means no answer at all, false a failed installation and true a
    // successful one.
    const std::optional<bool> installed =
        index == DC_INSTALLEXTENDEDWORDING ? installExtendedWording(environment_, *langDB)
                                           : installExtendedModel(environment_, *capsDB_, *langDB);
    if (!installed)
        return std::nullopt;
    // Elements are bytes here, so success answers 2, the size of the WORD in the buffer. Failure
    // answers 0xFFFFFFFF but still fills the WORD, with 0.
    CapabilityAnswer answer{*installed ? DWORD{sizeof(WORD)} : failedInstallation};
    answer.addNumber<WORD>(*installed);
    return answer;
}
