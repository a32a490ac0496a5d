/*
 * Checks the pictures built from a driver package: the machine with its options and trays, the
 * conditions that place them, the pointers to trays and the bitmap files underneath. PicturesTest
 * writes small packages of plain colours and opens them as local storage; MachineImage draws from
 * them on a canvas, where single pixels tell what lies where. Pink in a picture's corner marks
 * what is seen through. Conditions and pointers need no package and are tested directly.
 */
#include <gmock/gmock.h>
#include <platform/control.h>

#include "foundation/storage/local_storage.h"
#include "foundation/text/text_conversion.h"
#include "gui/picture_files.h"
#include "shortcut/pictures/machine_image.h"
#include "shortcut/pictures/machine_image/tray_pointer.h"
#include "support/platform_test.h"
#include "support/test_package.h"
#include "window/bitmap_files.h"

namespace {

using testing::ElementsAre;

class PicturesTest : public PlatformTest {
protected:
    std::shared_ptr<LocalStorage> openPackage(const std::string& name,
                                              const std::vector<TestPackageEntry>& files) {
        // The last argument is what follows the first dot of the name: m.miz gives miz. A name
        // without a dot would be passed whole, because npos + 1 wraps to 0.
        return LocalStorage::create(u"Driver", u"printer", writeTestPackage(name, files), {},
                                    utf8ToWide(name.substr(name.find('.') + 1)));
    }
};

TEST_F(PicturesTest, TheMachineStandsWithItsInstalledOptions) {
    const auto machines = openPackage(
        "m.miz",
        {{"modelinfo.json", R"({"modelinfo":[{"modelname":["M1","M2"],"modelgroup":"grp"}]})"},
         {"grp/bmpinfo/base.json",
          R"({"option_name":"base","machine_type":"base_machine","bmp_name":"base.bmp",
              "offset":[40,60],"trayinfo":[{"trayname":"tray1",
              "traysquare":{"lefttop":[42,60],"rightbottom":[58,76]},
              "outputarrow":{"position":[45,5],"direction":"up"}}]})"},
         {"grp/bmpinfo/inner.json",
          R"({"option_name":"inner","machine_type":"left_option","bmp_name":"inner.bmp",
              "offset":[0,10]})"},
         {"grp/bmpinfo/outer.json",
          R"({"option_name":"outer","machine_type":"left_option","bmp_name":"outer.bmp",
              "offset":[0,10],"inside_options":["inner"]})"},
         {"grp/bmpinfo/top.json",
          R"({"option_name":"top","machine_type":"common_option","bmp_name":"top.bmp",
              "position_list":[{"condition":"inner-on&outer-off","position":[70,0]},
                               {"condition":"inner-on","position":[80,0]}]})"},
         {"grp/bmpinfo/broken.json", "{"},
         {"grp/bmpdata/base.bmp", makePicture(100, 100, red, red)},
         {"grp/bmpdata/inner.bmp", makePicture(10, 20, green, pink)},
         {"grp/bmpdata/outer.bmp", makePicture(10, 20, blue, pink)},
         {"grp/bmpdata/top.bmp", makePicture(5, 5, green, pink)}});
    const auto session = openPackage(
        "s.cfz",
        {{"gui/img/machineimage_outputtray.bmp", makePicture(6, 6, blue, pink)},
         {"gui/img/machineimage_frontcover_inputtray.bmp", makePicture(6, 6, green, pink)}});
    platform::setMessageBoxHandler([](const platform::MessageBoxCall&) { return IDOK; });
    EXPECT_FALSE(MachineImage::create(session, machines, u"unknown")->isLoaded());
    const auto image = MachineImage::create(session, machines, u"M2");
    ASSERT_TRUE(image->isLoaded());
    EXPECT_EQ(image->getSize().cx, 100);

    const auto draw = [&](const MachineImage::Settings& settings,
                          const MachineImage::TrayRoles& roles) {
        auto canvas = std::make_unique<Canvas>(100, 100);
        image->draw(canvas->context(), settings, roles, true);
        return canvas;
    };
    // Left options stack leftwards from the base's x offset of 40. inner lies inside outer, so
    // with both on inner covers x 30 to 39 and outer moves on to 20 to 29; alone, outer takes 30
    // to 39 itself.
    const auto both = draw({{u"inner", u"on"}, {u"outer", u"on"}}, {});
    EXPECT_EQ(both->at(35, 10), green);
    EXPECT_EQ(both->at(25, 10), blue);
    // The base shows through the corner.
    EXPECT_EQ(both->at(30, 0), red);
    // The first condition asks for outer-off and fails here, so the second puts top at x 80. With
    // outer off both hold, and the earlier entry wins with x 70.
    EXPECT_EQ(both->at(82, 2), green);
    const auto outerAlone = draw({{u"outer", u"on"}}, {});
    EXPECT_EQ(outerAlone->at(35, 10), blue);
    EXPECT_EQ(outerAlone->at(25, 10), red);
    const auto conditional = draw({{u"inner", u"on"}, {u"outer", u"off"}}, {});
    EXPECT_EQ(conditional->at(72, 2), green);

    const auto trays =
        draw({}, {{u"tray1", {u"standard_inputtray", u"outputtray", u"frontcover_inputtray"}}});
    // The role standard_inputtray colours the tray's square, which starts at 42,60. The last check
    // leaves that role out and finds the base's red at the same point.
    EXPECT_EQ(trays->at(43, 61), RGB(61, 137, 246));
    // Turned by half: the corner that is seen through lies on the other side.
    EXPECT_EQ(trays->at(45, 5), blue);
    EXPECT_EQ(trays->at(50, 10), red);
    EXPECT_EQ(trays->at(35, 66), green);
    EXPECT_EQ(draw({}, {{u"tray1", {u"outputtray"}}})->at(43, 61), red);
}

