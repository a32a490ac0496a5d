/*
 * Tests the small pictures of shortcuts and the painter library that draws them. ShortcutIconImage
 * keeps each picture as a bitmap file in the storage's user layer and draws it again when
 * something it depends on has changed; the tests provoke this through the model, the recorded
 * painter and the language. PainterPlugin is also called directly with values given by hand, and
 * the canvas is then searched for what was painted. The fixture sets the driver's module before a
 * test opens a Sheet, because the package is found beside it.
 */
#include <libloaderapi.h>

#include <gmock/gmock.h>

#include "foundation/json/json_path.h"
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
        // The instance is withdrawn before the library is freed, so that getModuleInstance()
        // doesn't hand out a module that is no longer loaded.
        setModuleInstance(nullptr);
        FreeLibrary(module_);
    }

    std::shared_ptr<ShortcutIconImage> openPictures(Sheet& sheet, int size = 32) {
        return ShortcutIconImage::create(u"list", &lock, sheet.printer.get(), sheet.application,
                                         nullptr, sheet.model, sheet.storage, items, painter, size);
    }
    static Bytes pictureOf(Sheet& sheet, const std::u16string& id) {
        Bytes file;
        // The prefix list_ comes from the name given in openPictures(). Asking for the user layer
        // makes sure that the file is one that was written for this user and not one from the
        // package.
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
        // Each Sheet has a block of its own, so that the next one has to rely on what was written
        // to storage.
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
        // The picture is 32 wide, so column 31 is its last.
        EXPECT_EQ(GetPixel(BitmapContext(like, own.get()), 31, 0), RGB(1, 2, 3));
    }
    // Three bytes that are no bitmap serve as a marker. If load() leaves them, the stored file was
    // taken as current; if eco's bytes are back, the picture was drawn again.
    const Bytes changed = {1, 2, 3};
    {
        Sheet sheet(*this);
        sheet.storage->writeData(changed, u"gui/img", u"list_f_eco.bmp");
        EXPECT_TRUE(openPictures(sheet)->load(u"f_eco"));
        EXPECT_EQ(pictureOf(sheet, u"f_eco"), changed);
    }
    // The marker is put back after the check, so the next call can again tell a new drawing from
    // an old file. The result equals eco each time, because the shortcut's own settings stay the
    // same.
    const auto expectDrawnAgain = [&] {
        Sheet sheet(*this);
        EXPECT_TRUE(openPictures(sheet)->load(u"f_eco"));
        EXPECT_EQ(pictureOf(sheet, u"f_eco"), eco);
        sheet.storage->writeData(changed, u"gui/img", u"list_f_eco.bmp");
    };
    device.model = u"Other";
    expectDrawnAgain();
    {
        // As if an older driver had drawn them.
        Sheet sheet(*this);
        // The painter that made the pictures is recorded beside them. A different value must make
        // them outdated, even though model and settings are unchanged since the last drawing.
        setJsonString(*sheet.storage->getDocument(u"gui/shortcut", u"img_properties"), u".painter",
                      u"dlz20200101000000");
        sheet.storage->saveDocument(u"gui/shortcut", u"img_properties", false);
    }
    expectDrawnAgain();
}

TEST_F(ShortcutPicturesTest, ShowTheWatermarkInTheUsersLanguage) {
    device.addText(u"printer_colorspec", u"colour");
    device.addPickOne(u"watermark", {u"draft"});
    // A set drops equal pictures. If the second round took the file of the first instead of
    // drawing again, one picture would remain and not two.
    std::set<Bytes> pictures;
    for (const auto& [language, word] : {std::pair{u"german", u"Entwurf"}, {u"japanese", u"|"}}) {
        wordings.language = language;
        wordings.texts[u"watermark_draft"] = word;
        Sheet sheet(*this);
        EXPECT_TRUE(openPictures(sheet)->load(u"default"));
        pictures.insert(pictureOf(sheet, u"default"));
    }
    EXPECT_EQ(pictures.size(), 2u);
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
    EXPECT_THAT(plugin->itemList(), testing::ElementsAre(u"duplex", u"colour", u"watermark"));
    EXPECT_THAT(plugin->eraseTriggerList(), testing::ElementsAre(u"duplex"));
    const Canvas canvas(64, 64);
    // An empty value gives the painter nothing to draw, so paint() returns false. A single feature
    // with a known value is enough for it to succeed.
    EXPECT_FALSE(plugin->paint({{u"duplex", u""}}, canvas.context()));
    EXPECT_TRUE(plugin->paint({{u"duplex", u"off"}}, canvas.context()));
}

