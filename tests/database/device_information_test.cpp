// Every way to a device, and what its answers mean.
#include "database/device/device_information.h"

#include <gmock/gmock.h>

#include "database/device/snmp_device_query.h"
#include "device_fixture.h"

using testing::ElementsAre;

namespace {

constexpr char sysName[] = ".1.3.6.1.2.1.1.5.0";
// The column without its last index; the test appends .1, .2 and so on for the single
// interpreters.
constexpr char interpreters[] = ".1.3.6.1.2.1.43.15.1.1.5.1";

// Wraps a DeviceInformation and turns its answers into short texts. A query that returns false
// reads "(none)", which keeps it apart from one that succeeds with an empty text. Each test has to
// script the device and call attach() before it uses the helpers.
class DeviceInformationTest : public DeviceTest {
protected:
    AttachResult attach(DWORD driverType = 0) {
        // Goes first because the old object was attached to the communication that the next line
        // replaces.
        information.reset();
        communication = DeviceCommunication::create(
            GetModuleHandleW(nullptr), {.printerName = u"Office", .community = "public"});
        information = std::make_unique<DeviceInformation>();
        return information->attach(communication.get(), u"Office", driverType);
    }

    std::u16string memory() {
        std::u16string size;
        return information->getMemory(size) ? size : u"(none)";
    }
    std::u16string postScript() {
        std::u16string kind;
        return information->getPostScriptKind(kind) ? kind : u"(none)";
    }
    std::u16string colorAndPaper() {
        std::u16string color, paper;
        return information->getColorAndMaxPaper(color, paper) ? color + u" " + paper : u"(none)";
    }
    // "tray paper orientation media", with an asterisk for the flag.
    WideStrings trays() {
        DeviceTrayRecords records;
        WideStrings texts;
        if (!information->getTrays(records))
            texts = {u"(none)"};
        for (const DeviceTrayRecord& tray : records)
            texts.push_back(tray.trayKeyword + u" " + tray.paperSize + u" " +
                            tray.paperOrientation + u" " + tray.mediaType +
                            (tray.trayFlag ? u"*" : u""));
        return texts;
    }

