/*
 * Checks that SharedText objects with equal texts refer to one stored string, and that this holds
 * up when several threads create, copy and release them at once.
 */
#include "model/shared_text.h"

#include <gtest/gtest.h>

#include <thread>
#include <vector>

TEST(SharedTextTest, EqualTextsAreKeptOnce) {
    const SharedText name = u"a name that is too long for a small string";
    // The copy has its own buffer, so equal addresses below can only come from a shared store.
    const SharedText same = std::u16string(name.text());
    EXPECT_EQ(&same.text(), &name.text());
    EXPECT_EQ(SharedText().text(), u"");
    EXPECT_EQ(SharedText(u"").text(), u"");
}

// The last holder of a text leaves while others look for it.
TEST(SharedTextTest, ThreadsMayHoldTheSameTexts) {
    std::vector<std::thread> threads;
    for (int thread = 0; thread < 8; ++thread)
        threads.emplace_back([] {
            for (int i = 0; i < 20'000; ++i) {
                // Only the texts a, b and c occur, so the eight threads keep meeting at the same
                // entries while these are released and made anew.
                const std::u16string expected(1, static_cast<char16_t>(u'a' + i % 3));
                const SharedText text = expected;
                const SharedText copy = text;
                ASSERT_EQ(copy.text(), expected);
            }
        });
    for (std::thread& thread : threads)
        thread.join();
}
