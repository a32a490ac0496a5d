#include "entry/option_tree/option_tree_gui.h"

#include <gmock/gmock.h>

#include "settings_fixture.h"

namespace {

struct Delegate : LiteDelegateIF {
    void invoke(bool apply) override { applied += apply; }
    int applied = 0;
};

}  // namespace

// Plays the system's property sheet.
class OptionTreeGuiTest : public SettingsTest {
protected:
    bool show(BOOL deviceSheet) {
        gui_ = OptionTreeGui::create(settings_.environment(), &settings_, &delegate_);
        return gui_->show(deviceSheet, this, [](HANDLE sheet, UINT function, LPARAM pages, LPARAM) {
            static_cast<OptionTreeGuiTest*>(sheet)->sheet_ =
                function == CPSFUNC_ADD_PCOMPROPSHEETUIW ? reinterpret_cast<COMPROPSHEETUI*>(pages)
                                                         : nullptr;
            return LONG_PTR(1);
        });
    }

    OPTITEM& line(std::u16string_view name) {
        for (int i = 0; i < sheet_->cOptItem; ++i)
            if (sheet_->pOptItem[i].pName == name)
                return sheet_->pOptItem[i];
        throw std::runtime_error("no such line");
    }

    // The option that the line shows.
    static std::u16string choice(const OPTITEM& line) {
        return line.pOptType->pOptParam[line.Sel].pData;
    }

    static void choose(OPTITEM& line, std::u16string_view option) {
        for (line.Sel = 0; line.pOptType->pOptParam[line.Sel].pData != option;)
            ++line.Sel;
    }

    LONG send(WORD reason, OPTITEM* line = nullptr) {
        CPSUICBPARAM event{};
        event.cbSize = sizeof event;
        event.Reason = reason;
        event.pCurItem = line;
        event.UserData = sheet_->UserData;
        return sheet_->pfnCallBack(&event);
    }

    OpenedSettings settings_ = open();
    Delegate delegate_;
    COMPROPSHEETUI* sheet_ = nullptr;
    std::unique_ptr<OptionTreeGui> gui_;
};

TEST_F(OptionTreeGuiTest, WritesWhatTheUserChooses) {
    ASSERT_TRUE(show(FALSE));
    OPTITEM& layout = line(u"Layout");
    choose(layout, u"2 Pages per Sheet");
    EXPECT_EQ(send(CPSUICB_REASON_SEL_CHANGED, &layout), CPSUICB_ACTION_OPTIF_CHANGED);
    EXPECT_EQ(settings_.value(u"layout"), u"2pagespersheet");
    EXPECT_TRUE(layout.Flags & OPTIF_CHANGED);

    OPTITEM& copies = line(u"Copies (1 to 999)");
    EXPECT_EQ(copies.Sel, 1);
    for (const LONG number : {5, 0, 1000}) {
        copies.Sel = number;
        send(CPSUICB_REASON_SEL_CHANGED, &copies);
        EXPECT_EQ(settings_.value(u"copies"), u"5");
    }

    OPTITEM& userCode = line(u"User Code (up to 8 characters)");
    EXPECT_EQ(userCode.pOptType->pOptParam[1].IconID, 9u);
    std::u16string(u"1234").copy(userCode.pSel, 4);
    send(CPSUICB_REASON_SEL_CHANGED, &userCode);
    EXPECT_EQ(settings_.value(u"usercode"), u"1234");
    userCode.pSel[0] = 0;
    send(CPSUICB_REASON_SEL_CHANGED, &userCode);
    EXPECT_EQ(settings_.value(u"usercode"), u"");

    EXPECT_EQ(delegate_.applied, 0);
    send(CPSUICB_REASON_APPLYNOW);
    EXPECT_EQ(delegate_.applied, 1);
}

// Documents of a former driver have a switch where this printer takes a length.
TEST_F(OptionTreeGuiTest, OneBadValueLeavesItsItemAtTheDefault) {
    settings_.getCapsDB()->SetMultiItemCurrentValue(
        uR"({"standardpages_shiftprintposition":"on","copies":"3"})");
    ASSERT_TRUE(show(FALSE));
    EXPECT_EQ(line(u"Shift Print Position (0.0 to 20.0 mm)").Sel, 127);
    EXPECT_EQ(line(u"Copies (1 to 999)").Sel, 3);
}

TEST_F(OptionTreeGuiTest, ShowsWhatAChangeMeansForOtherItems) {
    ASSERT_TRUE(show(TRUE));
    OPTITEM& finisher = line(u"Finisher");
    OPTITEM& memory = line(u"Memory");
    const OPTPARAM& staple = finisher.pOptType->pOptParam[2];
    ASSERT_EQ(std::u16string(staple.pData), u"Staple Finisher");
    EXPECT_TRUE(staple.Flags & OPTPF_DISABLED);

    OPTITEM& bridge = line(u"Bridge Unit");
    choose(bridge, u"Installed");
    send(CPSUICB_REASON_SEL_CHANGED, &bridge);
    EXPECT_FALSE(staple.Flags & OPTPF_DISABLED);
    EXPECT_TRUE(finisher.Flags & OPTIF_CHANGED);
    EXPECT_FALSE(memory.Flags & OPTIF_CHANGED);

    OPTITEM& punch = line(u"Punch Unit");
    EXPECT_TRUE(punch.Flags & OPTIF_DISABLED);
    choose(finisher, u"Staple Finisher");
    send(CPSUICB_REASON_SEL_CHANGED, &finisher);
    EXPECT_FALSE(punch.Flags & OPTIF_DISABLED);
}

TEST_F(OptionTreeGuiTest, ShowsNoPasswordsAndNothingOfTheDevice) {
    ASSERT_TRUE(settings_.set(u"pdldataencrypt", u"on"));
    ASSERT_TRUE(settings_.set(u"pdldataencrypt_password", u"hunter2"));
    ASSERT_TRUE(settings_.set(u"bidi_ipaddress_mode", u"manual"));
    ASSERT_TRUE(settings_.set(u"bidi_snmpcommunityname", u"in-house"));
    ASSERT_TRUE(show(FALSE));
    std::u16string shown;
    for (int i = 0; i < sheet_->cOptItem; ++i) {
        const OPTITEM& item = sheet_->pOptItem[i];
        const bool isText = item.pOptType && item.pOptType->Type == TVOT_EDITBOX;
        shown.append(item.pName).append(isText ? item.pSel : u"");
    }
    for (const WCHAR* const unexpected : {u"hunter2", u"in-house", u"SNMP"})
        EXPECT_EQ(shown.find(unexpected), shown.npos);

    OPTITEM& password = line(u"Encryption Password (4 to 32 characters)");
    const auto type = [&](std::u16string_view text) {
        text.copy(password.pSel, text.size());
        password.pSel[text.size()] = 0;
        send(CPSUICB_REASON_SEL_CHANGED, &password);
        return settings_.value(u"pdldataencrypt_password");
    };
    EXPECT_EQ(password.pSel, std::u16string(u"***"));
    EXPECT_EQ(type(u"***!"), u"hunter2!");
    EXPECT_EQ(type(u"***"), u"hunter2");
    EXPECT_EQ(type(u"s3same"), u"s3same");
    EXPECT_EQ(type(u"***s3same"), u"***s3same");
}
