/*
 * Follows printer descriptions from XML text to the finished table of items. readItems() wraps a
 * test's fragments into a model document and a shared one, reads both and has parsePsdDocument()
 * build the table. The tests then look at the items, in some cases after evaluateAllItems() has
 * applied constraints and dependencies. The last two tests cover what may alter the outcome: a
 * filter that limits options, and an extension that edits the document before it is parsed.
 */
#include <gmock/gmock.h>

#include "database/description/extension_description.h"
#include "database/description/psd_element_reader.h"
#include "database/description/spec_filter.h"
#include "input/psd_reader.h"
#include "model/item_table.h"
#include "model/pick_one_item.h"
#include "support/bytes.h"

using testing::ElementsAre;
using testing::Pair;

namespace {

// The second model is there to show that items of other models stay out of the table for M.
std::string modelDescription(const std::string& items) {
    return "<psd version='1.2'><model id='M'>" + items +
           "</model><model id='other'><item "
           "name='foreign' category='attribute' default='1'/></model></psd>";
}

// An empty sharedItems still makes a valid shared document, and without a filter all options are
// kept.
std::unique_ptr<ItemTable> readItems(const std::string& modelItems,
                                     const std::string& sharedItems = "",
                                     const SpecFilter* filter = nullptr) {
    const auto model = PsdReader::create(toBytes(modelDescription(modelItems)));
    const auto shared = PsdReader::create(toBytes("<innerpsd>" + sharedItems + "</innerpsd>"));
    return parsePsdDocument(u"M", *model, *shared, nullptr, false, filter);
}

// The item must exist. If it is of another kind, the cast throws and the test fails there.
const PickOneItem& pickOne(const ItemTable& table, std::u16string_view name) {
    return dynamic_cast<const PickOneItem&>(*table.find(name));
}

WideStrings optionNames(const PickOneItem& item) {
    WideStrings names;
    for (const auto& option : item.elements())
        names.push_back(option->name());
    return names;
}

// Type and value of each part of an item.
std::vector<std::pair<std::u16string, std::u16string>> dataOf(const CapsItem& item) {
    std::vector<std::pair<std::u16string, std::u16string>> data;
    for (const DataItem& part : item.dataItems())
        data.emplace_back(part.type, part.value);
    return data;
}

}  // namespace

TEST(PsdReader, AcceptsOnlyKnownRoots) {
    // The first entry spells out std::pair because the type of the list is deduced from it. A psd
    // root needs a known version and a model as its first element, where a comment before it
    // doesn't count; innerpsd needs neither.
    for (const auto& [text, accepted] :
         {std::pair{"<psd version='1.2'><!-- c --><model/></psd>", true},
          {"<psd version='1.0'><models/></psd>", false},
          {"<psd version='1.3'><model/></psd>", false},
          {"<psd><model/></psd>", false},
          {"<psd version='1.0'/>", false},
          {"<innerpsd/>", true},
          {"<other/>", false},
          {"<psd", false}})
        EXPECT_EQ(PsdReader::create(toBytes(text)) != nullptr, accepted) << text;
}

TEST(ParsePsdDocument, MakesItemsByCategoryAndType) {
    // The category goes before the type: note is an attribute, so it keeps its default although a
    // pickone without options could not. An unknown type such as matrix makes no item, and option
    // names are case sensitive, so "on" doesn't match "On".
    const auto table = readItems(
        "<item name='note' category='attribute' type='pickone' default='kept'/>"
        "<item name='copies' category='feature' type='range' default='1'>"
        "<range min='1' max='99'/></item>"
        "<item name='code' category='feature' type='stringlimit'><string max='3'/></item>"
        "<item name='odd' category='feature' type='matrix'/>"
        "<item name='tray' category='option' type='pickone' default='on'><pickone "
        "name='On'/></item>");
    // This item isn't in the description; its value is the version of the root element.
    EXPECT_EQ(table->find(u"psdversion")->currentValue(), u"1.2");
    EXPECT_EQ(table->find(u"note")->currentValue(), u"kept");
    EXPECT_FALSE(table->find(u"copies")->setCurrentValue(u"100", SetNow));
    EXPECT_TRUE(table->find(u"copies")->setCurrentValue(u"99", SetNow));
    // stringlimit is another name for the string type, so both end up in one family.
    EXPECT_EQ(table->find(u"code")->familyName(), u"string");
    EXPECT_FALSE(table->find(u"odd"));
    EXPECT_FALSE(table->find(u"tray"));  // its default is none of its options
    EXPECT_FALSE(table->find(u"foreign"));
}

