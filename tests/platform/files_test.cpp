#include <aclapi.h>
#include <platform/control.h>
#include <sys/stat.h>
#include <windows.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <thread>

#include "support/child_process.h"
#include "support/platform_test.h"

namespace {

class FilesTest : public PlatformTest {
protected:
    static constexpr DWORD shareAll = FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE;

    static HANDLE open(LPCWSTR name, DWORD access, DWORD share = shareAll,
                       DWORD disposition = OPEN_ALWAYS, DWORD attributes = FILE_ATTRIBUTE_NORMAL) {
        return CreateFileW(name, access, share, nullptr, disposition, attributes, nullptr);
    }
    static bool write(LPCWSTR name, const std::string& text,
                      DWORD attributes = FILE_ATTRIBUTE_NORMAL) {
        const HANDLE file = open(name, GENERIC_WRITE, shareAll, CREATE_ALWAYS, attributes);
        DWORD written = 0;
        const bool isDone = file != INVALID_HANDLE_VALUE &&
                            WriteFile(file, text.data(), text.size(), &written, nullptr);
        return isDone && written == text.size() && CloseHandle(file);
    }
    static std::string read(LPCWSTR name) {
        const HANDLE file = open(name, GENERIC_READ, shareAll, OPEN_EXISTING);
        if (file == INVALID_HANDLE_VALUE)
            return "(missing)";
        std::string text(GetFileSize(file, nullptr), 0);
        DWORD count = 0;
        EXPECT_TRUE(ReadFile(file, text.data(), text.size(), &count, nullptr));
        EXPECT_EQ(count, text.size());
        CloseHandle(file);
        return text;
    }
    static std::vector<std::u16string> list(LPCWSTR pattern) {
        std::vector<std::u16string> names;
        WIN32_FIND_DATAW found;
        const HANDLE search = FindFirstFileW(pattern, &found);
        if (search == INVALID_HANDLE_VALUE)
            return names;
        do
            names.push_back(found.cFileName);
        while (FindNextFileW(search, &found));
        EXPECT_EQ(GetLastError(), ERROR_NO_MORE_FILES);
        EXPECT_TRUE(FindClose(search));
        return names;
    }
    std::string hostPath(const std::string& path) const { return rootFolder() + "/c/" + path; }
};

using Names = std::vector<std::u16string>;

TEST_F(FilesTest, FindsNamesInAnySpellingAndKeepsTheFirst) {
    ASSERT_TRUE(CreateDirectoryW(u"C:\\Größe", nullptr));
    ASSERT_TRUE(write(u"C:\\Größe\\ReadMe.TXT", "one"));
    EXPECT_EQ(read(u"c:/GRÖßE/.\\x\\..\\readme.txt"), "one");
    ASSERT_TRUE(write(u"C:\\GRÖßE\\README.txt", "two"));
    EXPECT_EQ(list(u"C:\\größe\\*"), (Names{u".", u"..", u"ReadMe.TXT"}));
    EXPECT_EQ(list(u"C:\\größe\\readme.txt"), Names{u"ReadMe.TXT"});
    EXPECT_EQ(read(u"C:\\größe\\readme.txt"), "two");

    EXPECT_FALSE(CreateDirectoryW(u"C:\\GRÖßE", nullptr));
    EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);
}

TEST_F(FilesTest, NeverLeavesTheDrive) {
    std::ofstream(rootFolder() + "/outside") << "secret";
    EXPECT_EQ(read(u"C:\\..\\outside"), "(missing)");
    ASSERT_TRUE(write(u"C:\\a\\..\\..\\..\\inside", "x"));
    EXPECT_TRUE(std::filesystem::exists(hostPath("inside")));
}

