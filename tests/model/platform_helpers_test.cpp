/*
 * Checks that fileTimeText writes the last write time of a file as two decimal numbers in a row,
 * and that it leaves the text alone if it fails.
 */
#include <fileapi.h>

#include "model/platform_helpers.h"

#include "foundation/system/unique_handle.h"
#include "support/platform_test.h"

namespace {

using PlatformHelpersTest = PlatformTest;

}  // namespace

TEST_F(PlatformHelpersTest, fileTimesAreTheirTwoWordsInDigits) {
    const WCHAR* path = u"C:\\model.psz";
    std::u16string text = u"before";
    EXPECT_FALSE(fileTimeText(path, text));
    EXPECT_FALSE(fileTimeText(nullptr, text));
    EXPECT_EQ(text, u"before");

    // The first member is the low word, yet the text starts with the high one. Neither is padded.
    const FILETIME time{123, 30000007};
    {
        // The file is opened without sharing, so the handle must be closed at the end of this
        // block before the time can be read.
        const UniqueHandle file =
            ownHandle(CreateFileW(path, GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS, 0, nullptr));
        ASSERT_TRUE(file);
        ASSERT_TRUE(SetFileTime(file.get(), nullptr, nullptr, &time));
    }
    EXPECT_TRUE(fileTimeText(path, text));
    EXPECT_EQ(text, u"30000007123");
}
