/*
 * Shows pictures and a film from a package written for the test and tells by the colour of a pixel
 * which file was drawn. LocalStorage opens the package, the components look up their pictures in
 * it by name and state, and the tests compare the middle of the window with red or blue. Clicks on
 * buttons and icons are followed to the coordinator or to the control behind them. ItemImageHolder
 * is asked directly, as it gives indexes rather than a window.
 */
#include <commctrl.h>
#include <gmock/gmock.h>
#include <platform/control.h>
#include <winerror.h>

#include "control_fixture.h"
#include "foundation/files/locked_files.h"
#include "foundation/storage/local_storage.h"
#include "gui/picture_files.h"
#include "support/film.h"
#include "support/test_package.h"
#include "window/controls/buttons/image_push_button_component.h"
#include "window/controls/items/item_image_holder.h"
#include "window/controls/pictures/animation_component.h"
#include "window/controls/pictures/balloon_icon_component.h"
#include "window/controls/pictures/toggle_icon_component.h"
#include "window/controls/values/list_value_accessors.h"

using namespace platform;

namespace {

constexpr ComponentPlacement place{10, 10, 20, 20, 0, {}};
// Twenty pixels wide and high; what has the colour of the first pixel is seen through.
std::string picture(COLORREF colour) {
    return makePicture(20, 20, colour, green);
}

// u"on" is red and has blue pictures for the mirrored and the disabled state, so that a change of
// colour proves the choice. u"off" and u"duplex_on" have no such variants and show what happens
// without them.
class PictureTest : public ControlTest {
protected:
    std::shared_ptr<LocalStorage> storage = LocalStorage::create(
        u"Driver", u"printer",
        writeTestPackage("pictures.cfz", {{"gui/img/on.bmp", picture(red)},
                                          {"gui/img/on_reverse.bmp", picture(blue)},
                                          {"gui/img/on_disabled.bmp", picture(blue)},
                                          {"gui/img/off.bmp", picture(blue)},
                                          {"gui/img/duplex_on.bmp", picture(red)},
                                          {"gui/img/balloon.bmp", picture(red)},
                                          {"gui/movie/feeder.avi", makeFilm()}}),
        {}, u"cfz");

    // Painting follows later than the call that made it necessary, so waiting messages are handled
    // before the pixel is read. The middle shows the picture even where the control is larger, as
    // with the buttons of 40 pixels.
    COLORREF middleOf(const std::shared_ptr<GuiComponent>& component) {
        letWindowsWork();
        RECT area;
        GetClientRect(component->getWindow(), &area);
        return pixelOf(component->getWindow(), {area.right / 2, area.bottom / 2});
    }
};

}  // namespace

TEST_F(PictureTest, aBoxShowsItsImageMirroredAndScaled) {
    // The last argument asks for scaling and is true just where the size differs from the 20
    // pixels of the picture.
    const auto make = [&](const WCHAR* image, bool rightToLeft, LONG size) {
        return add(ImageBoxComponent::createWithImage(u"box", {10, 10, size, size, 0, {}}, window,
                                                      pool, &settings, storage, image, true,
                                                      rightToLeft, size != 20));
    };
    show();
    auto box = make(u"on", false, 20);
    EXPECT_EQ(middleOf(box), red);
    // The corner has the see-through colour, so the green of the file must not appear there.
    EXPECT_NE(pixelOf(box->getWindow(), {0, 0}), green);
    // The boxes share one corner of the window; the former one would otherwise lie over or under
    // the next.
    box->hide();
    box = make(u"on", true, 20);
    EXPECT_EQ(middleOf(box), blue);
    box->hide();
    // u"off" has no mirrored picture, so the plain one is used. The point 70, 70 lies far outside
    // the picture's own 20 pixels and is blue just because it was scaled to 80.
    box = make(u"off", true, 80);
    EXPECT_EQ(pixelOf(box->getWindow(), {70, 70}), blue);
    box->hide();
    // Without settings no box is made, and the caller gets null.
    EXPECT_EQ(ImageBoxComponent::createWithImage(u"box", place, window, pool, nullptr, storage,
                                                 u"on", true, false, false),
              nullptr);
}