TEST_F(FilesTest, TellsWhyAFileCannotBeOpened) {
    ASSERT_TRUE(write(u"C:\\file", "x"));
    ASSERT_TRUE(write(u"C:\\fixed", "x", FILE_ATTRIBUTE_READONLY));
    ASSERT_TRUE(write(u"C:\\hidden", "x", FILE_ATTRIBUTE_HIDDEN));
    struct {
        LPCWSTR name;
        DWORD access;
        DWORD disposition;
        DWORD error;
    } const cases[] = {
        {u"C:\\none", GENERIC_READ, OPEN_EXISTING, ERROR_FILE_NOT_FOUND},
        {u"C:\\none", GENERIC_WRITE, TRUNCATE_EXISTING, ERROR_FILE_NOT_FOUND},
        {u"C:\\none\\file", GENERIC_WRITE, CREATE_ALWAYS, ERROR_PATH_NOT_FOUND},
        {u"D:\\file", GENERIC_WRITE, CREATE_ALWAYS, ERROR_PATH_NOT_FOUND},
        {u"C:\\wh?t", GENERIC_READ, OPEN_EXISTING, ERROR_INVALID_NAME},
        {u"C:\\FILE", GENERIC_WRITE, CREATE_NEW, ERROR_FILE_EXISTS},
        {u"C:\\Windows", GENERIC_READ, OPEN_EXISTING, ERROR_ACCESS_DENIED},
        {u"C:\\fixed", GENERIC_WRITE, OPEN_EXISTING, ERROR_ACCESS_DENIED},
        {u"C:\\hidden", GENERIC_WRITE, CREATE_ALWAYS, ERROR_ACCESS_DENIED},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(open(each.name, each.access, shareAll, each.disposition), INVALID_HANDLE_VALUE);
        EXPECT_EQ(GetLastError(), each.error) << platform::root();
    }
    const HANDLE again = open(u"C:\\file", GENERIC_READ);
    EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);
    EXPECT_FALSE(WriteFile(again, "y", 1, nullptr, nullptr));
    EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
    EXPECT_TRUE(CloseHandle(again));
    EXPECT_FALSE(CloseHandle(again));
    EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
}

TEST_F(FilesTest, RefusesToDeleteWhatIsReadOnlyOrAFolder) {
    ASSERT_TRUE(write(u"C:\\fixed", "x"));
    ASSERT_TRUE(SetFileAttributesW(u"C:\\fixed", FILE_ATTRIBUTE_READONLY | FILE_ATTRIBUTE_HIDDEN));
    EXPECT_EQ(GetFileAttributesW(u"C:\\FIXED"), FILE_ATTRIBUTE_READONLY | FILE_ATTRIBUTE_HIDDEN);
    for (LPCWSTR name : {u"C:\\fixed", u"C:\\Windows"}) {
        EXPECT_FALSE(DeleteFileW(name));
        EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
    }
    ASSERT_TRUE(SetFileAttributesW(u"C:\\fixed", FILE_ATTRIBUTE_NORMAL));
    EXPECT_TRUE(DeleteFileW(u"C:\\fixed"));
    EXPECT_FALSE(DeleteFileW(u"C:\\fixed"));
    EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);

    EXPECT_FALSE(RemoveDirectoryW(u"C:\\Windows"));
    EXPECT_EQ(GetLastError(), ERROR_DIR_NOT_EMPTY);
}

TEST_F(FilesTest, TimesReadBackExactly) {
    const HANDLE file = open(u"C:\\file", GENERIC_READ | GENERIC_WRITE);
    const FILETIME creation{0x12345678, 0x01D00000};
    const FILETIME access{0x23456789, 0x01D10000};
    const FILETIME written{0x3456789A, 0x01D20000};
    ASSERT_TRUE(WriteFile(file, "text", 4, nullptr, nullptr));
    ASSERT_TRUE(SetFileTime(file, &creation, &access, &written));
    CloseHandle(file);
    EXPECT_EQ(read(u"C:\\file"), "text");

    WIN32_FIND_DATAW found;
    ASSERT_TRUE(FindClose(FindFirstFileW(u"C:\\file", &found)));
    EXPECT_EQ(CompareFileTime(&found.ftCreationTime, &creation), 0);
    EXPECT_EQ(CompareFileTime(&found.ftLastAccessTime, &access), 0);
    EXPECT_EQ(CompareFileTime(&found.ftLastWriteTime, &written), 0);
    EXPECT_EQ(found.nFileSizeLow, 4u);

    ASSERT_TRUE(CopyFileW(u"C:\\file", u"C:\\copy", TRUE));
    ASSERT_TRUE(FindClose(FindFirstFileW(u"C:\\copy", &found)));
    EXPECT_EQ(CompareFileTime(&found.ftLastWriteTime, &written), 0);
    EXPECT_FALSE(CopyFileW(u"C:\\file", u"C:\\copy", TRUE));
    EXPECT_EQ(GetLastError(), ERROR_FILE_EXISTS);
}

