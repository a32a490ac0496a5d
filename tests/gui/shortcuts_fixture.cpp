/*
 * Sets up a printer, a driver package with one factory shortcut and a fake device holding the
 * present settings. A Sheet opens that printer and builds its own storage, application and model
 * on it, while the settings, the lock and the package belong to the fixture and are shared.
 */
#include "gui/shortcuts_fixture.h"

#include "gui/picture_files.h"
#include "support/test_package.h"
#include "support/test_printer.h"

ShortcutsTest::ShortcutsTest() {
    addTestPrinter(u"Printer");
    const auto printer = PrinterHandle::create(u"Printer", 1, 0);
    // The printer has to exist before this is stored. Sheets give the same "office" to their
    // storage.
    PrinterDataStore(printer.get(), nullptr)
        .setStringValue(u"PrinterDirectoryName", u"office", u"common_scope");
    package = writeTestPackage(
        "package.cfz",
        {{"gui/shortcut/shortcut_settings.json",
          R"({"features":["colour","copies","duplex"],"factory_shortcuts":["f_eco"]})"},
         {"gui/main/fixed_settings.json", R"({"private_features":["badge"]})"},
         {"gui/shortcut/f_eco.json",
          R"({"name_id":"eco","settings":{"duplex":"on","colour":"grey","width_inch":"850"}})"},
         {"gui/preview.json",
          R"({"itemlist":["duplex","colour","watermark"],"eracetriggerlist":["duplex"]})"},
         {"gui/img/shortcuttype_personal_s.bmp",
          makePicture(8, 8, RGB(1, 2, 3), RGB(255, 0, 255))}});
    device.addPickOne(u"duplex", {u"off", u"on"});
    device.addPickOne(u"colour", {u"full", u"grey"});
    device.addText(u"copies", u"1");
    device.addText(u"shortcut_current", u"default");
}

ShortcutsTest::~ShortcutsTest() {
    // Sheets made in a test's body are gone by now, so the count must be back at 0.
    EXPECT_EQ(device.lent, 0);
}

// Members are built in the order the struct declares them, and that order matters: the driver info
// needs the printer, the storage the driver's name, and the model all of these.
ShortcutsTest::Sheet::Sheet(ShortcutsTest& test, const std::u16string& kind)
    : printer(PrinterHandle::create(u"Printer", 0, 0)),
      driverInfo(DriverInfo::create(&test.lock, nullptr, printer.get())),
      storage(
          LocalStorage::create(driverInfo->getDriverName(), u"office", test.package, {}, u"cfz")),
      application(Application::create(&test.settings, driverInfo, nullptr, nullptr)),
      model(ShortcutModel::create(application, storage, &test.settings, driverInfo, kind)) {}

WideStrings ShortcutsTest::Sheet::names(BYTE groups) {
    WideStrings names;
    for (const std::u16string& id : shortcuts().ids(groups))
        names.push_back(model->shortcutText(shortcuts().find(id).get(), u"name"));
    return names;
}

std::u16string ShortcutsTest::shortcutFolder() {
    // A sheet made just for this call tells the folder.
    return Sheet(*this).storage->getDataFolder() + u"gui\\shortcut\\";
}