TEST_F(PictureTest, aCoordinatorDrawsWhileTheBoxIsPainted) {
    const auto box = add(ImageBoxComponent::create(u"box", place, window, coordinator, pool,
                                                   &settings, storage, false, false));
    std::u16string value = u"on";
    // The box asks its coordinator while it paints, and the drawing is done in that call. As value
    // is held by reference, a new text shows up with the next painting.
    coordinator->whenUpdated = [&] { box->drawImage(value, u"", 0, 0); };
    show();
    EXPECT_EQ(middleOf(box), red);
    value = u"off";
    // Changing value alone draws nothing; the box must be painted again for the coordinator to be
    // asked.
    InvalidateRect(box->getWindow(), nullptr, TRUE);
    EXPECT_EQ(middleOf(box), blue);
    // Once painting is over there is no device context, and drawImage() refuses with false instead
    // of drawing.
    EXPECT_EQ(box->getDrawingDC(), nullptr);
    EXPECT_FALSE(box->drawImage(value, u"", 0, 0));
}

TEST_F(PictureTest, aButtonHasAPictureForItsStates) {
    const ComponentPlacement large{10, 10, 40, 40, 0, {}};
    const auto button = add(ImagePushButtonComponent::create(
        u"button", large, window, coordinator, pool, &settings, storage, u"on", noControlId));
    const auto other = add(ImagePushButtonComponent::create(u"button", {60, 10, 40, 40, 0, {}},
                                                            window, coordinator, pool, &settings,
                                                            storage, u"duplex_on", noControlId));
    show();
    EXPECT_EQ(middleOf(button), red);
    // The first button changes to u"on_disabled", which is blue. The other has no such picture and
    // keeps its red one.
    button->disable();
    other->disable();
    EXPECT_EQ(middleOf(button), blue);
    EXPECT_EQ(middleOf(other), red);
    button->enable();
    click(button->getWindow());
    EXPECT_EQ(coordinator->takeUpdates(), 1);

    // The window is turned right to left before the third button is made, and that button takes
    // u"on_reverse". The first one is enabled again and red by then, so blue can't come from it.
    SetWindowLongPtrW(window, GWL_EXSTYLE,
                      GetWindowLongPtrW(window, GWL_EXSTYLE) | WS_EX_LAYOUTRTL);
    const auto mirrored = add(ImagePushButtonComponent::create(
        u"button", large, window, coordinator, pool, &settings, storage, u"on", noControlId));
    EXPECT_EQ(middleOf(mirrored), blue);
}

TEST_F(PictureTest, aClickOnAToggleIconChoosesTheNextValue) {
    const auto button = add(TwoStateButtonComponent::create(u"duplex", {10, 50, 100, 20, 0, {}},
                                                            window, coordinator, pool, &settings));
    // The icon has no value of its own: it reads and sets the button's through the accessor. With
    // two values, the second click leads back to the first.
    const auto icon = add(ToggleIconComponent::create(
        u"icon", place, window, coordinator, pool, &settings, storage,
        std::make_shared<TwoStateButtonValueAccessor>(button, u"", u""), true));
    show();
    click(icon->getWindow());
    EXPECT_TRUE(button->isChecked());
    click(icon->getWindow());
    EXPECT_FALSE(button->isChecked());
    icon->disable();
    click(icon->getWindow());
    EXPECT_FALSE(button->isChecked());
}

TEST_F(PictureTest, aBalloonIsSeenWhileItsControlIsDisabled) {
    const auto anchor = add(TwoStateButtonComponent::create(u"duplex", {40, 10, 100, 20, 0, {}},
                                                            window, coordinator, pool, &settings));
    const auto make = [&](bool isExplicit) {
        return add(BalloonIconComponent::create(u"balloon", place, window, coordinator, pool,
                                                &settings, storage, isExplicit));
    };
    const auto balloon = make(false);
    show();
    // A balloon that isn't explicit follows the reverse of its state: enabled it is hidden,
    // disabled it is seen. It still takes clicks then and reports them.
    balloon->enable();
    EXPECT_TRUE(balloon->isHidden());
    balloon->disable();
    EXPECT_EQ(middleOf(balloon), red);
    click(balloon->getWindow());
    EXPECT_EQ(coordinator->takeUpdates(), 1);
    balloon->attachTo(anchor);
    anchor->setSize(100, 61);
    // The balloon is centred on its control and follows a change of size. The control reaches from
    // 10 to 71, the balloon is 20 high: (10 + 71 - 20) / 2 gives 30 in whole numbers.
    EXPECT_EQ(balloon->getBounds().top, (10 + 10 + 61 - 20) / 2);
    // With true, disabling hides the balloon instead of showing it.
    balloon->disable(true);
    EXPECT_TRUE(balloon->isHidden());

    // An explicit balloon is governed by hideIcon() and showIcon(); disabling it doesn't bring it
    // out.
    const auto controlled = make(true);
    controlled->hideIcon();
    controlled->disable();
    EXPECT_TRUE(controlled->isHidden());
    controlled->showIcon();
    controlled->enable();
    EXPECT_TRUE(controlled->isEnabled());
}