TEST_F(FilesTest, LinksAreSeenAndRemovedButNotEntered) {
    std::filesystem::create_directory(hostPath("target"));
    std::ofstream(hostPath("target/file")) << "x";
    std::filesystem::create_directory_symlink(hostPath("target"), hostPath("link"));
    EXPECT_EQ(GetFileAttributesW(u"C:\\link"),
              FILE_ATTRIBUTE_DIRECTORY | FILE_ATTRIBUTE_REPARSE_POINT);
    EXPECT_TRUE(RemoveDirectoryW(u"C:\\link"));
    EXPECT_EQ(read(u"C:\\target\\file"), "x");
}

TEST_F(FilesTest, NewFilesTakeTheAccessListTheyAreMadeWith) {
    ACL nobody;
    SECURITY_DESCRIPTOR descriptor;
    ASSERT_TRUE(InitializeAcl(&nobody, sizeof nobody, ACL_REVISION));
    ASSERT_TRUE(InitializeSecurityDescriptor(&descriptor, SECURITY_DESCRIPTOR_REVISION));
    ASSERT_TRUE(SetSecurityDescriptorDacl(&descriptor, TRUE, &nobody, FALSE));
    SECURITY_ATTRIBUTES security{sizeof security, &descriptor, FALSE};
    ASSERT_TRUE(CreateDirectoryW(u"C:\\folder", &security));
    ASSERT_TRUE(CloseHandle(CreateFileW(u"C:\\folder\\file", GENERIC_WRITE, 0, &security,
                                        CREATE_NEW, FILE_ATTRIBUTE_NORMAL, nullptr)));
    for (LPCWSTR name : {u"C:\\folder", u"C:\\folder\\file"}) {
        PACL list = nullptr;
        PSECURITY_DESCRIPTOR stored = nullptr;
        ASSERT_EQ(GetNamedSecurityInfoW(name, SE_FILE_OBJECT, DACL_SECURITY_INFORMATION, nullptr,
                                        nullptr, &list, nullptr, &stored),
                  ERROR_SUCCESS);
        ASSERT_NE(list, nullptr);
        EXPECT_EQ(list->AceCount, 0);
        LocalFree(stored);
    }
}

TEST_F(FilesTest, PositionsReachBeyondFourGigabytes) {
    const HANDLE file = open(u"C:\\big", GENERIC_READ | GENERIC_WRITE);
    LONG high = 1;
    EXPECT_EQ(SetFilePointer(file, 16, &high, FILE_BEGIN), 16u);
    EXPECT_EQ(high, 1);
    EXPECT_TRUE(WriteFile(file, "x", 1, nullptr, nullptr));
    LARGE_INTEGER size;
    EXPECT_TRUE(GetFileSizeEx(file, &size));
    EXPECT_EQ(size.QuadPart, 0x100000011);
    char byte;
    DWORD count = 1;
    EXPECT_TRUE(ReadFile(file, &byte, 1, &count, nullptr));
    EXPECT_EQ(count, 0u);
    EXPECT_EQ(SetFilePointer(file, -1, nullptr, FILE_BEGIN), INVALID_SET_FILE_POINTER);
    EXPECT_EQ(GetLastError(), ERROR_NEGATIVE_SEEK);
    CloseHandle(file);
}

