/*
 * Types into edit fields as a user would and checks which characters are let in, how validate()
 * judges the text and what stands in the field after it is left or committed. EditBoxComponent is
 * tested for character types, lengths and forbidden values; the fields for confirmations,
 * addresses, page ranges and numbers add rules of their own. Lengths and ranges are set before
 * typing, as they decide what is kept. Counts taken from the coordinator show which changes are
 * reported.
 */
#include <platform/control.h>

#include "control_fixture.h"
#include "window/controls/text/confirmation_edit_box_component.h"
#include "window/controls/text/deviceaddress_edit_box_component.h"
#include "window/controls/text/email_edit_box_component.h"
#include "window/controls/text/range_edit_box_component.h"
#include "window/controls/text/up_down_box_component.h"

using namespace platform;

namespace {

constexpr ComponentPlacement place{10, 10, 200, 22, 0, {}};
constexpr ComponentPlacement below{10, 40, 200, 22, 0, {}};

class TextFieldTest : public ControlTest {
protected:
    std::shared_ptr<EditBoxComponent> addField(DWORD longest = 20) {
        const auto field = add(EditBoxComponent::create(u"field", place, window, coordinator, pool,
                                                        &settings, false, false, false));
        field->setLengthRange(0, longest);
        return field;
    }
    // Types over what stands in the field.
    void enter(const std::shared_ptr<EditBoxComponent>& field, std::u16string_view text) {
        field->setFocus();
        // The old text is deleted by a key of its own, since a refused first character would
        // otherwise leave it standing.
        field->selectAll();
        pressKey(VK_DELETE);
        typeText(text);
    }
};

}  // namespace

TEST_F(TextFieldTest, takesOnlyTheCharactersItIsToldTo) {
    // A code after the semicolon lets in one more character, and ^ shuts one out: 0x2D adds the
    // minus sign to the digits, ^0x41 takes A from letters and digits, so u"ABé-1" leaves u"B1".
    // With u"nocheck" even the ^ has no effect.
    const struct {
        const WCHAR* type;
        const WCHAR* typed;
        const WCHAR* kept;
    } cases[] = {
        {u"", u"a\"é1", u"a\"é1"},
        {u"numeric;0x2D", u"-12a", u"-12"},
        {u"alphanumeric;^0x41", u"ABé-1", u"B1"},
        {u"alphabet", u"a1éb", u"ab"},
        {u"printableascii", u"a é~", u"a ~"},
        {u"validpjl", u"a\"é", u"aé"},
        {u"nocheck;^0x41", u"Aé", u"Aé"},
    };
    for (const auto& entry : cases) {
        const auto field = addField();
        field->setCharType(entry.type);
        show();
        enter(field, entry.typed);
        EXPECT_EQ(field->getValue(), entry.kept) << testing::PrintToString(entry.type);
        // The next field takes the same place, so this one must be out of the way.
        field->hide();
    }
}

TEST_F(TextFieldTest, cutsWhatIsTypedIntoAFullFieldAtTheCaret) {
    const auto field = addField(5);
    field->setText(u"12345");
    show();
    EXPECT_EQ(coordinator->takeUpdates(), 0);
    field->setFocus();
    // The caret goes behind the 1. If the end were cut instead of the typed character, the field
    // would now hold u"1x234".
    pressKey(VK_HOME);
    pressKey(VK_RIGHT);
    typeText(u"x");
    EXPECT_EQ(field->getValue(), u"12345");
}

TEST_F(TextFieldTest, judgesATextByLengthAndForbiddenValues) {
    const auto field = addField();
    show();
    // u"none" has four characters and is long enough; it fails just because it is forbidden. u"a"
    // fails by its length.
    field->setLengthRange(2, 4);
    field->setForbiddenValues({u"none"});
    const std::pair<const WCHAR*, EntryVerdict> cases[] = {{u"ab", EntryVerdict::Acceptable},
                                                           {u"a", EntryVerdict::Invalid},
                                                           {u"none", EntryVerdict::Invalid},
                                                           {u"", EntryVerdict::Invalid}};
    for (const auto& [text, verdict] : cases) {
        field->setText(text);
        EXPECT_EQ(field->validate(), verdict) << testing::PrintToString(text);
    }
    // The field is still empty from the last case. Without the check for emptiness it passes,
    // though 0 is less than the minimum of 2.
    field->setCheckEmpty(false);
    EXPECT_EQ(field->validate(), EntryVerdict::Acceptable);
    field->setText(u"a");
    // u"a" is too short, but a disabled field isn't held against the user.
    field->disable();
    EXPECT_EQ(field->validate(), EntryVerdict::Acceptable);
}

