/*
 * Checks the name and extension that showFileDialog hands to the platform's dialog and the path it
 * returns, with a handler answering for the user.
 */
#include "window/file_dialog.h"

#include <gtest/gtest.h>
#include <platform/file_dialogs.h>

TEST(FileDialogTest, ProposesANameAndReturnsTheChosenOne) {
    platform::FileDialogCall seen;
    std::u16string answer = u"C:\\files\\report.txt";
    platform::setFileDialogHandler([&](const platform::FileDialogCall& call) {
        seen = call;
        return answer;
    });
    // Leading dots of the extension are dropped, so that u"txt" arrives each time. An empty name,
    // or one of 256 characters, gives way to the pattern u"*.txt".
    const struct {
        FileDialogMode mode;
        std::u16string name, extension, proposed;
    } cases[] = {{FileDialogMode::Save, u"report", u".txt", u"report.txt"},
                 {FileDialogMode::Open, u"", u"..txt", u"*.txt"},
                 {FileDialogMode::Save, std::u16string(256, u'a'), u"txt", u"*.txt"}};
    for (const auto& entry : cases) {
        EXPECT_EQ(showFileDialog(entry.mode, nullptr, u"Texts (*.txt)", entry.name, entry.extension,
                                 u"C:\\files"),
                  answer);
        EXPECT_EQ(seen.isSave, entry.mode == FileDialogMode::Save);
        EXPECT_EQ(seen.name, entry.proposed);
        EXPECT_EQ(seen.defaultExtension, u"txt");
    }
    // The handler refers to answer, so the next dialog returns an empty string.
    answer.clear();
    EXPECT_EQ(showFileDialog(FileDialogMode::Open, nullptr, u"", u"", u"txt", u""), u"");
    // The handler refers to locals of this test and mustn't outlive them.
    platform::setFileDialogHandler({});
}