TEST(ParsePsdDocument, ReadsConstraintsWithValuesOfSeveralWords) {
    // Everything after the operator has to be taken as one value. If it ended at the space,
    // "thick" would not equal "thick card" and duplex would stay on.
    const auto table = readItems(
        "<item name='paper' category='attribute' default='thick card'/>"
        "<item name='duplex' category='feature' type='pickone' default='on'>"
        "<constraint fixvalue='off'><condition expression='paper == thick card'/></constraint>"
        "<constraint hidden='yes'><condition expression='paper == thin'/></constraint>"
        "<pickone name='off'/><pickone name='on'/></item>");
    table->evaluateAllItems();
    EXPECT_EQ(table->find(u"duplex")->currentValue(), u"off");
    // The second constraint compares with another paper, so its effect must not leak in from the
    // first.
    EXPECT_FALSE(table->find(u"duplex")->isHidden());
}

TEST(ParsePsdDocument, PlacesItemsThatHaveNoPlace) {
    const auto table = readItems(
        "<item name='a' category='feature' type='pickone' default='z'>"
        "<pickone name='x'/><pickone name='y'/><pickone name='z'/></item>"
        "<item name='b' category='feature' type='pickone' default='x'>"
        "<datainfo id='3' type='short' size='1'/>"
        "<pickone name='x'><datavalue id='3' value='70'/></pickone></item>");
    // Without any datainfo the item gets a char that holds the position of the chosen option: z is
    // the third, so 2.
    EXPECT_THAT(dataOf(*table->find(u"a")), ElementsAre(Pair(u"char", u"2")));
    EXPECT_THAT(dataOf(*table->find(u"b")), ElementsAre(Pair(u"short", u"70")));
    // The datainfo gives a size but no offset, so a place is assigned, starting at 0.
    EXPECT_EQ(table->find(u"b")->dataInfo().front().offset, 0);
}

TEST(ParsePsdDocument, SharedItemsCompleteAndNeverReplace) {
    // duplex leaves its priority and data open, and staple states both. The empty priority counts
    // as stated and reads as 0, so the shared 9 doesn't apply.
    const auto table = readItems(
        "<item name='duplex' category='feature' type='pickone' default='off'>"
        "<pickone name='off'/><pickone name='on'/></item>"
        "<item name='staple' category='feature' type='pickone' default='off' priority=''>"
        "<datainfo id='1' type='char'/><pickone name='off'><datavalue id='1' "
        "value='own'/></pickone>"
        "</item>",
        "<item name='duplex' priority='30'><datainfo id='4' type='char' size='1'/>"
        "<pickone name='on'><datavalue id='4' value='5'/></pickone>"
        "<pickone name='off'><datavalue id='4' value='6'/></pickone></item>"
        "<item name='staple' priority='9'><datainfo id='2' type='short'/>"
        "<pickone name='off'><datavalue id='1' value='shared'/></pickone></item>"
        "<item name='absent' category='attribute' default='1'/>"
        "<item name='inner' inneritem='yes' category='attribute' default='2'/>");
    EXPECT_EQ(table->find(u"duplex")->priority(), 30);
    // The shared options come in the opposite order, so the 6 for off shows that they are matched
    // by name and not by position.
    EXPECT_THAT(dataOf(*table->find(u"duplex")), ElementsAre(Pair(u"char", u"6")));
    EXPECT_EQ(table->find(u"staple")->priority(), 0);
    // A shared value for an id that the model already fills is ignored, and so is the additional
    // datainfo.
    EXPECT_THAT(dataOf(*table->find(u"staple")), ElementsAre(Pair(u"char", u"own")));
    // A shared item that the model lacks is added only when it is marked as an inneritem.
    EXPECT_FALSE(table->find(u"absent"));
    EXPECT_EQ(table->find(u"inner")->currentValue(), u"2");
}

TEST(ParsePsdDocument, OptionsOfOneNameShareTheirChildren) {
    // Each z brings one value and the second also a constraint. Both must end up with a, b and the
    // constraint, while remaining two separate options.
    const auto table = readItems(
        "<item name='fold' category='feature' type='pickone' default='off'>"
        "<datainfo id='1' type='char' size='1'/><datainfo id='2' type='char' size='1'/>"
        "<pickone name='off'/><pickone name='z'><datavalue id='1' value='a'/></pickone>"
        "<pickone name='z'><datavalue id='2' value='b'/><constraint/></pickone></item>");
    const auto& options = pickOne(*table, u"fold").elements();
    // An assertion, since the loop below would otherwise reach past the end.
    ASSERT_EQ(options.size(), 3u);
    for (const auto& option : {options[1].get(), options[2].get()}) {
        EXPECT_THAT(option->summary().values, ElementsAre(u"a", u"b"));
        EXPECT_TRUE(option->isConstrained());
    }
}

