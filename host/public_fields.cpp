/*
 * Reads and prints the public members of a DEVMODE by name, driven by one table. An entry ties a
 * name to its dmFields flag, to the member that holds the value and, for some fields, to a
 * function that lists named values. setField finds the entry, has parseValue turn the text into a
 * number and stores it; printFields goes the other way, from number to name. Some lists are fixed
 * and others are asked of the driver, so a PrinterDriver is passed all the way down.
 */
#include "public_fields.h"

#include <algorithm>
#include <iostream>

#include "errors.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"

namespace {

// A value's name for people, and the number that the DEVMODE holds for it.
struct Choice {
    std::u16string name;
    LONG value;
};
using Choices = std::vector<Choice>;

// Which pointer is null tells the member's width: value and set go by small, and take large when
// small is null.
struct Field {
    std::u16string_view name;
    DWORD flag;
    // One of the two.
    SHORT DEVMODEW::*small;
    DWORD DEVMODEW::*large;
    // Null where the field has only numbers, such as copies.
    Choices (*choices)(const PrinterDriver& driver) = nullptr;

    bool isSet(const DEVMODEW& settings) const { return settings.dmFields & flag; }
    LONG value(const DEVMODEW& settings) const {
        // A SHORT keeps its sign here, so the negative DMRES qualities still equal the values of
        // their choices.
        return small ? settings.*small : static_cast<LONG>(settings.*large);
    }
    void set(DEVMODEW& settings, LONG value) const {
        if (small)
            settings.*small = static_cast<SHORT>(value);
        else
            settings.*large = static_cast<DWORD>(value);
        // Without its flag a member doesn't count, neither for isSet nor for a driver that reads
        // the DEVMODE.
        settings.dmFields |= flag;
    }
    Choices choicesOf(const PrinterDriver& driver) const {
        return choices ? choices(driver) : Choices();
    }
};

// What the driver offers: its texts, and a number for each.
template <class Number, std::size_t width>
Choices ask(const PrinterDriver& driver, WORD namesIndex, WORD numbersIndex) {
    // Names and numbers come from two questions and belong together by position.
    const auto names = driver.capabilityTexts<width>(namesIndex);
    const auto numbers = driver.capabilityList<Number>(numbersIndex);
    Choices choices;
    // A driver that leaves either question unanswered gives no choices. Of 5 names and 4 numbers,
    // the first 4 pairs count.
    for (std::size_t i = 0; names && numbers && i < std::min(names->size(), numbers->size()); ++i)
        choices.push_back({(*names)[i], static_cast<LONG>((*numbers)[i])});
    return choices;
}

// printFields and listFields follow this order. The number type and text width given to ask must
// be those that DeviceCapabilities uses for the index: papers are WORDs with names of 64
// characters, bins have names of 24, and media types are DWORDs.
const Field fields[] = {
    {u"orientation", DM_ORIENTATION, &DEVMODEW::dmOrientation, nullptr,
     [](const PrinterDriver&) -> Choices {
         return {{u"portrait", DMORIENT_PORTRAIT}, {u"landscape", DMORIENT_LANDSCAPE}};
     }},
    {u"papersize", DM_PAPERSIZE, &DEVMODEW::dmPaperSize, nullptr,
     [](const PrinterDriver& driver) { return ask<WORD, 64>(driver, DC_PAPERNAMES, DC_PAPERS); }},
    {u"paperlength", DM_PAPERLENGTH, &DEVMODEW::dmPaperLength, nullptr},
    {u"paperwidth", DM_PAPERWIDTH, &DEVMODEW::dmPaperWidth, nullptr},
    {u"scale", DM_SCALE, &DEVMODEW::dmScale, nullptr},
    {u"copies", DM_COPIES, &DEVMODEW::dmCopies, nullptr},
    {u"collate", DM_COLLATE, &DEVMODEW::dmCollate, nullptr,
     [](const PrinterDriver&) -> Choices {
         return {{u"off", DMCOLLATE_FALSE}, {u"on", DMCOLLATE_TRUE}};
     }},
    {u"source", DM_DEFAULTSOURCE, &DEVMODEW::dmDefaultSource, nullptr,
     [](const PrinterDriver& driver) { return ask<WORD, 24>(driver, DC_BINNAMES, DC_BINS); }},
    {u"mediatype", DM_MEDIATYPE, nullptr, &DEVMODEW::dmMediaType,
     [](const PrinterDriver& driver) {
         return ask<DWORD, 64>(driver, DC_MEDIATYPENAMES, DC_MEDIATYPES);
     }},
    {u"duplex", DM_DUPLEX, &DEVMODEW::dmDuplex, nullptr,
     [](const PrinterDriver&) -> Choices {
         return {{u"off", DMDUP_SIMPLEX},
                 {u"vertical", DMDUP_VERTICAL},
                 {u"horizontal", DMDUP_HORIZONTAL}};
     }},
    {u"color", DM_COLOR, &DEVMODEW::dmColor, nullptr,
     [](const PrinterDriver&) -> Choices {
         return {{u"off", DMCOLOR_MONOCHROME}, {u"on", DMCOLOR_COLOR}};
     }},
    {u"quality", DM_PRINTQUALITY, &DEVMODEW::dmPrintQuality, nullptr,
     [](const PrinterDriver&) -> Choices {
         // The named qualities are negative numbers. A positive dmPrintQuality is a resolution in
         // dots per inch, so quality=600 is accepted as a number.
         return {{u"draft", DMRES_DRAFT},
                 {u"low", DMRES_LOW},
                 {u"medium", DMRES_MEDIUM},
                 {u"high", DMRES_HIGH}};
     }},
    {u"yresolution", DM_YRESOLUTION, &DEVMODEW::dmYResolution, nullptr},
    {u"truetype", DM_TTOPTION, &DEVMODEW::dmTTOption, nullptr,
     [](const PrinterDriver&) -> Choices {
         return {{u"bitmap", DMTT_BITMAP},
                 {u"download", DMTT_DOWNLOAD},
                 {u"substitute", DMTT_SUBDEV},
                 {u"outline", DMTT_DOWNLOAD_OUTLINE}};
     }},
    {u"icmmethod", DM_ICMMETHOD, nullptr, &DEVMODEW::dmICMMethod},
    {u"icmintent", DM_ICMINTENT, nullptr, &DEVMODEW::dmICMIntent},
    {u"dithertype", DM_DITHERTYPE, nullptr, &DEVMODEW::dmDitherType},
};

LONG parseValue(const Field& field, std::u16string_view text, const PrinterDriver& driver) {
    // Names go before numbers: a choice whose name is itself a number wins over that plain number.
    const Choices choices = field.choicesOf(driver);
    const std::u16string name = toLowerString(text);
    // "A4" also stands for "A4 (210 x 297 mm)".
    const auto choice = std::ranges::find_if(choices, [&](const Choice& one) {
        // Both sides are in lower case, and the bracket must follow at once: "a4" doesn't find "A4
        // Small".
        const std::u16string full = toLowerString(one.name);
        return full == name || full.starts_with(name + u" (") || full.starts_with(name + u"(");
    });
    if (choice != choices.end())
        return choice->value;
    const auto number = parseWholeNumber<LONG>(text);
    // A number needn't be among the choices, it must only fit the member: 40000 is refused for
    // copies, since set would turn it into -25536.
    if (number && (!field.small || std::in_range<SHORT>(*number)))
        return *number;
    std::string names;
    // The first name brings the lead-in, so without choices the message ends after the value.
    for (const Choice& one : choices)
        names += (names.empty() ? ": it can be " : ", ") + wideToUtf8(one.name);
    throw UsageError(wideToUtf8(field.name) + " can't be " + wideToUtf8(text) + names);
}

}  // namespace

