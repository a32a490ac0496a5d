#pragma once

#include <map>
#include <set>
#include <string>

#include "database/device/communication_functions.h"
#include "foundation/system/basic_types.h"

// A printer, and the outside modules through which the driver reaches it. A test fills in what the
// printer knows. Only one can be there at a time.
class ScriptedDevice {
public:
    ScriptedDevice();
    // Fails the test when something was opened and not closed, or taken and not given back.
    ~ScriptedDevice();

    // The modules as the platform loads them.
    void offerCommunicationModule(const std::u16string& path);
    void offerQelApi();

    // The bidirectional port: questions by their numbers. A question without an answer fails.
    bool hasBidiPort = false;
    DWORD portState = 0;
    std::u16string modelName;
    std::map<DWORD, std::vector<DWORD>> numbers;
    std::map<DWORD, std::vector<std::string>> texts;
    std::map<DWORD, Bytes> bytes;

    // The management functions. They tell only the categories that are listed.
    bool hasManagement = false;
    DWORD connectError = 0;
    std::set<DWORD> categories;
    std::set<DWORD> functionCategories;
    std::string name;
    DWORD memorySize = 0;
    PMDevMemory memory{};
    DWORD colorCount = 1;
    std::vector<DWORD> options;
    std::vector<DWORD> localOptions;
    std::vector<PMDevTray> trays;
    std::vector<QelTray> qelTrays;
    std::vector<PMDevMediaType> mediaTypes;
    std::vector<PMDevFlaggedName> flaggedNames;
    std::vector<PMDevInterpreter> interpreters;
    std::vector<PMDevText> deviceTexts;
    PMDevSwitch functionSwitch{};
    PMDevCopyControl copyControl{};
    std::vector<DWORD> genericFunctions;

    // Single objects, by their identifiers. Those of a list stand below it.
    std::map<std::string, std::string> textObjects;
    std::map<std::string, DWORD> numberObjects;

    // So many more answers come before the device falls silent.
    int answersLeft = 1000000;

    // What the modules were told, and how many questions came.
    std::string askedAddress;
    std::string community;
    DWORD securityMode = 0;
    std::string userName;
    int questions = 0;
};
