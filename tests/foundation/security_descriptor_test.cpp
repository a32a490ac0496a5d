/*
 * Builds security descriptors from lists of accounts and rights and reads the result back through
 * the Windows calls. entriesOf() turns the access list into plain entries that can be compared. A
 * descriptor that was built belongs to the caller, who hands it to freeSecurityDescriptor.
 */
#include "foundation/system/security_descriptor.h"

#include <gmock/gmock.h>

#include "support/platform_test.h"

namespace {

struct Entry {
    BYTE type;
    BYTE flags;
    DWORD mask;
    bool operator==(const Entry&) const = default;
};

class SecurityDescriptorTest : public PlatformTest {
protected:
    static std::vector<Entry> entriesOf(PSECURITY_DESCRIPTOR descriptor) {
        BOOL present = FALSE;
        // Starts as TRUE so that the check below passes only if the call really set it.
        BOOL defaulted = TRUE;
        PACL acl = nullptr;
        EXPECT_TRUE(GetSecurityDescriptorDacl(descriptor, &present, &acl, &defaulted));
        EXPECT_TRUE(present);
        EXPECT_FALSE(defaulted);
        std::vector<Entry> entries;
        void* ace = nullptr;
        // GetAce fails past the last entry, which ends the loop.
        for (DWORD i = 0; acl && GetAce(acl, i, &ace); ++i) {
            // Allowing and denying entries share the same layout, so one cast serves both.
            const auto entry = static_cast<const ACCESS_ALLOWED_ACE*>(ace);
            entries.push_back({entry->Header.AceType, entry->Header.AceFlags, entry->Mask});
        }
        return entries;
    }
};

TEST_F(SecurityDescriptorTest, DenialsComeFirst) {
    // The denial is given second but must come out first, since Windows checks entries in order
    // and an earlier grant would win. The two grants keep their order. Flags of 3 let files (1)
    // and folders (2) below inherit the entry.
    const PSECURITY_DESCRIPTOR descriptor =
        buildSecurityDescriptor({{Account::Administrators, true, GENERIC_ALL, u""},
                                 {Account::Everyone, false, GENERIC_WRITE, u""},
                                 {Account::Named, true, GENERIC_READ, u"tester"}});
    ASSERT_TRUE(descriptor);
    EXPECT_THAT(entriesOf(descriptor),
                testing::ElementsAre(Entry{ACCESS_DENIED_ACE_TYPE, 3, GENERIC_WRITE},
                                     Entry{ACCESS_ALLOWED_ACE_TYPE, 3, GENERIC_ALL},
                                     Entry{ACCESS_ALLOWED_ACE_TYPE, 3, GENERIC_READ}));
    freeSecurityDescriptor(descriptor);
}

// A list that is present but empty grants nobody access, whereas no list at all would grant it to
// everyone.
TEST_F(SecurityDescriptorTest, AnEmptyListDeniesEveryone) {
    const PSECURITY_DESCRIPTOR descriptor = buildSecurityDescriptor({});
    ASSERT_TRUE(descriptor);
    EXPECT_TRUE(entriesOf(descriptor).empty());
    freeSecurityDescriptor(descriptor);
}

// An account that can't be resolved, by name or by kind, fails the whole build.
TEST_F(SecurityDescriptorTest, UnknownAccountsGiveNoDescriptor) {
    EXPECT_FALSE(buildSecurityDescriptor({{Account::Named, true, GENERIC_ALL, u"nobody here"}}));
    EXPECT_FALSE(buildSecurityDescriptor({{static_cast<Account>(5), true, GENERIC_ALL, u""}}));
}

}  // namespace
