#include "entry/capabilities/extended_model.h"

#include "foundation/capabilities/feature_values.h"
#include "foundation/files/locked_files.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/text/text_conversion.h"
#include "services/driver_archive.h"

namespace {

constexpr std::u16string_view postScript = u"PostScript";
constexpr DWORD extendableDriverType = 2;

std::u16string modelArchivePath(const PrinterEnvironment& environment) {
    return getDriverCommonPath(environment.printer, u"extraw.psz");
}
std::u16string coreArchivePath(const PrinterEnvironment& environment) {
    return getDriverCommonPath(environment.printer, u"extraw.cfz");
}
std::u16string wordingArchivePath(const PrinterEnvironment& environment) {
    return getDriverCommonPath(environment.printer, u"extraw.ewz");
}

std::string jsonText(std::u16string_view text) {
    return wideToUtf8(escapeJsonText(text));
}

// The options that have a value, which is the version of their data.
std::string describeOptions(CapsDBIF& capsDB, const WCHAR* feature) {
    const CapsItem item = getCapsItem(&capsDB, feature);
    std::string text;
    if (item && isItemKind(item->kind, u"pickone")) {
        for (auto option = static_cast<const CDB_PickOneElement_S*>(item->kindData); option;
             option = option->next) {
            if (!option->name || !option->dataValues || !option->dataValues->value)
                continue;
            text += text.empty() ? " \"" : ", \"";
            text += jsonText(option->name) + "\" : { \"psd_release_version\" : \"" +
                    wideToUtf8(option->dataValues->value) + "\" }";
        }
    }
    return "{" + text + "}";
}

}  // namespace

bool isExtendedModelReady(const PrinterEnvironment& environment) {
    PrinterDataStore data(environment.printer, environment.lock);
    const std::u16string language = data.getPageLanguage();
    DWORD driverType = 0;
    return (language == u"PCLXL" || language == postScript) &&
           data.getDword(u"DriverType", driverType, u"common_scope") &&
           driverType == extendableDriverType;
}

std::string describeExtendedModel(const PrinterEnvironment& environment) {
    const std::string type =
        PrinterDataStore(environment.printer, environment.lock).getPageLanguage() == postScript
            ? "ps"
            : "pcl6";
    return R"({ "ext_model_version" : "1.0", "ext_model_type" : ")" + type +
           R"(", "psd_version" : [ "1.2" ], "ext_model_input_extpsz" : ")" +
           jsonText(modelArchivePath(environment)) + R"(","ext_model_input_extcfz" : ")" +
           jsonText(coreArchivePath(environment)) + R"(","ext_wording_input_extewz" : ")" +
           jsonText(wordingArchivePath(environment)) + R"("})";
}

std::string describeModelSelection(CapsDBIF& capsDB) {
    const WCHAR* const model = capsDB.GetModelName();
    return R"({ "current_model" : ")" + jsonText(model ? model : u"") +
           R"(", "core_modelselection" : )" + describeOptions(capsDB, u"core_modelselection") +
           R"(, "ext_modelselection" : )" + describeOptions(capsDB, u"ext_modelselection") + "}";
}

std::optional<bool> installExtendedModel(const PrinterEnvironment& environment, CapsDBIF& capsDB,
                                         LangDBIF& langDB) {
    if (!capsDB.UpdateExtPSZ(modelArchivePath(environment).c_str()))
        return std::nullopt;
    return langDB.installExtensionWording(coreArchivePath(environment).c_str());
}

bool installExtendedWording(const PrinterEnvironment& environment, LangDBIF& langDB) {
    const std::u16string path = wordingArchivePath(environment);
    return fileExistsLocked(path) ? langDB.installEwzArchive(path.c_str())
                                  : langDB.removeEwzArchive();
}
