/*
 * Fills a list box once, at initialization, with rows about the driver followed by its licence
 * texts. onInitialize sets the order of the rows and checks the list, the settings, the driver
 * information and the application, on which the two helpers then rely without checks of their own.
 * addCoreVersion adds a row for a component's file version, and addLicenseText reads a text from
 * storage and breaks it into rows that fit the list. The list has to be set before initialization,
 * or nothing is shown.
 */
#include "coordinator/displays/license_coordinator.h"

#include "foundation/files/file_version.h"
#include "foundation/json/json_text.h"
#include "foundation/printer/driver_info.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/storage/resource_uri.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "foundation/text/wide_regex.h"
#include "window/application.h"
#include "window/controls/lists/list_box_component.h"
#include "window/text_measure.h"
#include "window/wordings.h"

LicenseCoordinator::LicenseCoordinator(std::u16string name,
                                       std::shared_ptr<Application> application, HWND window,
                                       std::shared_ptr<LocalStorage::ReadOnly> storage,
                                       MetaDataIF* settings, std::shared_ptr<DriverInfo> driverInfo,
                                       std::u16string licenseTextUri,
                                       std::u16string jobStatusMonitorLicenseUri)
    : Coordinator(std::move(name), std::move(application), window, settings),
      storage_(std::move(storage)),
      driverInfo_(std::move(driverInfo)),
      licenseTextUri_(std::move(licenseTextUri)),
      jobStatusMonitorLicenseUri_(std::move(jobStatusMonitorLicenseUri)) {}

void LicenseCoordinator::setList(const std::shared_ptr<ListBoxComponent>& component) {
    if (!list_)
        list_ = component;
}

namespace {

// The year of a build date such as "10/3/2025".
std::u16string getYear(const std::u16string& date) {
    // The parentheses capture the last number, so "10/3/2025" gives "2025". A date that doesn't
    // match, such as an empty one, gives 2008.
    static const WideRegex pattern(u"[0-9]{1,2}/[0-9]{1,2}/([0-9]+)");
    const std::optional<WideStrings> groups = pattern.match(date);
    return groups ? (*groups)[1] : u"2008";
}

}  // namespace

void LicenseCoordinator::onInitialize() {
    if (!list_ || !settings() || !driverInfo_ || !application())
        return;
    const auto wording = [this](const std::u16string& key) { return getWording(settings(), key); };
    // The call's own result isn't looked at: when it writes nothing, the text stays empty and the
    // row shows just its label.
    const auto setting = [this](const std::u16string& name) {
        std::u16string text;
        driverInfo_->getPrinterDataString(name, text, u"common_scope");
        return text;
    };
    const auto addGap = [this] { list_->addItem(u"br", {}); };

    list_->addItem(u"modelname", driverInfo_->getDriverName());
    // A tab parts the label from the value, here and in the core version rows.
    list_->addItem(u"version",
                   wording(u"about_version") + u"\t" + setting(u"DriverProductVersion"));
    // With the date "10/3/2025" the years read "2007-2025".
    list_->addItem(u"license", wording(u"about_copyright") + u"2007-" + getYear(setting(u"Date")) +
                                   u" " + wording(u"about_company") + u" " +
                                   wording(u"about_allrightsreserved"));
    addGap();
    // The item's value becomes part of the wording's key. Without the item, the key is
    // "about_configured_off".
    const CDB_Item_S* configured = application()->getItem(u"customize_enable");
    list_->addItem(u"configured",
                   wording(u"about_configured") +
                       wording(u"about_configured_" +
                               (configured ? textOrEmpty(configured->currentValue) : u"off")));
    if (const CDB_Item_S* customer = application()->getItem(u"customerid"))
        list_->addItem(u"customerid",
                       wording(u"about_customerid") + textOrEmpty(customer->currentValue));
    addGap();
    addGap();
    addCoreVersion(u"uicore_version", u"UICore_DllName", u"ui_scope");
    addCoreVersion(u"grcore_version", u"GraphicsCore_DllName", u"gr_scope");
    addGap();
    addGap();
    addGap();
    // Shared by both texts, so that the row keys go on counting: if the first text ends at
    // "oss119", the second starts at "oss120".
    int lineCount = 0;
    addLicenseText(licenseTextUri_, u"license.txt", lineCount);
    // The item's presence decides here, whatever its value.
    if (application()->getItem(u"enable_jobstatusmonitor"))
        addLicenseText(jobStatusMonitorLicenseUri_, u"license_jobstatusmonitor.txt", lineCount);
}

// Without a configured path there is no row at all. With a path but no readable version, the row
// appears with its label and an empty value.
void LicenseCoordinator::addCoreVersion(const std::u16string& key,
                                        const std::u16string& configurationKey,
                                        const std::u16string& section) {
    const std::u16string path =
        driverInfo_->getConfigFilePath(configurationKey.c_str(), section.c_str());
    if (path.empty())
        return;
    const std::unique_ptr<FileVersion> version = FileVersion::create(path);
    list_->addItem(key, getWording(settings(), u"about_" + key) + u"\t" +
                            (version ? version->getFileVersion() : std::u16string()));
}

void LicenseCoordinator::addLicenseText(const std::u16string& uri, const std::u16string& fileName,
                                        int& lineCount) {
    if (!storage_)
        return;
    // A resource URI names both the scope and the file. Anything else falls back to the given file
    // name under "gui/license".
    const ResourceLocation location = isResourceUri(uri)
                                          ? getResourceLocation(uri)
                                          : ResourceLocation{u"gui/license", fileName, {}};
    // There may be several contents for one name; they are listed one after the other, in the
    // order in which storage returns them.
    std::vector<Bytes> contents;
    storage_->readAllLayers(contents, location.scope, location.name);
    constexpr LONG margin = 22;
    const RECT bounds = list_->getBounds();
    // Lines are wrapped to the list's width less the margin: a list 300 wide wraps at 278. A list
    // no wider than the margin gets its lines unwrapped, since no positive width would be left.
    const LONG width = bounds.right - bounds.left;
    for (const Bytes& content : contents) {
        const std::u16string text = utf8ToWide(textUpToZero(content));
        for (const std::u16string& line : splitString(text, u"\n", true)) {
            const std::u16string wrapped =
                width > margin ? wrapTextToWidth(line, width - margin, list_->getWindow()) : line;
            // An empty line is kept where lines end as Windows ends them.
            if (line == u"\r")
                list_->addItem(u"oss" + toWideNumber(lineCount++), {});
            // Wrapping marks its breaks with line feeds, so a long line is split once more and
            // each piece becomes a row with its own key.
            for (const std::u16string& piece : splitString(wrapped, u"\n", true))
                list_->addItem(u"oss" + toWideNumber(lineCount++), piece);
        }
    }
}
