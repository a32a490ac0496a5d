/*
 * Shows the settings through a separate user interface library whose name comes from the module's
 * configuration. Its functions are looked up by name at each use, and a missing one makes that
 * step fail quietly. CreateProperty delivers the pages and a session, which AutoConfig needs and
 * the destructor gives back.
 */
#include "entry/sheets/gui.h"

#include "foundation/capabilities/feature_values.h"
#include "foundation/storage/ini_configuration.h"

namespace {

// The library calls this plain function with the delegate that it was given; a null delegate is
// allowed and ignored.
void guiCallback(LiteDelegateIF* delegate, BOOL applied) {
    if (delegate)
        delegate->invoke(applied != FALSE);
}

}  // namespace

std::unique_ptr<Gui> Gui::create(const PrinterEnvironment& environment, MetaDataIF* settings,
                                 LiteDelegateIF* delegate) {
    if (!environment.module || !environment.printer || !settings)
        return nullptr;
    const std::u16string path = readConfigFilePath(environment.module, u"GUI_DllName", u"ui_scope");
    auto library = DllFile::create(path.c_str(), false);
    return library
               ? std::unique_ptr<Gui>(new Gui(environment, settings, delegate, std::move(library)))
               : nullptr;
}

// Runs while library_ is still loaded, as members are destroyed after this body; the session must
// be given back to the library that made it.
Gui::~Gui() {
    const auto destroy = library_->function<decltype(&DestroyProperty)>("DestroyProperty");
    if (session_ && destroy)
        destroy(session_);
}

bool Gui::show(BOOL deviceSheet, HANDLE sheet, PFNCOMPROPSHEET sheetFunction) {
    const bool shown = addPages(deviceSheet, sheet, sheetFunction);
    // Pages are added first in either case, because that sets the session that autoConfigure
    // needs. On a device sheet with automatic configuration its result replaces that of adding the
    // pages.
    return deviceSheet == TRUE && isAutoConfigWanted() ? autoConfigure() : shown;
}

bool Gui::addPages(BOOL deviceSheet, HANDLE sheet, PFNCOMPROPSHEET sheetFunction) {
    const auto create = library_->function<decltype(&CreateProperty)>("CreateProperty");
    if (!create || !sheet || !sheetFunction)
        return false;
    DWORD count = 0;
    DWORD start = 0;
    GuiObjects_S* session = nullptr;
    HPROPSHEETPAGE* const pages =
        create(settings_, deviceSheet != FALSE, environment_.printer, environment_.lock,
               guiCallback, delegate_, &count, &start, &session);
    if (!pages)
        return false;
    session_ = session;
    LONG_PTR added = 0;
    for (DWORD i = 0; i < count; ++i) {
        added =
            sheetFunction(sheet, CPSFUNC_ADD_HPROPSHEETPAGE, reinterpret_cast<LPARAM>(pages[i]), 0);
        // The start page is named by the handle that adding it returned, so it has to be added
        // before it is chosen.
        if (i == start)
            added = sheetFunction(sheet, CPSFUNC_SET_HSTARTPAGE, added, 0);
    }
    return added != 0;
}

bool Gui::isAutoConfigWanted() {
    CapsDBIF* const capsDB = settings_->getCapsDB();
    // Wanted unless the first item is off and the second isn't on: off with on still configures,
    // off with off doesn't.
    return getItemCurrentValueString(capsDB, u"updatewithbidi_devprop") != u"off" ||
           getItemCurrentValueString(capsDB, u"updatewithbidi_enableuser") == u"on";
}

bool Gui::autoConfigure() {
    const auto configure = library_->function<decltype(&AutoConfig)>("AutoConfig");
    if (!session_ || !configure)
        return false;
    configure(settings_, session_, guiCallback, delegate_);
    return true;
}
