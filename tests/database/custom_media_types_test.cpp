#include "database/store/custom_media_types.h"

#include <gtest/gtest.h>

#include "input/data_access_adapter.h"
#include "model/item_table.h"
#include "model/pick_one_item.h"
#include "model/storage_item.h"
#include "support/memory_host.h"

namespace {

class CustomMediaTypesTest : public testing::Test {
protected:
    void SetUp() override {
        PickOneItem::Options options;
        for (const WCHAR* name : {u"plain", u"+custom1", u"+custom2"})
            options.push_back(makeOptionElement({.name = name}));
        table.add(std::make_unique<PickOneItem>(
            ItemData{.name = u"documentbody_mediatype", .defaultText = u"plain"},
            std::move(options)));
        table.add(std::make_unique<StorageItem>(u"custommediatype_info", u"attribute", u""));
    }

    std::u16string info() const { return table.find(u"custommediatype_info")->currentValue(); }

    // The options that can be chosen, each with the media type as which conditions see it.
    std::u16string choices() {
        std::u16string choices;
        CapsItem& item = *table.find(u"documentbody_mediatype");
        item.evaluate();
        const ItemDetail detail = item.detail();
        for (const auto& option : std::get<std::vector<OptionDetail>>(detail.kindData)) {
            if (!option.constrained)
                choices += option.name + u"[" + option.displayText + u"]=" +
                           item.optionValueName(option.name) + u" ";
        }
        return choices;
    }

    MemoryHost host;
    CDB_DataAccess_S access = host.dataAccess();
    DataAccessAdapter data{&access};
    ItemTable table;
};

TEST_F(CustomMediaTypesTest, AreKeptAndOfferedByTheNextDatabase) {
    storeCustomMediaTypes(
        {{u"+custom2", "Pap\xC3\xA9\nA", u"plain", 33}, {u"+custom9", "B", u"thick", 2}}, data);
    EXPECT_EQ(
        std::string(host.values[u"CDB_CUSTOM_MEDIA_TYPE_MULTI"].begin(),
                    host.values[u"CDB_CUSTOM_MEDIA_TYPE_MULTI"].end()),
        std::string("\nv2\tplain\t+custom2\t33\t7\tthick\t+custom9\t2\t1\tv2\nPap\xC3\xA9\nAB") +
            '\0');
    EXPECT_TRUE(loadCustomMediaTypes(data, table));
    EXPECT_EQ(info(), u"Papé A\n33\n\nB\n2\n\n\n\n");
    EXPECT_EQ(choices(), u"plain[]=plain +custom2[Papé A]=plain ");
}

TEST_F(CustomMediaTypesTest, NoneLeaveTheModelAlone) {
    EXPECT_FALSE(loadCustomMediaTypes(data, table));
    storeCustomMediaTypes({}, data);
    EXPECT_EQ(host.values[u"CDB_CUSTOM_MEDIA_TYPE_MULTI"],
              Bytes({'\n', 'v', '2', '\t', 'v', '2', '\n', 0}));
    EXPECT_TRUE(loadCustomMediaTypes(data, table));
    EXPECT_EQ(info(), u"");
}

TEST_F(CustomMediaTypesTest, ABrokenTextKeepsWhatCanBeRead) {
    for (const WCHAR* stored :
         {u"plain\n+custom1\nName\n2", u"a\n\nnameless\n1\nplain\n+custom1\nName"}) {
        ASSERT_TRUE(data.setString(u"CDB_CUSTOM_MEDIA_TYPE", stored));
        EXPECT_TRUE(loadCustomMediaTypes(data, table));
        EXPECT_EQ(choices(), u"plain[]=plain +custom1[Name]=plain ");
    }
}

}  // namespace
