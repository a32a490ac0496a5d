/*
 * Drives the Win32 registry calls and pins down the answers callers depend on: name matching, the
 * size protocol, handle rights, per-user hives, volatile keys and concurrent writers. The fixture
 * wraps creating, writing and reading a number, so a test can write through one handle and read
 * through another to see what is really shared. The last two tests also start child processes,
 * which open the same keys by path, and so check what passes between processes.
 */
#include <platform/control.h>
#include <windows.h>

#include <thread>

#include "support/child_process.h"
#include "support/platform_test.h"

namespace {

class RegistryTest : public PlatformTest {
protected:
    // Opens the key when it exists already, so tests also use it to get a second handle. A failure
    // is recorded but does not stop the test, and the caller then goes on with a null key.
    static HKEY create(HKEY root, LPCWSTR path, DWORD options = 0, REGSAM access = KEY_ALL_ACCESS) {
        HKEY key = nullptr;
        EXPECT_EQ(RegCreateKeyExW(root, path, 0, nullptr, options, access, nullptr, &key, nullptr),
                  0);
        return key;
    }
    // Hands back the status unjudged, because several tests expect a refusal.
    static LSTATUS set(HKEY key, LPCWSTR name, DWORD number) {
        return RegSetValueExW(key, name, 0, REG_DWORD, reinterpret_cast<const BYTE*>(&number),
                              sizeof number);
    }
    // -1 when there is none.
    static int get(HKEY key, LPCWSTR name) {
        DWORD number = 0, type = 0, size = sizeof number;
        const LSTATUS result =
            RegQueryValueExW(key, name, nullptr, &type, reinterpret_cast<BYTE*>(&number), &size);
        // A value of another type also counts as none. A stored 0xFFFFFFFF would read as -1 too,
        // so tests store small numbers.
        return result == ERROR_SUCCESS && type == REG_DWORD ? static_cast<int>(number) : -1;
    }
};

TEST_F(RegistryTest, FindsNamesInAnySpellingAndListsThemInTheirOrder) {
    const HKEY key = create(HKEY_LOCAL_MACHINE, u"SOFTWARE\\Maker\\Product\\");
    // The names are deliberately unsorted, so that the listing below can tell the order of
    // creation from an alphabetical one.
    for (LPCWSTR name : {u"zeta", u"Ärger::x", u"Alpha"})
        ASSERT_EQ(set(key, name, 1), 0);
    // Overwrites zeta under another spelling. The value must keep its first spelling and its place
    // at the front of the list.
    ASSERT_EQ(set(key, u"ZETA", 7), 0);
    const HKEY same = create(HKEY_LOCAL_MACHINE, u"software\\MAKER\\product");
    EXPECT_EQ(get(same, u"Zeta"), 7);

    std::vector<std::u16string> names;
    WCHAR name[64];
    DWORD length = 64;
    // The number of names found so far is the next index: 0, 1, 2, and then 3, which ends the
    // loop.
    while (RegEnumValueW(same, names.size(), name, &length, nullptr, nullptr, nullptr, nullptr) ==
           ERROR_SUCCESS) {
        names.emplace_back(name, length);
        // The call takes the capacity and returns the length without the terminator. Left at 4
        // after "zeta", it would be too small for the 8 characters of the next name.
        length = 64;
    }
    EXPECT_EQ(names, (std::vector<std::u16string>{u"zeta", u"Ärger::x", u"Alpha"}));
    // Room for the four letters of "zeta" but not for its terminator, which needs a fifth.
    length = 4;
    EXPECT_EQ(RegEnumValueW(same, 0, name, &length, nullptr, nullptr, nullptr, nullptr),
              ERROR_MORE_DATA);
    RegCloseKey(key);
    RegCloseKey(same);
}

TEST_F(RegistryTest, AnswersSizesBeforeData) {
    const HKEY key = create(HKEY_CURRENT_USER, u"Test");
    // Three bytes can't be whole UTF-16 text. The value must still come back as stored, neither
    // rounded up nor terminated.
    const BYTE odd[] = {1, 0, 2};
    ASSERT_EQ(RegSetValueExW(key, u"odd", 0, REG_SZ, odd, sizeof odd), 0);
    DWORD type = 0, size = 0;
    EXPECT_EQ(RegQueryValueExW(key, u"odd", nullptr, &type, nullptr, &size), 0);
    EXPECT_EQ(type, REG_SZ);
    EXPECT_EQ(size, 3u);
    BYTE data[4] = {9, 9, 9, 9};
    // One byte short: the call must report the full 3 in size and leave the buffer alone, so the
    // first 9 survives.
    size = 2;
    EXPECT_EQ(RegQueryValueExW(key, u"odd", nullptr, nullptr, data, &size), ERROR_MORE_DATA);
    EXPECT_EQ(size, 3u);
    EXPECT_EQ(data[0], 9);
    // Fits now, because the failed call raised size to 3. The fourth byte stays 9, as no
    // terminator is added.
    EXPECT_EQ(RegQueryValueExW(key, u"odd", nullptr, nullptr, data, &size), 0);
    EXPECT_EQ(data[2], 2);
    EXPECT_EQ(data[3], 9);
    EXPECT_EQ(RegQueryValueExW(key, u"none", nullptr, nullptr, data, &size), ERROR_FILE_NOT_FOUND);
    RegCloseKey(key);
}

TEST_F(RegistryTest, KeysRefuseWhatTheyWereNotOpenedFor) {
    const HKEY readable = create(HKEY_CURRENT_USER, u"Test", 0, KEY_READ);
    EXPECT_EQ(set(readable, u"x", 1), ERROR_ACCESS_DENIED);
    // A subkey can be created through a handle that may not set values.
    const HKEY below = create(readable, u"Below");
    // Refused while Below exists, so the child has to go first.
    EXPECT_EQ(RegDeleteKeyW(HKEY_CURRENT_USER, u"Test"), ERROR_ACCESS_DENIED);
    EXPECT_EQ(RegDeleteKeyW(HKEY_CURRENT_USER, u"Test\\Below\\"), 0);
    EXPECT_EQ(set(below, u"x", 1), ERROR_KEY_DELETED);
    // A new key of the name is another key.
    RegCloseKey(create(readable, u"Below"));
    EXPECT_EQ(set(below, u"x", 1), ERROR_KEY_DELETED);
    RegCloseKey(below);
    RegCloseKey(readable);
    EXPECT_EQ(RegCloseKey(readable), ERROR_INVALID_HANDLE);
}

TEST_F(RegistryTest, EachUserHasAHive) {
    RegCloseKey(create(HKEY_CURRENT_USER, u"Test"));
    platform::setThreadUser(u"client");
    HKEY key = nullptr;
    // Test exists in the first user's hive, but the predefined key now means the client's.
    EXPECT_EQ(RegOpenKeyExW(HKEY_CURRENT_USER, u"Test", 0, KEY_READ, &key), ERROR_FILE_NOT_FOUND);
    ASSERT_EQ(RegOpenCurrentUser(KEY_ALL_ACCESS, &key), 0);
    ASSERT_EQ(set(key, u"mark", 5), 0);
    platform::setThreadUser(u"");
    EXPECT_EQ(get(HKEY_CURRENT_USER, u"mark"), -1);
    // The handle stays with the hive it was opened on, whoever the thread works for now.
    EXPECT_EQ(get(key, u"mark"), 5);
    RegCloseKey(key);
}

TEST_F(RegistryTest, NothingStoredBelowAVolatileKeyCanLast) {
    const HKEY key = create(HKEY_CURRENT_USER, u"Session", REG_OPTION_VOLATILE);
    HKEY below = nullptr;
    // Called directly, since create() would record the expected error as a failure.
    EXPECT_EQ(RegCreateKeyExW(key, u"Below", 0, nullptr, REG_OPTION_NON_VOLATILE, KEY_ALL_ACCESS,
                              nullptr, &below, nullptr),
              ERROR_CHILD_MUST_BE_VOLATILE);
    EXPECT_EQ(set(key, u"x", 3), 0);
    // The child finds the value while this process still holds the key, so volatile data are
    // shared and not private to their creator.
    EXPECT_TRUE(succeeded(
        startProcess([] { return get(create(HKEY_CURRENT_USER, u"session"), u"x") == 3; })));
    RegCloseKey(key);
}

// On a registry that none of them has opened yet.
TEST_F(RegistryTest, ProcessesAndThreadsLoseNothingOfEachOther) {
    constexpr DWORD writers = 4, count = 100;
    std::vector<pid_t> children;
    // Opens the key for itself, so the threads and processes also race to create it.
    auto write = [](DWORD writer) {
        const HKEY key = create(HKEY_CURRENT_USER, u"Software\\Shared");
        bool isGood = true;
        for (DWORD i = 0; i < count; ++i) {
            const std::string name = std::to_string(writer) + "-" + std::to_string(i);
            // Remembers a failure but still tries the remaining values.
            isGood &= set(key, std::u16string(name.begin(), name.end()).c_str(), i) == 0;
        }
        RegCloseKey(key);
        return isGood;
    };
    for (DWORD writer = 0; writer < writers; ++writer)
        children.push_back(startProcess([&] {
            bool isGood = false;
            std::thread thread([&] { isGood = write(writer); });
            // The second number keeps the threads apart: child 1 writes as 1 and 5. Together the
            // writers are 0 to 7, with 800 different names.
            const bool isOtherGood = write(writer + writers);
            // isGood belongs to the other thread until this returns.
            thread.join();
            return isGood && isOtherGood;
        }));
    for (const pid_t child : children)
        EXPECT_TRUE(succeeded(child));
    const HKEY key = create(HKEY_CURRENT_USER, u"Software\\Shared");
    // A lost value reads as -1, which no expected number equals.
    for (DWORD writer = 0; writer < 2 * writers; ++writer)
        for (DWORD i = 0; i < count; ++i) {
            const std::string name = std::to_string(writer) + "-" + std::to_string(i);
            EXPECT_EQ(get(key, std::u16string(name.begin(), name.end()).c_str()),
                      static_cast<int>(i))
                << name;
        }
    RegCloseKey(key);
}

}  // namespace
