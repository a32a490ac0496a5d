/*
 * Writes the XML of an invented printer model and of the filters that go with it. Everything
 * follows from an item's index, so the same count always gives the same text, and the names in the
 * filters match those in the model. Items come in tens: eight pick-one items, a range and a
 * string, with rules that mostly point at the first item of a ten. Both generators wrap a loop
 * over the same indexes in their root element.
 */
#include "generated_model.h"

#include <sstream>

namespace {

std::string itemName(int index) {
    return "item" + std::to_string(index);
}

// Options as a printer's settings have them: a few switches, now and then a long list, and a rule
// on every third option that looks at an item evaluated earlier.
void writePickOne(std::ostream& output, int index) {
    // Items 1 to 10 look at item0, items 11 to 20 at item10, so a rule never points at the item
    // itself or a later one. Item 0 has nothing before it, which is why both kinds of rule below
    // leave it out.
    const std::string earlier = itemName((index - 1) / 10 * 10);
    if (index > 0)
        output << "<constraint fixvalue=\"option0\"><condition expression=\"" << earlier
               << " == option3\"/></constraint>\n";
    // Even the short list has option0 to option4, so the options that rules and filters name exist
    // in every pick-one item.
    const int optionCount = index % 4 == 0 ? 20 : 5;
    for (int option = 0; option < optionCount; ++option) {
        output << "<pickone name=\"option" << option << "\"><datavalue id=\"0\" value=\"" << option
               << "\"/>";
        if (index > 0 && option % 3 == 2)
            output << "<constraint><condition expression=\"" << earlier
                   << " == option1\"/></constraint>";
        output << "</pickone>\n";
    }
}

void writeItem(std::ostream& output, int index) {
    const int place = index % 10;
    const char* const type = place == 8 ? "range" : place == 9 ? "string" : "pickone";
    // The priority grows with the index. The default has to suit the type: option0 exists in each
    // pick-one item, and 1 lies within the range of 1 to 999 and is a valid string.
    output << "<item name=\"" << itemName(index) << "\" category=\"feature\" type=\"" << type
           << "\" priority=\"" << 100 + index << "\" default=\"" << (place < 8 ? "option0" : "1")
           << "\"><datainfo id=\"0\" offset=\"-1\" type=\"short\" size=\"2\"/>\n";
    if (place == 8)
        output << "<range min=\"1\" max=\"999\" step=\"1\" magnification=\"0\"/>\n";
    else if (place == 9)
        output << "<string min=\"0\" max=\"32\" chartype=\"alphanumeric\"/>\n";
    else
        writePickOne(output, index);
    output << "</item>\n";
}

// Of every ten items eight have filters, one of them all that a pick-one item can have; some
// corrections always hold.
void writeActions(std::ostream& output, int index) {
    // The first item of the same ten: 17 / 10 * 10 gives item10.
    const std::string first = itemName(index / 10 * 10);
    output << "<item name=\"" << itemName(index) << "\">";
    switch (index % 10) {
        // Items 0 to 3 can set each other off: option1 of item0 moves item1, and option4 of item1
        // sends item0 back to option0.
        case 0:
            output << "<chain trigger=\"option1\" target=\"" << itemName(index + 1)
                   << "\" value=\"option1\"/>";
            break;
        case 1:
        case 2:
        case 3:
            output << "<chain trigger=\"option4\" target=\"" << first << "\" value=\"option0\"/>";
            break;
        // Its correction holds while the first item is at anything but option2, so it holds with
        // the defaults too.
        case 4:
            output << "<chain trigger=\"option4\" target=\"" << first
                   << "\" value=\"option0\"/><correction value=\"option0\"><condition "
                      "expression=\""
                   << first << " != option2\"/></correction>";
            break;
        case 5:
        case 6:
            output << "<correction value=\"option1\"><condition expression=\"" << first
                   << " == option2\"/></correction>";
            break;
        case 8:
            // Pairs the ranges of two neighbouring tens in both directions: item8 converts to
            // inches for item18, and item18 back to millimetres for item8. The partner exists for
            // every such item if the count is a multiple of 20, as 300 and 3000 are.
            output << "<conversionchain target=\""
                   << itemName(index % 20 < 10 ? index + 10 : index - 10) << "\" type=\""
                   << (index % 20 < 10 ? "mmtoinch_round" : "inchtomm_round") << "\"/>";
            break;
    }
    // Items 7 and 9 of each ten end up here with an empty element.
    output << "</item>\n";
}

}  // namespace

std::string generateActionDescription(int itemCount) {
    std::ostringstream output;
    output << "<actionpsd>\n";
    for (int i = 0; i < itemCount; ++i)
        writeActions(output, i);
    output << "</actionpsd>\n";
    return output.str();
}

std::string generateDescription(int itemCount) {
    std::ostringstream output;
    output << "<psd version=\"1.2\"><model id=\"Generated\">\n";
    for (int i = 0; i < itemCount; ++i)
        writeItem(output, i);
    output << "</model></psd>\n";
    return output.str();
}