TEST_F(FilesTest, ShareModesHoldBetweenProcesses) {
    ASSERT_TRUE(write(u"C:\\file", "x"));
    struct {
        DWORD access, share;
        DWORD otherAccess, otherShare;
        bool isAllowed;
    } const cases[] = {
        {GENERIC_READ, FILE_SHARE_READ, GENERIC_READ, FILE_SHARE_READ, true},
        {GENERIC_READ, FILE_SHARE_READ, GENERIC_WRITE, shareAll, false},
        {GENERIC_READ, shareAll, GENERIC_WRITE, FILE_SHARE_WRITE, false},
        {GENERIC_READ, shareAll, GENERIC_WRITE, FILE_SHARE_READ, true},
        {GENERIC_WRITE, FILE_SHARE_READ, GENERIC_READ, FILE_SHARE_READ, false},
        {GENERIC_WRITE, FILE_SHARE_READ, GENERIC_READ, shareAll, true},
        {GENERIC_WRITE, 0, GENERIC_READ, shareAll, false},
    };
    for (const auto& each : cases) {
        const HANDLE file = open(u"C:\\file", each.access, each.share);
        ASSERT_NE(file, INVALID_HANDLE_VALUE);
        auto other = [&] {
            const HANDLE second = open(u"C:\\FILE", each.otherAccess, each.otherShare);
            return (second != INVALID_HANDLE_VALUE) == each.isAllowed &&
                   (each.isAllowed || GetLastError() == ERROR_SHARING_VIOLATION);
        };
        EXPECT_TRUE(succeeded(startProcess(other))) << &each - cases;
        EXPECT_EQ(succeeded(startProcess([] { return DeleteFileW(u"C:\\file") != FALSE; })),
                  (each.share & FILE_SHARE_DELETE) != 0);
        CloseHandle(file);
        write(u"C:\\file", "x");
    }
}

TEST_F(FilesTest, AKilledProcessLeavesNoShareLock) {
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t child = startProcess([&] {
        open(u"C:\\file", GENERIC_WRITE, 0);
        if (::write(ready[1], "x", 1) != 1)
            return false;
        pause();
        return true;
    });
    char byte;
    ASSERT_EQ(::read(ready[0], &byte, 1), 1);
    EXPECT_EQ(open(u"C:\\file", GENERIC_READ), INVALID_HANDLE_VALUE);
    kill(child, SIGKILL);
    succeeded(child);
    EXPECT_TRUE(CloseHandle(open(u"C:\\file", GENERIC_READ)));
    close(ready[0]);
    close(ready[1]);
}

// Each process writes its own spelling; all must end up with one file.
TEST_F(FilesTest, SpellingsCreatedAtOnceBecomeOneFile) {
    const LPCWSTR spellings[] = {u"C:\\name", u"C:\\Name", u"C:\\NAME", u"C:\\naMe"};
    for (int round = 0; round < 20; ++round) {
        std::vector<pid_t> children;
        for (LPCWSTR name : spellings)
            children.push_back(startProcess([&] { return write(name, "x"); }));
        for (const pid_t child : children)
            EXPECT_TRUE(succeeded(child));
        ASSERT_EQ(list(u"C:\\name*").size(), 1u);
        ASSERT_TRUE(DeleteFileW(u"C:\\name"));
    }
}

TEST_F(FilesTest, AReplacedFileIsAlwaysWhole) {
    ASSERT_TRUE(write(u"C:\\value", std::string(5000, 'a')));
    std::atomic<bool> isDone = false;
    std::thread writer([&] {
        for (int i = 0; i < 500; ++i) {
            const std::string text(5000 + i, static_cast<char>('a' + i % 26));
            write(u"C:\\value.new", text);
            // Fails while the reader has the old file open.
            MoveFileExW(u"C:\\value.new", u"C:\\VALUE", MOVEFILE_REPLACE_EXISTING);
        }
        isDone = true;
    });
    int torn = 0;
    while (!isDone) {
        const std::string text = read(u"C:\\value");
        torn += text.size() < 5000 || text.find_first_not_of(text[0]) != text.npos;
    }
    writer.join();
    EXPECT_EQ(torn, 0);
    EXPECT_EQ(list(u"C:\\value"), Names{u"value"});
    ASSERT_TRUE(MoveFileExW(u"C:\\value", u"C:\\VALUE", 0));
    EXPECT_EQ(list(u"C:\\value"), Names{u"VALUE"});
}

}  // namespace
