/*
 * Turns the public fields of a DEVMODE into decimal texts under their names and writes such texts
 * back, with one table driving both directions. DevmodeFields reads the texts once at its start
 * and keeps a script's changes twice, among all values and in a map of their own; applyTo writes
 * back one of the two maps.
 */
#include "devmode/record/devmode_field_set.h"

#include <charconv>
#include <variant>

namespace {

struct Field {
    const char* name;
    // The member pointer's type picks the number type: a SHORT field is parsed and range-checked
    // as SHORT, a DWORD field as DWORD.
    std::variant<SHORT DEVMODEW::*, DWORD DEVMODEW::*> member;
};

const Field publicFields[] = {{"dmOrientation", &DEVMODEW::dmOrientation},
                              {"dmPaperSize", &DEVMODEW::dmPaperSize},
                              {"dmPaperLength", &DEVMODEW::dmPaperLength},
                              {"dmPaperWidth", &DEVMODEW::dmPaperWidth},
                              {"dmScale", &DEVMODEW::dmScale},
                              {"dmCopies", &DEVMODEW::dmCopies},
                              {"dmDefaultSource", &DEVMODEW::dmDefaultSource},
                              {"dmPrintQuality", &DEVMODEW::dmPrintQuality},
                              {"dmColor", &DEVMODEW::dmColor},
                              {"dmDuplex", &DEVMODEW::dmDuplex},
                              {"dmYResolution", &DEVMODEW::dmYResolution},
                              {"dmTTOption", &DEVMODEW::dmTTOption},
                              {"dmCollate", &DEVMODEW::dmCollate},
                              {"dmNup", &DEVMODEW::dmNup},
                              {"dmICMMethod", &DEVMODEW::dmICMMethod},
                              {"dmICMIntent", &DEVMODEW::dmICMIntent},
                              {"dmMediaType", &DEVMODEW::dmMediaType},
                              {"dmDitherType", &DEVMODEW::dmDitherType}};

// A sign and digits, and nothing else.
template <class Number>
bool readNumber(std::string_view text, Number& number) {
    // from_chars takes no plus sign, so one is cut off: +5 reads as 5. The plus of +-5 stays,
    // which makes that text fail.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    Number read = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    // Empty text, trailing characters and numbers out of range fail, and the field keeps its old
    // value: 40000 doesn't fit a SHORT, nor -1 a DWORD.
    if (error != std::errc() || end != text.data() + text.size())
        return false;
    number = read;
    return true;
}

}  // namespace

bool getPublicDevmodeFields(const DEVMODEW* devmode, DevmodeFieldSet& fields) {
    if (!devmode)
        return false;
    fields.clear();
    for (const auto& [name, anyMember] : publicFields)
        std::visit(
            [&, &name = name](auto member) { fields[name] = std::to_string(devmode->*member); },
            anyMember);
    return true;
}

void setDevmodeFromFieldMap(DEVMODEW* devmode, const DevmodeFieldSet& fields) {
    if (!devmode)
        return;
    // The table's order counts, not the map's: a bad dmPaperSize leaves dmOrientation written and
    // everything from dmPaperSize on unchanged. Names that the table lacks are ignored.
    for (const auto& [name, anyMember] : publicFields) {
        const auto value = fields.find(name);
        if (value == fields.end())
            continue;
        const bool isWritten = std::visit(
            [&](auto member) { return readNumber(value->second, devmode->*member); }, anyMember);
        if (!isWritten)
            return;
    }
}

bool DevmodeFields::applyTo(bool changedOnly, DEVMODEW* devmode) const {
    setDevmodeFromFieldMap(devmode, changedOnly ? changed_ : current_);
    return devmode != nullptr;
}

bool DevmodeFields::setField(const std::string& name, const std::string& value) {
    current_[name] = value;
    // Setting a field to the value it already has counts as a change too.
    changed_[name] = value;
    return true;
}