TEST(ParsePsdDocument, CustomMediaTypesAreBasedOnPlainPaper) {
    // The custom option carries no data of its own, so its value text is that of plain.
    const auto table = readItems(
        "<item name='custommediatype_feature' category='attribute' default='2'/>"
        "<item name='body_mediatype' category='feature' type='pickone' default='+custom1'>"
        "<pickone name='plain'/><pickone name='+custom1'/></item>");
    EXPECT_EQ(table->find(u"body_mediatype")->valueText(), u"plain");
}

TEST(ParsePsdDocument, OptionsOfDevicesMakeFeatures) {
    const auto table = readItems(
        "<item name='finisher' category='option' type='pickone' default='none'><pickone "
        "name='none'/>"
        "<pickone name='booklet'><optionattribute name='staple_unit' value='center'/></pickone>"
        "</item>");
    // No item of this name is described: it arises from the optionattribute. The 0 stands for the
    // options, like none, that don't have the attribute.
    EXPECT_THAT(optionNames(pickOne(*table, u"staple_unit")), ElementsAre(u"0", u"center"));
    // The deferred change reaches staple_unit with the evaluation that follows.
    table->find(u"finisher")->setCurrentValue(u"booklet", SetDeferred);
    table->evaluateAllItems();
    EXPECT_EQ(table->find(u"staple_unit")->currentValue(), u"center");
}

TEST(SpecFilter, LimitsTheOptionsThatItLists) {
    // Of the three items only paper gets a list: generated is excluded by its inneritem='no', and
    // bare names no options.
    const auto fromDescription = createSpecFilterFromDescription(
        toBytes("<innerpsd><item name='paper'><pickone name='a4'/><pickone name='a3'/></item>"
                "<item name='generated' inneritem='no'><pickone name='x'/></item>"
                "<item name='bare'/></innerpsd>"));
    ASSERT_TRUE(fromDescription);
    const Bytes blob = fromDescription->serialize();
    // The filter used below is the one read back from its serialized form, so the table also tests
    // the round trip.
    const auto filter = createSpecFilterFromData(blob);
    ASSERT_TRUE(filter);
    EXPECT_FALSE(filter->optionsOf(u"generated") || filter->optionsOf(u"bare"));
    // The text closes the item as well, so each use below adds only the opening tag.
    const std::string options =
        "<pickone name='a3'/><pickone name='b5'/><pickone name='a4'/></item>";
    const auto table =
        readItems("<item name='paper' category='feature' type='pickone' default='a4'>" + options +
                      "<item name='tray' category='feature' type='pickone' default='a4'>" + options,
                  "", filter.get());
    // The filter decides which options stay, but their order is that of the description: a3 comes
    // first although the filter lists a4 first. tray isn't in the filter and keeps all three.
    EXPECT_THAT(optionNames(pickOne(*table, u"paper")), ElementsAre(u"a3", u"a4"));
    EXPECT_THAT(optionNames(pickOne(*table, u"tray")), ElementsAre(u"a3", u"b5", u"a4"));
    // A blob that ends 4 bytes early is refused as a whole instead of giving a shorter list.
    EXPECT_FALSE(createSpecFilterFromData(Bytes(blob.begin(), blob.end() - 4)));
}

TEST(ExtensionDescription, ReplacesElseAppends) {
    const auto target = PsdReader::create(
        toBytes(modelDescription("<item name='duplex' default='old'/><item name='staple'/>")));
    // The three cases are a path that finds its item, one that names an item the target lacks, and
    // one that names none. They lead to replacing, appending and ignoring.
    const auto extension = createExtensionDescriptionReader(toBytes(
        "<extcapspsd version='1.0'><replace txpath=\"/psd/model/item[@name='duplex']\">"
        "<item name='duplex' default='new'/></replace><replace txpath=\"/x/item[@name='punch']\">"
        "<item name='punch'/></replace><replace txpath='item'><item name='lost'/></replace>"
        "</extcapspsd>"));
    ASSERT_TRUE(extension);
    // Changes the target in place, so the selections below see the edited document.
    extension->applyTo(*target, u"M");
    WideStrings names;
    for (const XmlNodeRecord& item : target->select(u"/psd/model[@id='M']/item"))
        names.push_back(item.attributeText(u"name"));
    EXPECT_THAT(names, ElementsAre(u"duplex", u"staple", u"punch"));
    // The new duplex takes the position of the old one, at the front.
    EXPECT_EQ(target->select(u"/psd/model/item").front().attributeText(u"default"), u"new");
    // Appending is confined to the model passed to applyTo(), so the other still has its single
    // item.
    EXPECT_EQ(target->select(u"/psd/model[@id='other']/item").size(), 1u);

    // Refused are another version, a root without children and a root of another name.
    for (const char* refused : {"<extcapspsd version='1.1'><replace/></extcapspsd>",
                                "<extcapspsd version='1.0'/>", "<psd version='1.0'><a/></psd>"})
        EXPECT_FALSE(createExtensionDescriptionReader(toBytes(refused))) << refused;
}