TEST(ImageCondition, GroupsToTheRight) {
    const ImageCondition::Settings settings = {{u"A", u"x"}, {u"B", u"y"}};
    // Without brackets the right side is taken as a whole: A-z&B-y|A-x is A-z&(B-y|A-x), false and
    // true, thus false, where grouping to the left would give true. Malformed text, such as a lone
    // bracket, counts as false.
    const std::vector<std::pair<const WCHAR*, bool>> cases = {
        {u"A-x", true},          {u"A-X", false},     {u"A", false},
        {u"A - x", true},        {u"A-x&B-z", false}, {u"A-z|B-y", true},
        {u"A-z&B-y|A-x", false}, {u"(A-x)", true},    {u"(A-x|B-z)&B-y", true},
        {u"((A-x))", false},     {u"A-x-1", false},   {u"", false},
        {u"(", false},           {u")&(", false},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(ImageCondition(text).evaluate(settings), expected)
            << testing::PrintToString(text);
}

TEST(TrayPointers, EndOnTheSideThatFacesThem) {
    const RECT square{100, 100, 130, 130};
    const auto tip = [&](LONG x, LONG y, std::optional<TraySide> side = std::nullopt) {
        const POINT end = makeTrayPointer({x, y, x + 10, y + 10}, square, side).tip;
        return std::pair(end.x, end.y);
    };
    // The picture lies left of the square, so the tip is 10 inside the left edge, at 110, and
    // halfway down, (100 + 130) / 2 = 115. A given side overrides the position: Down ends 10 above
    // the lower edge, at 120.
    EXPECT_EQ(tip(50, 110), std::pair(110, 115));
    EXPECT_EQ(tip(150, 100), std::pair(120, 115));
    EXPECT_EQ(tip(110, 50), std::pair(115, 110));
    EXPECT_EQ(tip(50, 110, TraySide::Down), std::pair(115, 120));
}

TEST_F(PicturesTest, BitmapFilesMustHoldWhatTheyTell) {
    const std::string text = makePicture(5, 3, red, blue);
    const Bytes file(text.begin(), text.end());
    const WindowContext like(nullptr);
    const UniqueBitmap bitmap(createBitmapFromBmpFile(file, like, 0, 0));
    ASSERT_TRUE(bitmap);
    const Bytes rows = readBitmapRows(bitmap.get(), like);
    EXPECT_EQ(buildBmpFile(rows, 5, 3, 24), file);
    // A file cut short is refused even where its headers, 54 bytes in this format, are whole and
    // only pixel rows are missing.
    for (std::size_t size = 0; size < file.size(); size += 7)
        EXPECT_FALSE(getBitmapInfoHeader(Bytes(file.begin(), file.begin() + size))) << size;
    Bytes negative = file;
    // Byte 25 is the highest byte of biHeight. With 0x80 there the height turns negative and far
    // larger than the three rows in the file.
    negative[25] = 0x80;
    EXPECT_EQ(createBitmapFromBmpFile(negative, like, 0, 0), nullptr);
}

}  // namespace