TEST_F(TextFieldTest, aPasswordIsNeverSeen) {
    const auto field = add(EditBoxComponent::create(u"password", place, window, coordinator, pool,
                                                    &settings, true, false, false));
    field->setLengthRange(0, 20);
    show();
    enter(field, u"secret");
    EXPECT_EQ(field->getValue(), u"secret");
    // The window masks the characters, while getValue() still gives the text that was typed.
    EXPECT_EQ(SendMessageW(field->getWindow(), EM_GETPASSWORDCHAR, 0, 0), u'*');
}

TEST_F(TextFieldTest, aConfirmedTextMustBeTypedTwice) {
    const auto field = add(ConfirmationEditBoxComponent::create(
        u"password", place, below, window, coordinator, pool, &settings, true));
    field->setLengthRange(0, 20);
    show();
    // A text set by the program counts as confirmed, so a stored password needn't be typed again.
    field->setText(u"stored");
    EXPECT_EQ(field->validate(), EntryVerdict::Acceptable);

    click(field->getWindow());
    field->selectAll();
    typeText(u"abc");
    EXPECT_EQ(field->validate(), EntryVerdict::Different);
    // Tab leads from the first field to the one for the confirmation.
    pressKey(VK_TAB);
    typeText(u"abd");
    EXPECT_EQ(field->validate(), EntryVerdict::Different);
    // No key deletes u"abd" here: after a wrong confirmation, the next text takes its place
    // instead of being added to it.
    typeText(u"abc");
    EXPECT_EQ(field->validate(), EntryVerdict::Acceptable);
    EXPECT_EQ(field->getValue(), u"abc");
}

TEST_F(TextFieldTest, knowsAddresses) {
    const auto address = add(DeviceaddressEditBoxComponent::create(
        u"address", place, window, coordinator, pool, &settings, 1, 254));
    const auto email = add(EmailEditBoxComponent::create(u"email", below, window, coordinator, pool,
                                                         &settings, false));
    address->setLengthRange(0, 200);
    email->setLengthRange(0, 200);
    show();
    // 129 letters are within the length range of 200 set above, so it is the email field's own
    // rule that refuses them.
    const std::u16string longName(129, u'a');
    // 4294967297 is 2 to the power of 32 plus 1 and would turn into the valid address 1 if it were
    // cut to 32 bits. An email may lack the @, but with one it needs text on both sides; dots may
    // neither lead nor follow each other.
    const struct {
        std::shared_ptr<EditBoxComponent> field;
        std::u16string text;
        bool valid;
    } cases[] = {
        {address, u"0", false},          {address, u"1", true},      {address, u"254", true},
        {address, u"255", false},        {address, u"", false},      {address, u"twelve", false},
        {address, u"4294967297", false}, {email, u"a.b+c", true},    {email, u"a@b.example", true},
        {email, u"a@[10.0.0.1]", true},  {email, u"", false},        {email, u"@b", false},
        {email, u"a@", false},           {email, u".a@b", false},    {email, u"a..b@c", false},
        {email, u"a@b@c", false},        {email, u"a@[1,2]", false}, {email, longName, false},
    };
    for (const auto& entry : cases) {
        entry.field->setText(entry.text);
        EXPECT_EQ(entry.field->validate() == EntryVerdict::Acceptable, entry.valid)
            << testing::PrintToString(entry.text);
    }
}

TEST_F(TextFieldTest, pagesAreOrderedWhenTheFieldIsLeft) {
    const auto pages = add(RangeEditBoxComponent::create(u"pages", place, window, coordinator, pool,
                                                         &settings, 1, 10));
    pages->setLengthRange(0, 50);
    // Tab needs a second field to go to.
    addField();
    show();
    // On leaving, 7-5 is turned round to 5-7, 20 is lowered to the maximum of 10 and the parts are
    // sorted: u"2, 5-7, 10".
    enter(pages, u"7-5,2,20");
    // Typing has been reported already. With those updates taken away, the 1 below stands for
    // leaving the field.
    coordinator->takeUpdates();
    pressKey(VK_TAB);
    EXPECT_EQ(pages->getValue(), u"2, 5-7, 10");
    EXPECT_EQ(coordinator->takeUpdates(), 1);
}

