#include "devmode/legacy/legacy_printer_settings.h"

#include <algorithm>
#include <cstring>

#include "devmode/legacy/legacy_fields.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/storage/stored_values.h"
#include "foundation/text/text_conversion.h"
#include "services/job_codes/job_code_wrapper.h"

namespace {

constexpr const WCHAR* marks[] = {nullptr, u"UI_SECONDARY_DLL_NAME", u"DevUiHideFlags"};
constexpr std::u16string_view genericModel = u"Generic Model";

constexpr std::size_t blockSize = 6244;
constexpr std::size_t olderBlockSize = 6240;
constexpr std::size_t optionFlags = 64;
constexpr WORD autoUpdateOffset = 2120;

constexpr LegacyField olderBlock[] = {
    {u"byOption", 1, optionFlags, 0},      {u"dwPunchUnit", 4, 1, 64},
    {u"dwTotalMemory", 4, 1, 68},          {u"wcModelSelection", 2, 1024, 72},
    {u"bUserAuthentication", 4, 1, 2124},  {u"bWithEncryption", 4, 1, 2128},
    {u"bEnableLargePapers", 4, 1, 2132},   {u"bUseAppCollate", 4, 1, 2136},
    {u"bIncreaseAutoSetting", 4, 1, 2140}, {u"wcPaperSizeSettings", 2, 2048, 2144},
};
constexpr LegacyField block[] = {
    {u"byOption", 1, optionFlags, 0},
    {u"dwPunchUnit", 4, 1, 64},
    {u"dwTotalMemory", 4, 1, 68},
    {u"wcModelSelection", 2, 1024, 72},
    {u"bAutoUpdatePrinterInfo", 4, 1, autoUpdateOffset},
    {u"bUserAuthentication", 4, 1, 2128},
    {u"bWithEncryption", 4, 1, 2132},
    {u"bEnableLargePapers", 4, 1, 2136},
    {u"bUseAppCollate", 4, 1, 2140},
    {u"bIncreaseAutoSetting", 4, 1, 2144},
    {u"wcPaperSizeSettings", 2, 2048, 2148},
};

class BlockReader {
public:
    explicit BlockReader(const Bytes& bytes) : bytes_(bytes) {}

    DWORD number(std::u16string_view field) const {
        DWORD value;
        std::memcpy(&value, bytes_.data() + find(field).offset, sizeof value);
        return value;
    }
    // Ends with its field when it has no zero.
    std::u16string text(std::u16string_view field) const {
        const LegacyField& found = find(field);
        return boundedText(reinterpret_cast<const WCHAR*>(bytes_.data() + found.offset),
                           found.count);
    }
    BYTE option(std::size_t index) const { return bytes_[index]; }

private:
    static const LegacyField& find(std::u16string_view field) {
        return *std::ranges::find(block, field, &LegacyField::name);
    }
    const Bytes& bytes_;
};

bool setItem(CapsDBIF& capsDB, const WCHAR* item, const std::u16string& value) {
    return capsDB.SetItemCurrentValue(item, value.c_str(), 1);
}

void selectOption(CapsDBIF& capsDB, const WCHAR* item, DWORD index) {
    const CapsItem found = getCapsItem(&capsDB, item);
    const WideStrings names = getPickOneElementNames(found.get(), false);
    if (index < names.size())
        setItem(capsDB, item, names[index]);
}

// One flag for each option that can be there or not, in the order of the model's items.
void importInstalledOptions(CapsDBIF& capsDB, const BlockReader& old) {
    std::size_t flag = 0;
    for (const CDB_Name_S* name = capsDB.GetOptionNameList(); name; name = name->next) {
        const std::u16string_view item = name->name;
        const CapsItemStaticInfo info = getCapsItemStaticInfo(&capsDB, name->name);
        const CDB_PickOneElementInfo_S* value = info ? info->options : nullptr;
        if (item == u"punchunit") {
            selectOption(capsDB, name->name, old.number(u"dwPunchUnit"));
        } else if (item == u"memory") {
            selectOption(capsDB, name->name, old.number(u"dwTotalMemory"));
        } else if (value && flag < optionFlags) {
            if (old.option(flag++))
                value = value->next;
            if (value)
                setItem(capsDB, name->name, value->name);
        }
    }
}

}  // namespace

Bytes convertLegacyPrinterData(const Bytes& stored) {
    if (stored.size() == blockSize)
        return stored;
    Bytes converted;
    if (stored.size() == olderBlockSize) {
        converted.resize(blockSize);
        converted[autoUpdateOffset] = 1;
        copyLegacyFieldsByName(converted, block, stored, olderBlock);
    }
    return converted;
}