    std::unique_ptr<DeviceCommunication> communication;
    // Declared after the communication so that it is destroyed before it.
    std::unique_ptr<DeviceInformation> information;
};

TEST_F(DeviceInformationTest, fallsBackFromOneWayToTheNext) {
    const auto withMib = [&] { device.textObjects[sysName] = "MORVA Sample"; };
    // Each row says what the device offers, the driver type and the expected result. The
    // bidirectional port is preferred and is recognised by "localoption". Without it the
    // management functions are needed, together with either the MIB or QelApi. Driver type 2 takes
    // neither the port nor QelApi: the sixth row has both and finds no device, the seventh
    // attaches through the MIB.
    const struct {
        bool bidi, management, mib, qel;
        DWORD driverType;
        AttachResult result;
        const char16_t* optionKind;
    } cases[] = {
        {true, true, true, true, 0, AttachResult::Attached, u"localoption"},
        {false, true, true, true, 0, AttachResult::Attached, u"option"},
        {false, true, false, true, 0, AttachResult::Attached, u"option"},
        {false, true, false, false, 0, AttachResult::NoDevice, u""},
        {false, false, true, true, 0, AttachResult::NoDevice, u""},
        {true, true, false, true, 2, AttachResult::NoDevice, u""},
        {true, true, true, false, 2, AttachResult::Attached, u"option"},
    };
    for (const auto& one : cases) {
        device.hasBidiPort = one.bidi;
        device.hasManagement = one.management;
        device.categories = {PMDevOptions, PMDevSystemName};
        device.numbers[2] = {1};
        // Removes the system name of the row before, which would otherwise count as a MIB.
        device.textObjects.clear();
        if (one.mib)
            withMib();
        // The exports of QelApi.dll last from row to row, so a row without it has to take them
        // away.
        if (one.qel)
            device.offerQelApi();
        else
            platform::setModuleExports(u"QelApi.dll", {});
        // The pointer difference is the row's index, shown when the check fails.
        ASSERT_EQ(attach(one.driverType), one.result) << &one - cases;
        if (one.result != AttachResult::Attached)
            continue;
        std::u16string kind;
        std::vector<DWORD> ids;
        EXPECT_TRUE(information->getDeviceOptionIds(kind, ids));
        EXPECT_EQ(kind, one.optionKind) << &one - cases;
    }
}

TEST_F(DeviceInformationTest, tellsWhetherALaterTryMaySucceed) {
    device.hasBidiPort = true;
    // A port in this state is present but not ready, so the caller is told to try later. Without a
    // port or management functions there is nothing to wait for. A connection that fails with
    // error 1053 counts as temporary again.
    device.portState = 7;
    EXPECT_EQ(attach(), AttachResult::TryLater);
    device.hasBidiPort = false;
    EXPECT_EQ(attach(), AttachResult::NoDevice);
    device.hasManagement = true;
    device.connectError = 1053;
    EXPECT_EQ(attach(2), AttachResult::TryLater);
}

TEST_F(DeviceInformationTest, readsTheBidirectionalPort) {
    device.hasBidiPort = true;
    device.modelName = u"MORVA \u30D7\u30EA\u30F3\u30BF";
    // The keys are question numbers, the values the device's answers. The lists under 20, 21 and
    // 23 run in parallel, one position for each tray. The first (8, 1, 1) is expected as a4, plain
    // and flagged, and appears twice, as tray3 and tray3lct. The second (22, 6, 2) becomes letter,
    // thick and unflagged. The third gives no record.
    device.numbers = {{1, {13, 4, 99}},  {20, {8, 22, 8}},  {21, {1, 6, 1}},  {23, {1, 2, 0}},
                      {3, {17, 20, 2}},  {11, {600000}},    {310, {7}},       {311, {2}},
                      {312, {1}},        {320, {1, 0, 2}},  {80, {100, 101}}, {81, {1, 6, 1}},
                      {83, {106, 2252}}, {70, {1, 2, 3, 4}}};
    device.texts = {{82, {"Blau", "Gr\xFCn"}}, {304, {"first", "second"}}};
    device.bytes = {{300, {1}}, {306, {0, 1, 1}}};
    ASSERT_EQ(attach(), AttachResult::Attached);

    // The result is 0 when the asked name equals the device's, and 1 when it differs but the
    // device's own name is in the list.
    EXPECT_EQ(information->checkModel(u"MORVA", {device.modelName}), 1u);
    EXPECT_EQ(information->checkModel(device.modelName, {device.modelName}), 0u);
    EXPECT_THAT(trays(), ElementsAre(u"tray3 a4 lef plain*", u"tray3lct a4 lef plain*",
                                     u"tray2 letter lef thick"));
    EXPECT_EQ(memory() + u" " + postScript(), u"640mb emulationpostscript");
    EXPECT_TRUE(information->isFunctionEnabled());

    std::vector<DeviceCustomMediaType> types;
    ASSERT_TRUE(information->getCustomMediaTypes(types));
    ASSERT_EQ(types.size(), 2u);
    EXPECT_EQ(types[1].keyword + u" " + types[1].baseKeyword, u"+custom2 thick");
    // The name keeps the device's bytes; they are not converted, which is why the charset is
    // handed over beside it.
    EXPECT_EQ(types[1].displayName, "Gr\xFCn");
    EXPECT_EQ(types[0].charsetCode, 33u);
    CopyControlSettings copyControl;
    ASSERT_TRUE(information->getCopyControlSettings(copyControl));
    EXPECT_EQ(copyControl.controlMode + u" " + copyControl.controlType,
              u"partialoverride copyguard");
    WideStrings functions, names;
    EXPECT_TRUE(information->getGenericFunctionTypes(functions));
    EXPECT_THAT(functions, ElementsAre(u"outsingle", u"disable", u"outbundle"));
    EXPECT_TRUE(information->getFlaggedNames(names));
    // The names under 304 are paired with the flags under 306 (0, 1, 1): "first" has none,
    // "second" has one, and the third flag has no name to go with.
    EXPECT_THAT(names, ElementsAre(u"second"));
    DeviceTrayRecord texts;
    EXPECT_TRUE(information->getDeviceTexts(texts));
    // Both fields are joined to check them at once: the first and the last of the four values
    // under 70.
    EXPECT_EQ(texts.trayKeyword + texts.mediaType, u"14");
}

TEST_F(DeviceInformationTest, aDeviceThatRefusesQuestionsIsNotAskedAgain) {
    device.hasBidiPort = true;
    // Attaching uses up the one answer, so the very next question is refused.
    device.answersLeft = 1;  // its name
    ASSERT_EQ(attach(), AttachResult::Attached);
    EXPECT_EQ(memory(), u"(none)");
    const int questions = device.questions;
    // After the refused memory question, further calls must fail without asking; the unchanged
    // count below proves that nothing was sent.
    EXPECT_THAT(trays(), ElementsAre(u"(none)"));
    EXPECT_EQ(postScript(), u"(none)");
    EXPECT_EQ(device.questions, questions);
}

TEST_F(DeviceInformationTest, readsTheManagementFunctions) {
    device.hasManagement = true;
    device.textObjects[sysName] = "MORVA Sample";
    // The two category lists tell which questions this device supports. The test below changes one
    // of them to reach another source.
    device.categories = {PMDevSystemName, PMDevSystemMemory, PMDevTrays, PMDevFlaggedNameList};
    device.functionCategories = {PMDevCopyControlSettings, PMDevGenericFunctions,
                                 PMDevFunctionSwitch, PMDevDeviceTexts};
    // Two units of 3840 MB make 7680 MB, more than a 32-bit byte count can hold; wrapped around it
    // would be 3584 MB.
    device.memory = {0, 2, 0xF0000000};
    device.memorySize = 268435456;
    PMDevTray tray{};
    tray.name = "Tray 3 (LCT)";
    tray.feedDimension = 297000;
    tray.crossDimension = 210000;
    // Sizes in unit 4 are micrometres: 297000 by 210000 is A4, fed with its short edge first.
    tray.dimensionUnit = 4;
    tray.mediaTypeBits = 1;
    PMDevTray inchTray = tray;
    inchTray.name = "Tray 2";
    inchTray.feedDimension = 140200;
    inchTray.crossDimension = 85000;
    // Unit 3 counts ten-thousandths of an inch, so this tray holds 14.02 by 8.5 inches, slightly
    // more than legal.
    inchTray.dimensionUnit = 3;
    // The empty third tray must not produce a record.
    device.trays = {tray, inchTray, {}};
    Bytes bitmap(256);
    bitmap[1] = 1;
    const DWORD custom = 16777216;
    device.mediaTypes = {{"plain", 0, 0, 0, 1, nullptr, nullptr},
                         {"Blue", 106, 0, 1, custom, nullptr, bitmap.data()},
                         {"Lost", 0, 0, 9, custom, nullptr, bitmap.data()}};
    device.flaggedNames = {{"on", 0, 1}, {"off", 0, 2}};
    device.copyControl = {1, 3, 2};
    device.genericFunctions = {2};
    device.deviceTexts = {{{}, "a"}, {{}, nullptr}, {{}, "c"}, {{}, "d"}};
    ASSERT_EQ(attach(), AttachResult::Attached);

    // Two units of almost 4 GiB.
    EXPECT_EQ(memory(), u"4096mb");
    // Without this category the plain memory size is used instead: 268435456 bytes are 256 MB.
    device.categories.erase(PMDevSystemMemory);
    EXPECT_EQ(memory(), u"256mb");
    EXPECT_THAT(trays(),
                ElementsAre(u"tray3 a4 sef plain", u"tray3lct a4 sef plain", u"tray2   plain"));
    std::vector<DeviceCustomMediaType> types;
    ASSERT_TRUE(information->getCustomMediaTypes(types));
    // "plain" is no custom type and is left out, so two of the three remain.
    ASSERT_EQ(types.size(), 2u);
    // Joins the base keywords of both types. The text ends in a single "plain", so just one of
    // them has found a base.
    EXPECT_EQ(types[0].keyword + u" " + types[0].baseKeyword + types[1].baseKeyword,
              u"+custom9 plain");
    CopyControlSettings copyControl;
    EXPECT_TRUE(information->getCopyControlSettings(copyControl));
    EXPECT_EQ(copyControl.controlMode, u"printer");
    WideStrings functions, names;
    EXPECT_TRUE(information->getGenericFunctionTypes(functions));
    EXPECT_TRUE(information->getFlaggedNames(names));
    EXPECT_EQ(functions.at(0) + names.at(0), u"outbundleon");
    EXPECT_TRUE(information->isFunctionEnabled());
    // The second device text is null, and the field that belongs to it must keep what it held
    // before.
    DeviceTrayRecord texts{.paperSize = u"kept"};
    EXPECT_TRUE(information->getDeviceTexts(texts));
    EXPECT_EQ(texts.trayKeyword + texts.paperSize + texts.mediaType, u"akeptd");

    // Driver type 2 reads the same tray as legal, where type 0 gave neither paper nor orientation.
    ASSERT_EQ(attach(2), AttachResult::Attached);
    EXPECT_THAT(trays().back(), u"tray2 legal sef plain");
}

TEST_F(DeviceInformationTest, readsTheObjectsOfAnyPrinter) {
    device.hasManagement = true;
    device.textObjects[sysName] = "MORVA Sample";
    ASSERT_EQ(attach(), AttachResult::Attached);
    // The names differ in case alone, and that is enough to make them unequal.
    EXPECT_EQ(information->checkModel(u"MORVA sample", {u"MORVA Sample"}), 1u);
    EXPECT_EQ(information->modelName(), u"MORVA Sample");
    EXPECT_EQ(postScript(), u"(none)");
    EXPECT_EQ(colorAndPaper(), u"(none)");

    // Four colorants mean color, one means monochrome. A3 fits in either direction, but a side
    // that is one micrometre short falls back to a4. With the same numbers in unit 3 there is no
    // answer.
    const struct {
        DWORD colorants, unit, feed, cross;
        const char16_t* answer;
    } cases[] = {
        {4, 4, 297000, 420000, u"color a3"},
        {1, 4, 420000, 297000, u"monochrome a3"},
        {4, 4, 296999, 420000, u"color a4"},
        {4, 3, 297000, 420000, u"(none)"},
    };
    for (const auto& one : cases) {
        device.numberObjects = {{".1.3.6.1.2.1.43.10.2.1.6.1.1", one.colorants},
                                {".1.3.6.1.2.1.43.13.4.1.3.1.1", one.unit},
                                {".1.3.6.1.2.1.43.13.4.1.5.1.1", one.feed},
                                {".1.3.6.1.2.1.43.13.4.1.6.1.1", one.cross}};
        EXPECT_EQ(colorAndPaper(), one.answer);
    }
    const std::string list = interpreters;
    device.textObjects[list + ".1"] = "Adobe PostScript 3 ";
    // The trailing space keeps the name from matching. The query still succeeds, as there is an
    // interpreter, but the kind stays empty.
    EXPECT_EQ(postScript(), u"");
    device.textObjects[list + ".2"] = "PS 3 Emulation";
    device.textObjects[list + ".3"] = "Adobe PostScript 3";
    // With both kinds in the list the answer is the emulation, which also stands first.
    EXPECT_EQ(postScript(), u"emulationpostscript");
}

TEST_F(DeviceInformationTest, knowsTheMakersDevices) {
    const std::string makersObjects = ".1.3.6.1.4.1." LUMBEX_ENTERPRISE_NUMBER;
    // The device reports its type with the first numbers spelled out as names, unlike the numeric
    // form of the object asked for above.
    const std::string type = ".iso.org.dod.internet.private.enterprises." LUMBEX_ENTERPRISE_NUMBER;
    device.hasManagement = true;
    device.textObjects = {{sysName, "MORVA Sample"}, {".1.3.6.1.2.1.1.2.0", type + ".1.1"}};
    ASSERT_EQ(attach(), AttachResult::Attached);
    DeviceStatus status{};
    const auto query = SnmpDeviceQuery::create(*communication, status);
    ASSERT_TRUE(query);
    EXPECT_FALSE(query->isOwnDevice());
    // Its presence counts, not its text, which is empty. Together with the type it makes the
    // device the maker's own.
    device.textObjects[makersObjects + ".3.2.1.1.1.7.0"] = "";
    EXPECT_TRUE(query->isOwnDevice());
    // Begins with the same characters as .1.1, but the last number is 10, so a mere comparison of
    // the text's start would be wrong.
    device.textObjects[".1.3.6.1.2.1.1.2.0"] = type + ".1.10";
    EXPECT_FALSE(query->isOwnDevice());
}

TEST_F(DeviceInformationTest, asksForSeveralObjectsAtOnce) {
    // The result doesn't matter here; the call is made because it creates the communication that
    // the session is opened on.
    attach();
    const auto session = communication->openSnmpSession();
    ASSERT_TRUE(session);
    std::vector<std::string> texts;
    std::vector<DWORD> numbers;
    std::vector<ULONGLONG> largeNumbers;
    // 0xA0 is SNMP's tag for a Get request, which brings one value for each object. 0xA5 further
    // down is GetBulk.
    const SnmpSession::Request single{0xA0, {".1.3", ".1.4"}};
    EXPECT_TRUE(session->getStrings(single, 10, texts));
    EXPECT_THAT(texts, ElementsAre("0", "1"));
    // One object alone and five values of the other.
    const SnmpSession::Request bulk{0xA5, {".1.3", ".1.4"}, 1, 5};
    EXPECT_TRUE(session->getDwords(bulk, numbers));
    // One value for the first object and five for the second make six.
    EXPECT_THAT(numbers, ElementsAre(0, 1, 2, 3, 4, 5));
    EXPECT_TRUE(session->getQwords(bulk, largeNumbers));
    // The value needs 33 bits, so an answer cut to a DWORD would show up as 5.
    EXPECT_EQ(largeNumbers.at(5), (ULONGLONG{1} << 32) + 5);
    // A request without objects fails, for either kind.
    EXPECT_FALSE(session->getDwords({0xA5, {}, 1, 5}, numbers));
    EXPECT_FALSE(session->getStrings({0xA0, {}}, 10, texts));
}

TEST_F(DeviceInformationTest, readsWhatQelApiKnows) {
    device.hasManagement = true;
    device.offerQelApi();
    device.categories = {PMDevSystemName, PMDevTrays, PMDevColors};
    device.functionCategories = {PMDevInterpreters};
    // No system name is set among the text objects, so attaching has to go through QelApi.
    device.name = "MORVA Sample";
    device.memorySize = 536870912;
    device.colorCount = 4;
    // The first entry is an emulation too, but not of PostScript, so it must be passed over for
    // the second.
    device.interpreters = {{{}, "PCL XL Emulation"}, {{}, "Adobe PostScript 3"}};
    QelTray tray{};
    tray.name = "Tray 1";
    // QelApi's sizes are in millimetres: 210 in feed direction and 297 across is A4, long edge
    // first.
    tray.feedSize = 210;
    tray.crossSize = 297;
    tray.mediaTypeBits = 2;
    tray.flags = 1;
    device.qelTrays = {tray};
    ASSERT_EQ(attach(), AttachResult::Attached);
    EXPECT_EQ(information->checkModel(u"MORVA Sample", {u"MORVA Sample"}), 0u);
    EXPECT_EQ(memory() + u" " + postScript() + u" " + colorAndPaper(),
              u"512mb adobepostscript color a3");
    EXPECT_THAT(trays(), ElementsAre(u"tray1 a4 lef recycled*"));
    CopyControlSettings copyControl;
    EXPECT_FALSE(information->getCopyControlSettings(copyControl));
}

}  // namespace
