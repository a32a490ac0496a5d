#include "window/help_viewer.h"

#include <htmlhelp.h>
#include <shlwapi.h>
#include <windows.h>

#include "foundation/capabilities/lang_db_if.h"
#include "foundation/capabilities/meta_data_if.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/text/strings.h"

namespace {

constexpr const WCHAR* pagesScope = u"gui/help";
constexpr const WCHAR* pagesName = u"help";

}  // namespace

HelpViewer::HelpViewer(HMODULE module, CriticalSection* lock, PrinterHandle* printer,
                       MetaDataIF* settings, std::shared_ptr<LocalStorage> storage, HWND owner)
    : module_(module),
      package_(lock, module, printer, getPackageFileName(module, PackageKind::PluginRepository),
               u"dlz"),
      settings_(settings),
      storage_(std::move(storage)),
      owner_(owner) {}

bool HelpViewer::showTopic(const std::u16string& topic, bool wildcards) {
    // A page for all topics isn't one for a missing child screen.
    if (topic.empty() || !settings_ || !settings_->getLangDB())
        return false;
    const std::u16string page = findPage(topic, wildcards);
    if (page.empty())
        return false;
    const std::u16string file = findHelpFile();
    if (!file.empty())
        HtmlHelpW(owner_, (file + u"::" + page).c_str(), HH_DISPLAY_TOPIC, 0);
    return true;
}

void HelpViewer::showScreenHelp(const std::u16string& screen, const std::u16string& childScreen) {
    showTopic(childScreen, false) || showTopic(screen, false) || showTopic(childScreen, true) ||
        showTopic(screen, true);
}

void HelpViewer::showContextHelp(const std::u16string& screen, const std::u16string& component) {
    const std::u16string qualified = screen + u'_' + component;
    showTopic(qualified, false) || showTopic(component, false) || showTopic(qualified, true) ||
        showTopic(component, true);
}

std::u16string HelpViewer::findPage(const std::u16string& topic, bool wildcards) {
    if (!storage_)
        return {};
    const auto pageOf = [this](const std::u16string& name) {
        return getDocumentString(*storage_, pagesScope, pagesName, u".%", {name});
    };
    std::u16string page = pageOf(topic);
    if (!page.empty() || !wildcards)
        return page;
    // The longest key is the nearest one: the document's own order is lost.
    std::u16string nearest;
    for (const std::u16string& name : storage_->getMemberNames(pagesScope, pagesName, u"")) {
        if (name.size() > nearest.size() && name.find(u'*') != std::u16string::npos &&
            PathMatchSpecW(topic.c_str(), name.c_str()))
            nearest = name;
    }
    return nearest.empty() ? nearest : pageOf(nearest);
}

// In the user's language, else in the driver's default one.
std::u16string HelpViewer::findHelpFile() {
    LangDBIF* wordings = settings_->getLangDB();
    const std::u16string baseName =
        truncateAtAnyOf(readIniString(module_, u"UICore_DllName", u"ui_scope"), u".");
    for (const WCHAR* language : {wordings->getLanguage(), wordings->getDefaultLanguage()}) {
        if (!language || !*language)
            continue;
        const std::u16string fileName = std::u16string(language) + u".chm";
        const std::u16string path = package_.extract(u"help", fileName, baseName + u'_' + fileName);
        if (!path.empty())
            return path;
    }
    return {};
}

bool isHighContrast() {
    HIGHCONTRASTW contrast{};
    contrast.cbSize = sizeof contrast;
    return SystemParametersInfoW(SPI_GETHIGHCONTRAST, sizeof contrast, &contrast, 0) &&
           (contrast.dwFlags & HCF_HIGHCONTRASTON) != 0;
}
