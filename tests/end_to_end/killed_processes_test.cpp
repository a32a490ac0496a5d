// Several processes work on the same settings and are killed on the way, as applications are. What
// a call had reported as stored must be there, whole, and nobody may wait for the dead.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>
#include <winreg.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <random>
#include <thread>

#include "foundation/files/locked_files.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/registry.h"
#include "support/child_process.h"
#include "support/platform_test.h"
#include "support/test_printer.h"

namespace {

struct Store {
    const char* name;
    bool (*write)(const Bytes& bytes);
    bool (*read)(Bytes& bytes);
};

const Store stores[] = {
    {"file", [](const Bytes& bytes) { return writeFileLocked(u"C:\\data\\value", bytes); },
     [](Bytes& bytes) { return readFileLocked(u"C:\\data\\value", bytes); }},
    {"registry",
     [](const Bytes& bytes) {
         return writeRegistryBytes(HKEY_CURRENT_USER, u"Software\\Test", u"value", bytes);
     },
     [](Bytes& bytes) {
         return readRegistryBinary(HKEY_CURRENT_USER, u"Software\\Test", u"value", bytes);
     }},
    {"printer data",
     [](const Bytes& bytes) {
         const auto printer = PrinterHandle::create(u"Office", 1, 0);
         return PrinterDataStore(printer.get(), nullptr).setBytes(u"value", bytes, u"ui_scope");
     },
     [](Bytes& bytes) {
         const auto printer = PrinterHandle::create(u"Office", 0, 0);
         return PrinterDataStore(printer.get(), nullptr).getBinary(u"value", bytes, u"ui_scope");
     }},
};

// A value that shows its number and whether it is whole: lengths differ, and every word is the
// number.
Bytes makeValue(DWORD number) {
    const std::vector<DWORD> words(2000 + number % 7 * 1000, number);
    const auto bytes = reinterpret_cast<const BYTE*>(words.data());
    return {bytes, bytes + words.size() * sizeof(DWORD)};
}

// 0 for a value that is missing or torn.
DWORD readNumber(const Store& store) {
    Bytes bytes;
    DWORD number = 0;
    if (!store.read(bytes) || bytes.size() < sizeof(number))
        return 0;
    std::copy_n(bytes.begin(), sizeof(number), reinterpret_cast<BYTE*>(&number));
    return bytes == makeValue(number) ? number : 0;
}

class KilledProcessesTest : public PlatformTest, public testing::WithParamInterface<Store> {
protected:
    KilledProcessesTest() { addTestPrinter(u"Office"); }
};

TEST_P(KilledProcessesTest, WhatWasStoredStaysReadable) {
    const Store& store = GetParam();
    // Seen by the children too.
    void* shared = mmap(nullptr, sizeof(std::atomic<DWORD>), PROT_READ | PROT_WRITE,
                        MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(shared, MAP_FAILED);
    auto& stored = *new (shared) std::atomic<DWORD>(1);
    ASSERT_TRUE(store.write(makeValue(1)));

    std::minstd_rand random(1);
    for (int round = 0; round < 40; ++round) {
        const pid_t writer = startProcess([&] {
            for (;;) {
                const DWORD next = stored + 1;
                if (!store.write(makeValue(next)))
                    return false;
                stored = next;
            }
        });
        // On a busy machine a process takes its time to begin.
        for (const DWORD before = stored; stored == before && isRunning(writer);)
            std::this_thread::yield();
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 20000));
        kill(writer, SIGKILL);
        int status = 0;
        ASSERT_EQ(waitpid(writer, &status, 0), writer);
        ASSERT_TRUE(WIFSIGNALED(status)) << "a write failed in round " << round;

        // The write under way may have come through.
        const DWORD found = readNumber(store);
        ASSERT_TRUE(found == stored || found == stored + 1)
            << "round " << round << ": " << found << " instead of " << stored;
        stored = found + 1;
        ASSERT_TRUE(store.write(makeValue(stored)));
    }
    // Each round wrote at least once on either side.
    EXPECT_GE(stored, 81u);
    munmap(shared, sizeof(std::atomic<DWORD>));
}

TEST_P(KilledProcessesTest, WritersAtTheSameTimeNeverFailOrTearAValue) {
    const Store& store = GetParam();
    ASSERT_TRUE(store.write(makeValue(1)));
    std::vector<pid_t> writers;
    for (DWORD first : {1000u, 2000u, 3000u})
        writers.push_back(startProcess([&, first] {
            for (DWORD i = 0; i < 100; ++i)
                if (!store.write(makeValue(first + i)) || readNumber(store) == 0)
                    return false;
            return true;
        }));
    for (const pid_t writer : writers)
        EXPECT_TRUE(succeeded(writer));
    EXPECT_EQ(readNumber(store) % 1000, 99u);
}

INSTANTIATE_TEST_SUITE_P(Stores, KilledProcessesTest, testing::ValuesIn(stores),
                         [](const auto& info) {
                             std::string name = info.param.name;
                             std::erase(name, ' ');
                             return name;
                         });

}  // namespace
