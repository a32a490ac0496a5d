#include <gmock/gmock.h>

#include "foundation/storage/ini_configuration.h"
#include "gui/picture_files.h"
#include "gui/shortcuts_fixture.h"
#include "shortcut/pictures/painter_plugin.h"
#include "shortcut/shortcut_icon_image.h"
#include "window/module_instance.h"

namespace {

const std::u16string painter = u"lumbex_painter.dll";
const std::u16string items = u"local:gui/preview.json";

class ShortcutPicturesTest : public ShortcutsTest {
protected:
    // The driver's package lies beside the module.
    ShortcutPicturesTest()
        : module_(LoadLibraryW((getModuleFolder(nullptr) + u"lumbexug.dll").c_str())) {
        setModuleInstance(module_);
    }
    ~ShortcutPicturesTest() override {
        setModuleInstance(nullptr);
        FreeLibrary(module_);
    }

    std::shared_ptr<ShortcutIconImage> openPictures(Sheet& sheet, int size = 32) {
        return ShortcutIconImage::create(u"list", &lock, sheet.printer.get(), sheet.application,
                                         nullptr, sheet.model, sheet.storage, items, painter, size);
    }
    static Bytes pictureOf(Sheet& sheet, const std::u16string& id) {
        Bytes file;
        sheet.storage->readData(file, u"gui/img", u"list_" + id + u".bmp", StorageLayer::User);
        return file;
    }

private:
    HMODULE module_;
};

TEST_F(ShortcutPicturesTest, AreDrawnOnceAndAgainWhenWhatTheyShowChanged) {
    device.addText(u"printer_colorspec", u"colour");
    set(u"duplex", u"on");
    std::u16string id;
    Bytes eco;
    {
        Sheet sheet(*this);
        id = sheet.registerAs(u"A");
        const auto pictures = openPictures(sheet);
        EXPECT_TRUE(pictures->load(u"f_eco"));
        EXPECT_TRUE(pictures->load(u"default"));
        EXPECT_TRUE(pictures->load(id));
        EXPECT_FALSE(pictures->load(u"untitled"));
        eco = pictureOf(sheet, u"f_eco");
        const std::optional<BITMAPINFOHEADER> header = getBitmapInfoHeader(eco);
        ASSERT_TRUE(header);
        EXPECT_EQ(header->biWidth, 32);
        EXPECT_NE(eco, pictureOf(sheet, u"default"));
        // The marker of a personal shortcut is in the upper right corner.
        const WindowContext like(nullptr);
        const UniqueBitmap own(createBitmapFromBmpFile(pictureOf(sheet, id), like, 0, 0));
        EXPECT_EQ(GetPixel(BitmapContext(like, own.get()), 31, 0), RGB(1, 2, 3));
    }
    const Bytes changed = {1, 2, 3};
    {
        Sheet sheet(*this);
        sheet.storage->writeData(changed, u"gui/img", u"list_f_eco.bmp");
        EXPECT_TRUE(openPictures(sheet)->load(u"f_eco"));
        EXPECT_EQ(pictureOf(sheet, u"f_eco"), changed);
    }
    device.model = u"Other";
    Sheet sheet(*this);
    EXPECT_TRUE(openPictures(sheet)->load(u"f_eco"));
    EXPECT_EQ(pictureOf(sheet, u"f_eco"), eco);
}

TEST_F(ShortcutPicturesTest, ThePainterTellsWhatItNeeds) {
    Sheet sheet(*this);
    const auto create = [&](const std::u16string& name) {
        return PainterPlugin::create(&lock, getModuleInstance(), sheet.printer.get(), sheet.storage,
                                     items, name);
    };
    EXPECT_EQ(create(u"missing.dll"), nullptr);
    const auto plugin = create(painter);
    ASSERT_TRUE(plugin);
    EXPECT_THAT(plugin->itemList(), testing::ElementsAre(u"duplex", u"colour"));
    EXPECT_THAT(plugin->eraseTriggerList(), testing::ElementsAre(u"duplex"));
    const Canvas canvas(64, 64);
    EXPECT_FALSE(plugin->paint({{u"duplex", u""}}, canvas.context()));
    EXPECT_TRUE(plugin->paint({{u"duplex", u"off"}}, canvas.context()));
}

}  // namespace