TEST_F(PictureTest, entriesFindTheirPictures) {
    ItemImageHolder images;
    // Without a storage to look in, there is no picture for an entry.
    EXPECT_EQ(images.getImageIndex(u"duplex", u"on", false, false), ItemImageHolder::noImage);
    images.setLocalStorage(storage);
    images.attachWindow(window);
    // The two names are joined with an underscore, here to u"duplex_on". Indexes are given in the
    // order in which pictures are first needed, beginning with 0.
    const int normal = images.getImageIndex(u"duplex", u"on", false, false);
    EXPECT_EQ(normal, 0);
    // There is no picture of its own.
    EXPECT_EQ(images.getImageIndex(u"duplex", u"on", true, false), normal);
    EXPECT_EQ(images.getImageIndex(u"on", u"", true, false), 1);
    // There is no picture u"shared_x", so the last argument names the one to take instead. Without
    // such a name the answer is noImage.
    EXPECT_EQ(images.getImageIndex(u"shared", u"x", false, false, u"off"), 2);
    EXPECT_EQ(images.getImageIndex(u"none", u"", true, false), ItemImageHolder::noImage);
    EXPECT_EQ(images.getIconSize()->cx, 20);
    // A reset drops the pictures and fixes a new size. Indexes begin with 0 again, so those handed
    // out before are no longer valid.
    images.reset(10, 10);
    EXPECT_EQ(images.getImageIndex(u"off", u"", false, false), 0);
    EXPECT_EQ(images.getIconSize()->cx, 10);
}

// Before version 6 of the system's controls, the button is drawn from its frame to its focus.
TEST_F(PictureTest, aButtonDrawsItselfWhereThereAreNoThemes) {
    // The plus sign turns the lambda into a plain function pointer, which the cast to FARPROC
    // needs.
    const auto getVersion = +[](DLLVERSIONINFO* version) -> HRESULT {
        version->dwMajorVersion = 5;
        return S_OK;
    };
    // The version has to be in place before the button is made, as the button's style depends on
    // it.
    setModuleExports(u"comctl32.dll", {{"DllGetVersion", reinterpret_cast<FARPROC>(getVersion)}});
    const auto button = add(ImagePushButtonComponent::create(u"button", {10, 10, 40, 40, 0, {}},
                                                             window, coordinator, pool, &settings,
                                                             storage, u"on", noControlId));
    show();
    EXPECT_EQ(middleOf(button), red);
    // The button's type is a number in the low bits of the style, not a flag, so it is masked out
    // and compared as a whole.
    EXPECT_EQ(GetWindowLongPtrW(button->getWindow(), GWL_STYLE) & BS_TYPEMASK, BS_OWNERDRAW);
    // The made-up version would otherwise stay for the tests that follow.
    setModuleExports(u"comctl32.dll", {});
}

TEST_F(PictureTest, aFilmIsCopiedForAllUsersAndPlayed) {
    // The copy has the film's name without an extension.
    const std::u16string copy = storage->getCommonDataFolder() + u"feeder";
    {
        const auto film = add(AnimationComponent::create(u"film", place, window, pool, &settings,
                                                         storage, u"feeder", 0));
        show();
        // The film runs on, so that either of its colours may be showing at the moment of the
        // look.
        EXPECT_THAT(middleOf(film), testing::AnyOf(RGB(255, 0, 0), RGB(0, 0, 255)));
    }
    EXPECT_TRUE(fileExistsLocked(copy));
    // A name that leads out of the folder finds no film, although u"feeder" is in the package, and
    // the component stays without a window.
    const auto missing = add(AnimationComponent::create(u"film", place, window, pool, &settings,
                                                        storage, u"..\\feeder", 0));
    EXPECT_FALSE(missing->getWindow());
}
