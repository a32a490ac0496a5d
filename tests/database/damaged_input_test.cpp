// Feeds stored models, descriptions and archives with random damage to the readers. Each kind runs
// for a second; DAMAGED_INPUT_SECONDS lets it run for longer, DAMAGED_INPUT_SEED repeats a run.
#include <chrono>
#include <random>

#include "database/store/byte_stream.h"
#include "description_fixture.h"

// Of the sanitizers' run-time library; absent in other builds.
extern "C" {
int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, size_t),
                                              void (*freed)(const volatile void*))
    __attribute__((weak));
size_t __sanitizer_get_allocated_size(const volatile void*) __attribute__((weak));
}

namespace {

long long memoryInUse = 0;
long long memoryPeak = 0;

void countAllocated(const volatile void*, size_t size) {
    memoryInUse += size;
    memoryPeak = std::max(memoryPeak, memoryInUse);
}

void countFreed(const volatile void* block) {
    if (block)
        memoryInUse -= __sanitizer_get_allocated_size(block);
}

unsigned fromEnvironment(const char* name, unsigned otherwise) {
    const char* const text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
}

class Damage {
public:
    explicit Damage(unsigned seed) : random_(seed) {}

    Bytes operator()(Bytes bytes) {
        for (int changes = 1 + pick(4); changes > 0 && !bytes.empty(); --changes)
            change(bytes);
        // Archives hold no empty files.
        return bytes.empty() ? Bytes{0} : bytes;
    }

    std::size_t pick(std::size_t count) { return random_() % count; }

private:
    void change(Bytes& bytes) {
        const auto place = bytes.begin() + pick(bytes.size());
        const auto length = 1 + pick(std::min<std::size_t>(bytes.end() - place, 64));
        switch (pick(6)) {
            case 0:
                *place ^= 1 << pick(8);
                break;
            case 1:
                *place = static_cast<BYTE>(random_());
                break;
            // Counts and lengths are 32 bits wide.
            case 2:
                std::fill_n(place, std::min<std::size_t>(length, 4), pick(2) ? 0xff : 0x7f);
                break;
            case 3:
                bytes.erase(place, place + length);
                break;
            case 4: {
                const Bytes piece(place, place + length);
                bytes.insert(bytes.begin() + pick(bytes.size()), piece.begin(), piece.end());
                break;
            }
            case 5:
                if (pick(8) == 0)
                    bytes.erase(place, bytes.end());
                break;
        }
    }

    std::mt19937 random_;
};

class DamagedInputTest : public DescriptionTest {
protected:
    DamagedInputTest() {
        static const int installed =
            __sanitizer_install_malloc_and_free_hooks
                ? __sanitizer_install_malloc_and_free_hooks(countAllocated, countFreed)
                : 0;
        (void)installed;
        writeArchive(driverArchive, {{u"a.psd", model}, {u"innerdata.psd", sharedItems}});
    }

    // Hands damaged copies to `use` until the time is up.
    template <class Use>
    void feed(const Bytes& good, Use use) {
        using Clock = std::chrono::steady_clock;
        const unsigned seed = fromEnvironment("DAMAGED_INPUT_SEED", std::random_device()());
        SCOPED_TRACE("DAMAGED_INPUT_SEED=" + std::to_string(seed));
        std::cout << "DAMAGED_INPUT_SEED=" << seed << std::endl;
        Damage damage(seed);
        const auto end =
            Clock::now() + std::chrono::seconds(fromEnvironment("DAMAGED_INPUT_SECONDS", 1));
        for (auto start = Clock::now(); start < end; start = Clock::now()) {
            const Bytes bad = damage(good);
            const long long before = memoryPeak = memoryInUse;
            use(bad);
            ASSERT_LT(memoryPeak - before, 16 << 20);
            ASSERT_LT(Clock::now() - start, std::chrono::seconds(5));
        }
    }

    // Asks a model for everything, as a host does that shows it.
    static void useModel(ItemTable* table) {
        if (!table)
            return;
        table->evaluateAllItems();
        for (const auto& item : *table) {
            item->detail();
            item->dataItems();
            item->setCurrentValue(item->valueText(), 0);
        }
        ByteStream stream;
        table->serialize(stream);
    }

    const Bytes model = toBytes(R"(<psd version="1.2"><model id="A"><clonemodel id="B"/>
        <item name="size" category="feature" type="pickone" default="a4" priority="1">
          <datainfo id="0" offset="-1" type="short" size="2"/>
          <pickone name="a4"><datavalue id="0" value="9"/></pickone>
          <pickone name="custompapersize1"><constraint><condition expression="tray == off"/>
          </constraint></pickone></item>
        <item name="x_mediatype" category="feature" type="pickone" default="plain">
          <constraint fixvalue="plain"><condition expression="@all_inputtray == tray1"/></constraint>
          <pickone name="plain"/><pickone name="+custom1"/></item>
        <item name="tray" category="option" type="pickone" default="off"><pickone name="off"/>
          <pickone name="on"><option id="1"/><optionattribute name="more" value="1"/></pickone></item>
        <item name="copies" category="feature" type="range" default="1">
          <range min="1" max="9" step="1"><constraint hidden="yes"/></range></item>
        <item name="code" category="feature" type="string" default="">
          <string min="0" max="8" chartype="numeric;0x2d"/></item>
        <item name="fact" category="attribute" default="1"/></model></psd>)");
    const Bytes sharedItems = toBytes(R"(<innerpsd><item name="tray" priority="5">
        <datainfo id="0" type="char" size="1"/></item></innerpsd>)");
};

}  // namespace

TEST_F(DamagedInputTest, StoredModel) {
    ASSERT_TRUE(load(u"A"));
    Bytes& stored = host.values[u"CDB_SERIALIZEDPSD"];
    const Bytes blob = stored;
    ByteStream content;
    ASSERT_TRUE(content.loadCompressed(blob));

    feed(content.bytes(), [&](const Bytes& bad) {
        ByteStream stream = createByteStreamWriter();
        for (const BYTE byte : bad)
            stream.writeU8(byte);
        stored = stream.compress();
        useModel(load(u"A").get());
    });
    feed(blob, [&](const Bytes& bad) {
        stored = bad;
        useModel(load(u"A").get());
    });
}

TEST_F(DamagedInputTest, Description) {
    feed(model, [&](const Bytes& bad) {
        host.values.clear();
        writeArchive(driverArchive, {{u"a.psd", bad}, {u"innerdata.psd", sharedItems}});
        useModel(load(u"A").get());
    });
}

TEST_F(DamagedInputTest, Archive) {
    buildModels();
    Bytes archive;
    ASSERT_TRUE(readFileLocked(driverArchive, archive));
    feed(archive, [&](const Bytes& bad) {
        host.values.clear();
        ASSERT_TRUE(writeFileLocked(driverArchive, bad));
        useModel(load(u"A").get());
    });
}