DWORD setField(DEVMODEW& settings, std::u16string_view setting, const PrinterDriver& driver) {
    // Without a sign find gives npos, which min brings down to the length: the whole text is then
    // the name.
    const std::size_t sign = std::min(setting.find(u'='), setting.size());
    const std::u16string_view name = setting.substr(0, sign);
    // The name must match exactly, so "Copies=2" is an unknown field, while the value's case
    // doesn't matter.
    const auto field = std::ranges::find(fields, name, &Field::name);
    if (field == std::end(fields))
        throw UsageError("there is no field " + wideToUtf8(name) + ": it can be " +
                         listFields(~0u));
    // Catches both "copies" (6 + 1 >= 6) and "copies=" (6 + 1 >= 7).
    if (sign + 1 >= setting.size())
        throw UsageError(wideToUtf8(setting) + " is no setting: field=value is needed");
    field->set(settings, parseValue(*field, setting.substr(sign + 1), driver));
    return field->flag;
}

void printFields(const DEVMODEW& settings, const DEVMODEW& wish, DWORD wishedFields,
                 const PrinterDriver& driver) {
    for (const Field& field : fields) {
        const bool isWished = wishedFields & field.flag;
        // A wished field gets its line even if the driver dropped it; the result then reads "not
        // set".
        if (!field.isSet(settings) && !isWished)
            continue;
        const Choices choices = field.choicesOf(driver);
        const auto describe = [&](const DEVMODEW& devmode) {
            if (!field.isSet(devmode))
                return std::string("not set");
            const auto choice = std::ranges::find(choices, field.value(devmode), &Choice::value);
            return choice != choices.end() ? wideToUtf8(choice->name)
                                           : std::to_string(field.value(devmode));
        };
        const std::string result = describe(settings);
        std::cout << wideToUtf8(field.name) << " = " << result;
        // The texts are compared as shown: a wish for 5 copies that became 1 gives "copies = 1
        // (asked for 5)".
        if (isWished && describe(wish) != result)
            std::cout << "  (asked for " << describe(wish) << ")";
        std::cout << "\n";
    }
}

std::string listFields(DWORD mask) {
    std::string names;
    for (const Field& field : fields) {
        if (mask & field.flag)
            names += (names.empty() ? "" : ", ") + wideToUtf8(field.name);
    }
    return names;
}