LegacyPrinterSettings::LegacyPrinterSettings(const PrinterEnvironment& environment,
                                             Encrypt& translator)
    : translator_(translator), data_(environment.printer, environment.lock) {
    generation_ = data_.hasValue(marks[1], u"")   ? Generation::First
                  : data_.hasValue(marks[2], u"") ? Generation::Second
                                                  : Generation::None;
}

void LegacyPrinterSettings::removeMark() {
    if (generation_ != Generation::None)
        data_.deleteValue(marks[static_cast<int>(generation_)], u"");
}

bool LegacyPrinterSettings::apply(CapsDBIF* capsDB) {
    if (generation_ == Generation::None)
        return true;
    bool modelMatches = false;
    if (!capsDB || !importModel(*capsDB, modelMatches))
        return false;
    const WCHAR* const model = capsDB->GetModelName();
    if (!modelMatches && (!model || model != genericModel))
        return true;
    if (generation_ == Generation::First)
        importFirst(*capsDB, modelMatches);
    else
        importSecond(*capsDB, modelMatches);
    return true;
}

std::u16string LegacyPrinterSettings::readAnsiText(const std::u16string& name) {
    Bytes bytes;
    data_.getBinary(name, bytes, u"");
    return multiByteToWide({bytes.begin(), bytes.end()}, getUiCodePage());
}

std::u16string LegacyPrinterSettings::readModelName() {
    if (generation_ == Generation::Second)
        return readAnsiText(u"TM_CurrentDispModel");
    std::u16string name;
    data_.getString(u"UI_PRINTER_MODEL_NAME", name, u"");
    // The port's name may stand behind it.
    return name.starts_with(std::u16string(genericModel) + u"@") ? std::u16string(genericModel)
                                                                 : name;
}

bool LegacyPrinterSettings::importModel(CapsDBIF& capsDB, bool& modelMatches) {
    const std::u16string oldName = readModelName();
    if (oldName.empty() ||
        !(capsDB.ReopenForModel(oldName.c_str()) || capsDB.ReopenForModel(genericModel.data())))
        return false;
    const WCHAR* const model = capsDB.GetModelName();
    modelMatches = model && model == oldName;
    return model && data_.setStringValue(u"PrinterModelName", model, u"common_scope");
}

void LegacyPrinterSettings::importItem(CapsDBIF& capsDB, const WCHAR* item,
                                       const std::u16string& value) {
    itemValues_[item] = value;
    setItem(capsDB, item, value);
}

void LegacyPrinterSettings::importSwitch(CapsDBIF& capsDB, const WCHAR* item, DWORD on) {
    importItem(capsDB, item, on ? u"on" : u"off");
}

void LegacyPrinterSettings::importFirst(CapsDBIF& capsDB, bool modelMatches) {
    Bytes stored;
    data_.getBinary(u"PrinterData", stored, u"");
    const Bytes bytes = convertLegacyPrinterData(stored);
    if (bytes.empty())
        return;
    const BlockReader old(bytes);
    importSwitch(capsDB, u"updatewithbidi_devprop", old.number(u"bAutoUpdatePrinterInfo"));
    importSwitch(capsDB, u"userauthentication", old.number(u"bUserAuthentication"));
    importSwitch(capsDB, u"withencryption", old.number(u"bWithEncryption"));
    Bytes networkKey;
    if (data_.getBinary(u"JCNetworkInfo", networkKey, u"")) {
        const std::u16string key = decodeStoredText(translator_, networkKey);
        if (!key.empty())
            importItem(capsDB, u"driverencryptionkey", key);
    }
    importSwitch(capsDB, u"increaseautokeepsettings", old.number(u"bIncreaseAutoSetting"));
    importItem(capsDB, u"papersettings_list", old.text(u"wcPaperSizeSettings"));
    importItem(capsDB, u"modelselection", modelMatches ? old.text(u"wcModelSelection") : u"auto");
    if (modelMatches)
        importInstalledOptions(capsDB, old);
}

void LegacyPrinterSettings::importSecond(CapsDBIF& capsDB, bool modelMatches) {
    const std::u16string selected = readAnsiText(u"TM_CurrentSelModel");
    if (selected.empty())
        return;
    DWORD autoConfig = 0;
    if (data_.getDword(u"AutoConfigEnabled", autoConfig, u""))
        importSwitch(capsDB, u"updatewithbidi_devprop", autoConfig);
    importItem(capsDB, u"modelselection", modelMatches ? selected : u"auto");
}
