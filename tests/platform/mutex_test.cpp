#include <gtest/gtest.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>
#include <windows.h>

#include <atomic>
#include <functional>
#include <thread>

#include "support/platform_test.h"

namespace {

// What the test shares with the processes that it forks.
struct Board {
    std::atomic<int> stage = 0;
    volatile int counter = 0;
};

class MutexTest : public PlatformTest {
protected:
    MutexTest() {
        void* memory =
            mmap(nullptr, sizeof(Board), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        board_ = new (memory) Board;
    }
    ~MutexTest() override { munmap(board_, sizeof(Board)); }

    static pid_t fork(const std::function<void()>& run) {
        pid_t child = ::fork();
        if (child == 0) {
            run();
            _exit(0);
        }
        return child;
    }
    void waitForStage(int stage) {
        while (board_->stage < stage)
            Sleep(1);
    }
    static void kill(pid_t child) {
        ::kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
    }

    Board* board_;
};

TEST_F(MutexTest, BelongsToOneThreadAsOftenAsItTakesIt) {
    HANDLE mutex = CreateMutexW(nullptr, TRUE, nullptr);
    EXPECT_EQ(WaitForSingleObject(mutex, INFINITE), WAIT_OBJECT_0);
    auto tryElsewhere = [&](DWORD time) {
        DWORD result = 0;
        std::thread([&] {
            EXPECT_FALSE(ReleaseMutex(mutex));
            EXPECT_EQ(GetLastError(), ERROR_NOT_OWNER);
            result = WaitForSingleObject(mutex, time);
            if (result != WAIT_TIMEOUT)
                ReleaseMutex(mutex);
        }).join();
        return result;
    };
    EXPECT_EQ(tryElsewhere(0), WAIT_TIMEOUT);
    EXPECT_TRUE(ReleaseMutex(mutex));
    EXPECT_EQ(tryElsewhere(20), WAIT_TIMEOUT);
    EXPECT_TRUE(ReleaseMutex(mutex));
    EXPECT_EQ(tryElsewhere(20), WAIT_OBJECT_0);
    EXPECT_FALSE(ReleaseMutex(mutex));
    CloseHandle(mutex);
}

TEST_F(MutexTest, NamesAreFoundAgain) {
    const std::u16string longName = u"C:/" + std::u16string(3000, u'x');
    struct {
        std::u16string first;
        std::u16string second;
        bool isSame;
    } cases[] = {
        {u"Global\\C:/data/a.json", u"Global\\C:/data/a.json", true},
        {u"Global\\marker", u"Global\\Global\\marker", true},
        {u"marker", u"Local\\marker", true},
        {u"marker", u"Global\\marker", false},
        {u"Global\\marker", u"Global\\Marker", false},
        {u"Global\\" + longName, u"Global\\" + longName, true},
        {u"Global\\" + longName, u"Global\\" + longName + u"y", false},
    };
    for (const auto& [first, second, isSame] : cases) {
        HANDLE one = CreateMutexW(nullptr, FALSE, first.c_str());
        EXPECT_TRUE(one);
        EXPECT_EQ(GetLastError(), ERROR_SUCCESS);
        HANDLE other = CreateMutexW(nullptr, FALSE, second.c_str());
        EXPECT_TRUE(other);
        EXPECT_EQ(GetLastError(), isSame ? ERROR_ALREADY_EXISTS : ERROR_SUCCESS);
        CloseHandle(one);
        CloseHandle(other);
    }
    for (const std::u16string& name : {std::u16string(u"Global\\a\\b"), std::u16string(u"Global\\"),
                                       std::u16string(40000, u'x')})
        EXPECT_FALSE(CreateMutexW(nullptr, FALSE, name.c_str()));
}

TEST_F(MutexTest, KeepsProcessesApart) {
    constexpr int processes = 6;
    constexpr int rounds = 500;
    std::vector<pid_t> children;
    for (int i = 0; i < processes; ++i)
        children.push_back(fork([&] {
            for (int round = 0; round < rounds; ++round) {
                HANDLE mutex = CreateMutexW(nullptr, FALSE, u"Global\\counter");
                WaitForSingleObject(mutex, INFINITE);
                const int value = board_->counter;
                if (round % 50 == 0)
                    std::this_thread::yield();
                board_->counter = value + 1;
                ReleaseMutex(mutex);
                CloseHandle(mutex);
            }
        }));
    for (pid_t child : children)
        waitpid(child, nullptr, 0);
    EXPECT_EQ(board_->counter, processes * rounds);
}

TEST_F(MutexTest, ReportsAnOwnerThatWasKilled) {
    HANDLE mutex = CreateMutexW(nullptr, FALSE, u"Global\\killed");
    pid_t child = fork([&] {
        HANDLE own = CreateMutexW(nullptr, FALSE, u"Global\\killed");
        WaitForSingleObject(own, INFINITE);
        WaitForSingleObject(own, INFINITE);
        board_->stage = 1;
        pause();
    });
    waitForStage(1);
    EXPECT_EQ(WaitForSingleObject(mutex, 20), WAIT_TIMEOUT);
    // One waits already when the owner dies.
    std::thread waiting([&] {
        EXPECT_EQ(WaitForSingleObject(mutex, INFINITE), WAIT_ABANDONED);
        EXPECT_TRUE(ReleaseMutex(mutex));
        EXPECT_FALSE(ReleaseMutex(mutex));
    });
    Sleep(20);
    kill(child);
    waiting.join();
    EXPECT_EQ(WaitForSingleObject(mutex, INFINITE), WAIT_OBJECT_0);
    ReleaseMutex(mutex);
    CloseHandle(mutex);
}

TEST_F(MutexTest, ExistsOnlyWhileSomebodyUsesIt) {
    auto exists = [] {
        HANDLE mutex = CreateMutexW(nullptr, FALSE, u"Global\\marker");
        const bool result = GetLastError() == ERROR_ALREADY_EXISTS;
        CloseHandle(mutex);
        return result;
    };
    pid_t child = fork([&] {
        CreateMutexW(nullptr, TRUE, u"Global\\marker");
        board_->stage = 1;
        pause();
    });
    waitForStage(1);
    EXPECT_TRUE(exists());
    EXPECT_TRUE(exists());
    kill(child);
    EXPECT_FALSE(exists());

    // What a thread still owns can't vanish with its last handle.
    HANDLE mutex = CreateMutexW(nullptr, TRUE, u"Global\\marker");
    CloseHandle(mutex);
    EXPECT_TRUE(exists());
    mutex = CreateMutexW(nullptr, FALSE, u"Global\\marker");
    EXPECT_TRUE(ReleaseMutex(mutex));
    CloseHandle(mutex);
    EXPECT_FALSE(exists());
}

TEST_F(MutexTest, WhatKilledProcessesUsedIsFreeAgain) {
    auto create = [](int number) {
        const std::string name = "Global\\" + std::to_string(number);
        return CreateMutexW(nullptr, TRUE, std::u16string(name.begin(), name.end()).c_str());
    };
    // Until there is room for no other.
    pid_t child = fork([&] {
        int number = 0;
        while (create(++number)) {
        }
        board_->stage = 1;
        pause();
    });
    waitForStage(1);
    EXPECT_FALSE(create(0));
    EXPECT_EQ(GetLastError(), ERROR_NOT_ENOUGH_MEMORY);
    kill(child);
    HANDLE mutex = create(0);
    ASSERT_TRUE(mutex);
    EXPECT_EQ(GetLastError(), ERROR_SUCCESS);
    ReleaseMutex(mutex);
    CloseHandle(mutex);
}

TEST_F(MutexTest, SurvivesKillsAtAnyMoment) {
    HANDLE mutex = CreateMutexW(nullptr, FALSE, u"Global\\battered");
    for (int round = 0; round < 100; ++round) {
        pid_t child = fork([&] {
            for (;;) {
                // The second name is created and removed all the time.
                for (const char16_t* name : {u"Global\\battered", u"Global\\fleeting"}) {
                    HANDLE own = CreateMutexW(nullptr, FALSE, name);
                    WaitForSingleObject(own, INFINITE);
                    ReleaseMutex(own);
                    CloseHandle(own);
                }
                board_->stage = round + 1;
            }
        });
        waitForStage(round + 1);
        std::this_thread::sleep_for(std::chrono::microseconds(round * 7));
        kill(child);
        ASSERT_NE(WaitForSingleObject(mutex, 5000), WAIT_TIMEOUT);
        ReleaseMutex(mutex);
        HANDLE fleeting = CreateMutexW(nullptr, FALSE, u"Global\\fleeting");
        ASSERT_NE(GetLastError(), ERROR_ALREADY_EXISTS);
        ASSERT_EQ(WaitForSingleObject(fleeting, 5000), WAIT_OBJECT_0);
        ReleaseMutex(fleeting);
        CloseHandle(fleeting);
    }
    CloseHandle(mutex);
}

}  // namespace