TEST_F(TextFieldTest, numbersStayWithinTheirRange) {
    // shown is the text right after typing, committed whether it is accepted as it stands, and
    // left what commitValue() makes of it. Too large a number is lowered at once. u"5" stays for
    // 10 to 100, as u"50" may still follow, and becomes 10 when committed; u"150" for 200 to 300
    // is raised at once.
    const struct {
        LONG minimum, maximum;
        DWORD decimals;
        const WCHAR* typed;
        const WCHAR* shown;
        bool committed;
        const WCHAR* left;
        // Dot and comma both work as the decimal sign and are shown as the locale writes it, so
        // that u"1.25" becomes u"1,25" under 0x0407. A second sign is dropped: u"1,2.5" gives
        // u"1.25", or u"125" where no decimals are allowed.
        LCID locale = 0x0409;
    } cases[] = {
        {0, 100, 0, u"150", u"100", true, u"100"},
        {0, 100, 0, u"4x2", u"42", true, u"42"},
        {0, 1000, 0, u"007", u"7", true, u"7"},
        {10, 100, 0, u"5", u"5", false, u"10"},
        {200, 300, 0, u"150", u"200", true, u"200"},
        {-50, 50, 0, u"-", u"-", false, u"0"},
        {-50, 50, 0, u"-60", u"-50", true, u"-50"},
        {0, 1000, 2, u"1.234", u"1.23", true, u"1.23"},
        {0, 1000, 2, u"1.2", u"1.2", false, u"1.20"},
        {0, 1000, 2, u"1,2.5", u"1.25", true, u"1.25"},
        {0, 1000, 2, u"1.25", u"1,25", true, u"1,25", 0x0407},
        {0, 1000, 0, u"1,2.5", u"125", true, u"125"},
    };
    for (const auto& entry : cases) {
        SCOPED_TRACE(testing::PrintToString(entry.typed));
        // The locale is set before the field is made, so that the field never works with that of
        // the case before.
        platform::setUserLocale(entry.locale);
        const auto field = add(
            ValueEditBoxComponent::create(u"number", place, window, coordinator, pool, &settings));
        field->setRange(entry.minimum, entry.maximum, entry.decimals);
        show();
        field->setFocus();
        field->selectAll();
        typeText(entry.typed);
        EXPECT_EQ(field->getValue(), entry.shown);
        EXPECT_EQ(field->validate() == EntryVerdict::Acceptable, entry.committed);
        field->commitValue();
        EXPECT_EQ(field->getValue(), entry.left);
        // Whatever was typed, a committed number is in range and in its final form, so it must be
        // accepted.
        EXPECT_EQ(field->validate(), EntryVerdict::Acceptable);
        field->hide();
    }
    // The locale belongs to the platform, not to the fixture, and would outlast this test.
    platform::setUserLocale(0x0409);
}

// The notifications of a text set from elsewhere must not leave the field
// uncommitted: the page could not be applied.
TEST_F(TextFieldTest, aNumberShownAnewIsAccepted) {
    const auto field =
        add(ValueEditBoxComponent::create(u"number", place, window, coordinator, pool, &settings));
    field->setRange(0, 100, 0);
    show();
    // The number is set while the field is disabled and again while it is enabled.
    field->disable();
    field->setNumber(11);
    EXPECT_EQ(field->validate(), EntryVerdict::Acceptable);
    field->enable();
    field->setNumber(12);
    EXPECT_EQ(field->validate(), EntryVerdict::Acceptable);
    EXPECT_EQ(field->getNumber(), 12);
}

TEST_F(TextFieldTest, arrowsCountWithTheNumberInTheField) {
    const auto box =
        add(UpDownBoxComponent::create(u"copies", place, window, coordinator, pool, &settings));
    // The larger number comes first here, and still the upper arrow has to count upwards.
    box->setRange(10, 0, 0);
    box->setPosition(8);
    show();
    // The arrows take their room from the width given; they don't add to it.
    const RECT bounds = box->getBounds();
    EXPECT_EQ(bounds.right - bounds.left, place.width);

    box->buddy()->setFocus();
    pressKey(VK_UP);
    EXPECT_EQ(box->getPosition(), 9);
    EXPECT_GT(coordinator->takeUpdates(), 0);
    RECT arrows;
    GetClientRect(box->getWindow(), &arrows);
    // Clicks in the upper quarter count up: from 9 the first one reaches 10 and the other two must
    // stop there. Three quarters down lies the arrow that counts down.
    for (int i = 0; i < 3; ++i)
        click(box->getWindow(), {arrows.right / 2, arrows.bottom / 4});
    EXPECT_EQ(box->getPosition(), 10);
    click(box->getWindow(), {arrows.right / 2, arrows.bottom * 3 / 4});
    EXPECT_EQ(box->getPosition(), 9);

    // Shown again, the arrows stay where they are.
    const RECT before = box->getBounds();
    box->refreshText();
    // Moving by exactly 5 shows that refreshText() hasn't shifted the arrows on its own.
    box->moveBy(5, 0);
    EXPECT_EQ(box->getBounds().right, before.right + 5);
    box->disable();
    // The field beside the arrows is a component of its own, so being disabled has to be passed on
    // to it.
    EXPECT_TRUE(box->buddy()->isDisabled());
}
