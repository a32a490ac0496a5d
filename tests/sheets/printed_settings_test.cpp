/*
 * Follows settings from both sheets of one printer to the data handed to printing. The properties
 * sheet first installs options that the preferences sheet then offers, such as Tray 3. What the
 * preferences leave in output_ is fed back through input_ to see that a second sheet shows the
 * same, and at last goes into a print ticket. Each stage uses what an earlier one left, so their
 * order can't be changed freely.
 */
#include <gmock/gmock.h>

#include "entry/ticket_provider.h"
#include "foundation/system/scope_guard.h"
#include "sheets/sheet_fixture.h"

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using PrintedSettingsTest = SheetTest;

// Both sheets as a person goes through them, and a job with what came of it.
TEST_F(PrintedSettingsTest, WhatWasSetOnEveryPageIsPrinted) {
    openProperties([&] {
        tick(u"Tray 3");
        choose(u"Finisher:", u"Internal Finisher");
        showPage(u"Paper");
        choose(u"Paper in the Trays", u"Tray 3");
        choose(u"Paper Size:", u"A3 (297 x 420 mm)");
        platform::click(control(u"Change"));
        showPage(u"Connection");
        tick(u"Update from the Printer When Properties Open");
        showPage(u"Administration");
        tick(u"Count Paper");
        press(IDOK);
    });
    // The constructor read these defaults before the options were installed, so they are read
    // again for the preferences to start from.
    input_ = defaultDevmode(printer_);

    EXPECT_TRUE(openPreferences([&] {
        choose(u"Document Size:", u"A3 (297 x 420 mm)");
        choose(u"Input Tray:", u"Tray 3");
        type(u"Copies (1 to 999):", u"3");
        showPage(u"Layout");
        choose(u"Layout:", u"2 Pages per Sheet");
        showPage(u"Covers");
        tick(u"Front Cover");
        choose(u"Printing:", u"Both Sides");
        showPage(u"Chapters");
        tick(u"Chapter Pages");
        type(u"Page or Range:", u"3,7");
        platform::click(control(u"Add"));
        showPage(u"Finishing");
        choose(u"Staple:", u"Top Left");
        showPage(u"Quality");
        tick(u"Toner Saving");
        showPage(u"Job and User");
        choose(u"Job Type:", u"Locked Print");
        type(u"User ID (up to 8 characters):", u"anna");
        type(u"Password:", u"1234");
        tick(u"User Authentication");
        type(u"Login User Name (up to 32 characters):", u"Anna");
        press(IDOK);
    }));
    EXPECT_THAT(boxes_, IsEmpty());
    EXPECT_EQ(output_.dmPublic.dmPaperSize, DMPAPER_A3);
    EXPECT_EQ(output_.dmPublic.dmCopies, 3);

    input_ = output_;
    // The work presses no button, so the fixture cancels the sheet and the answer is false.
    EXPECT_FALSE(openPreferences([&] {
        std::vector<std::string> values;
        const auto read = [&](std::u16string_view page,
                              std::initializer_list<const char16_t*> labels) {
            showPage(page);
            for (const auto* label : labels)
                values.push_back(wideToUtf8(platform::textOf(field(label))));
        };
        read(u"Basic", {u"Document Size:", u"Input Tray:", u"Copies (1 to 999):"});
        read(u"Layout", {u"Layout:"});
        read(u"Covers", {u"Printing:"});
        read(u"Chapters", {u"Page or Range:"});
        read(u"Finishing", {u"Staple:"});
        read(u"Job and User", {u"Job Type:", u"User ID (up to 8 characters):",
                               u"Login User Name (up to 32 characters):"});
        showPage(u"Chapters");
        // The range typed as 3,7 comes back as two entries: the field reads 3, and 7 must still be
        // there to be chosen in the list.
        choose(u"Chapter Page Settings", u"7");
        EXPECT_THAT(values,
                    ElementsAre("A3 (297 x 420 mm)", "Tray 3", "3", "2 Pages per Sheet",
                                "Both Sides", "3", "Top Left", "Locked Print", "anna", "Anna"));
    }));

    // No device context and no data are passed, so only the answer counts: anything but a failure
    // will do.
    for (const INT event : {DOCUMENTEVENT_CREATEDCPRE, DOCUMENTEVENT_STARTDOCPRE,
                            DOCUMENTEVENT_STARTDOCPOST, DOCUMENTEVENT_ENDDOCPOST})
        EXPECT_NE(CALL(DrvDocumentEvent)(printer_, nullptr, event, 0, nullptr, 0, nullptr),
                  DOCUMENTEVENT_FAILURE);

    CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED);
    // Declared before the provider, so it runs after the provider is destroyed; COM must not be
    // left while its objects are in use.
    const ScopeGuard leave(CoUninitialize);
    const auto provider = createTicketProvider(module_);
    ASSERT_EQ(bindPrinter(*provider, printer_), S_OK);
    EXPECT_THAT(
        textOf(*makeTicket(*provider, output_)),
        AllOf(HasSubstr("psk:ISOA3"), HasSubstr("psk:StapleTopLeft"), HasSubstr(">3</psf:Value>")));
}

}  // namespace
