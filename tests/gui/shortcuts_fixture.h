#pragma once

#include "foundation/printer/driver_info.h"
#include "foundation/storage/local_storage.h"
#include "shortcut/shortcut_model.h"
#include "support/fake_device.h"
#include "support/fake_meta_data.h"
#include "support/fake_wordings.h"
#include "support/platform_test.h"
#include "window/application.h"

// A printer whose driver ships one shortcut, "f_eco", for three settings.
class ShortcutsTest : public PlatformTest {
protected:
    // One open property sheet, with what it keeps for itself.
    struct Sheet {
        explicit Sheet(ShortcutsTest& test, const std::u16string& kind = u"documentproperties");

        ShortcutCollection& shortcuts() { return *model->getShortcutCollection(); }
        ShortcutSelection& selection() { return *model->getShortcutSelection(); }
        // The present settings, stored under the name. Empty when they aren't.
        std::u16string registerAs(const std::u16string& name) {
            selection().checkModified();
            return selection().registerShortcut({{u"name", name}, {u"comment", u""}});
        }
        WideStrings names(BYTE groups = allShortcuts);

        std::unique_ptr<PrinterHandle> printer;
        std::shared_ptr<DriverInfo> driverInfo;
        std::shared_ptr<LocalStorage> storage;
        std::shared_ptr<Application> application;
        std::shared_ptr<ShortcutModel> model;
    };

    ShortcutsTest();
    ~ShortcutsTest() override;

    void set(const std::u16string& item, const std::u16string& value) {
        device.items[item].value = value;
    }
    std::u16string value(const std::u16string& item) { return device.items[item].value; }
    // Where files of the present user's shortcuts lie.
    std::u16string shortcutFolder();

    FakeDevice device;
    FakeWordings wordings;
    FakeMetaData settings{&device, &wordings};
    CriticalSection lock;
    std::u16string package;
};