// Which side of the picture shows the leaf that was turned, and whether the sheet lies across.
TEST_F(ShortcutPicturesTest, TheSheetLiesAsItIsPrintedAndTurned) {
    Sheet sheet(*this);
    const auto plugin = PainterPlugin::create(&lock, getModuleInstance(), sheet.printer.get(),
                                              sheet.storage, items, painter);
    ASSERT_TRUE(plugin);
    const PainterPlugin::Values landscape{{u"orientation", u"landscape"}};
    const PainterPlugin::Values longEdge{{u"duplex", u"longedgeleftortop"}};
    const PainterPlugin::Values shortEdge{{u"duplex", u"shortedgetoporleft"}};
    const PainterPlugin::Values twoPages{{u"layout", u"2pagespersheet"}};
    const PainterPlugin::Values booklet{{u"booklet", u"booklet"}};
    const PainterPlugin::Values narrow{{u"documentsize_x", u"90"}, {u"documentsize_y", u"600"}};
    using Settings = std::vector<PainterPlugin::Values>;
    enum Side { None, Left, Top };
    // Landscape and two pages per sheet each turn the sheet, and together they cancel out.
    // longEdge alone is upright with the leaf at the left; either of the two makes it wide with
    // the leaf at the top; both bring back the first result. A booklet lies across from the start,
    // and landscape sets it upright.
    const std::tuple<Settings, bool, Side> cases[] = {
        {{longEdge}, false, Left},
        {{shortEdge}, false, Top},
        {{longEdge, landscape}, true, Top},
        {{shortEdge, landscape}, true, Left},
        {{longEdge, twoPages}, true, Top},
        {{longEdge, twoPages, landscape}, false, Left},
        {{landscape, {{u"duplex", u"opentoleft"}}}, true, Left},
        {{booklet}, true, None},
        {{booklet, landscape}, false, None},
        {{narrow, landscape}, true, None},
    };
    constexpr int size = 120;
    for (const auto& [settings, isWide, turnedLeaf] : cases) {
        PainterPlugin::Values values;
        for (const PainterPlugin::Values& some : settings)
            values.insert(some.begin(), some.end());
        SCOPED_TRACE(testing::PrintToString(values));
        const Canvas canvas(size, size);
        EXPECT_TRUE(plugin->paint(values, canvas.context()));
        // Starts inside out, so that the first painted pixel sets all four edges. right and bottom
        // are one past the last painted pixel, which makes right - left the width.
        RECT drawn{size, size, 0, 0};
        std::set<COLORREF> colours;
        for (int y = 0; y < size; ++y) {
            for (int x = 0; x < size; ++x) {
                if (canvas.at(x, y) == RGB(255, 255, 255))
                    continue;
                colours.insert(canvas.at(x, y));
                drawn = {std::min<LONG>(drawn.left, x), std::min<LONG>(drawn.top, y),
                         std::max<LONG>(drawn.right, x + 1), std::max<LONG>(drawn.bottom, y + 1)};
            }
        }
        EXPECT_EQ(drawn.right - drawn.left > drawn.bottom - drawn.top, isWide);
        // The sheet itself is in the middle.
        const LONG beyondLeft = size - drawn.right - drawn.left;
        // Like beyondLeft, this is the far margin less the near one. A centred sheet gives about
        // 0, while a leaf standing out makes the near margin smaller: with left 20 and right 90,
        // beyondLeft is 120 - 90 - 20 = 10. Up to 2 pixels are tolerated as a sheet without a
        // leaf.
        const LONG beyondTop = size - drawn.bottom - drawn.top;
        EXPECT_EQ(beyondLeft > 2 ? Left : beyondTop > 2 ? Top : None, turnedLeaf);
        // The page has a picture of three colours.
        EXPECT_GE(colours.size(), 5u);
    }
}

}  // namespace
