// Feeds stored models, descriptions and archives with random damage to the readers.
#include "support/damaged_input.h"
#include "description_fixture.h"
#include "input/byte_stream.h"

namespace {

// Each test starts from a good driver archive and damages one layer of it: the copy stored in the
// host, the description's text or the archive's bytes. No result is compared, since a refused load
// and a model with odd contents are both fine; the readers just have to come back.
class DamagedInputTest : public DescriptionTest {
protected:
    DamagedInputTest() {
        writeArchive(driverArchive, {{u"a.psd", model}, {u"innerdata.psd", sharedItems}});
    }

    // Asks a model for everything, as a host does that shows it.
    static void useModel(ItemTable* table) {
        // Damage may well make the load fail, so a null table is an expected outcome.
        if (!table)
            return;
        table->evaluateAllItems();
        for (const auto& item : *table) {
            item->detail();
            item->dataItems();
            // Feeds the item its own text, so the setter also sees values that came out of the
            // damage.
            item->setCurrentValue(item->valueText(), 0);
        }
        ByteStream stream;
        table->serialize(stream);
    }

    // Default member initialisers run before the constructor's body, so both texts are ready when
    // it writes the archive.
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
    // A copy, since the lambdas below overwrite the host's value through the reference.
    const Bytes blob = stored;
    ByteStream content;
    ASSERT_TRUE(content.loadCompressed(blob));

    // Damages the unpacked content and packs it again, so that decompression succeeds and the
    // damage reaches the reader of the records.
    feedDamaged(content.bytes(), [&](const Bytes& bad) {
        stored = ByteStream(bad).compress();
        useModel(load(u"A").get());
    });
    // Here the packed bytes are hit, which tests the unpacking itself.
    feedDamaged(blob, [&](const Bytes& bad) {
        stored = bad;
        useModel(load(u"A").get());
    });
}

TEST_F(DamagedInputTest, Description) {
    feedDamaged(model, [&](const Bytes& bad) {
        // Without this the copy stored by an earlier round would still be there to be read.
        host.values.clear();
        writeArchive(driverArchive, {{u"a.psd", bad}, {u"innerdata.psd", sharedItems}});
        useModel(load(u"A").get());
    });
}

TEST_F(DamagedInputTest, Archive) {
    // Adds the finished models, so damage can also land in them.
    buildModels();
    Bytes archive;
    ASSERT_TRUE(readFileLocked(driverArchive, archive));
    feedDamaged(archive, [&](const Bytes& bad) {
        host.values.clear();
        ASSERT_TRUE(writeFileLocked(driverArchive, bad));
        useModel(load(u"A").get());
    });
}
