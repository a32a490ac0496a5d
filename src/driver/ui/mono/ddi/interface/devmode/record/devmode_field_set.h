// The public DEVMODE as the named texts that print-schema scripts work on.
#pragma once

#include <wingdi.h>

#include <map>
#include <string>

using DevmodeFieldSet = std::map<std::string, std::string>;

// False, and the set as it was, without a DEVMODE.
bool getPublicDevmodeFields(const DEVMODEW* devmode, DevmodeFieldSet& fields);
// Ends at the first value that isn't a number of the field's width.
void setDevmodeFromFieldMap(DEVMODEW* devmode, const DevmodeFieldSet& fields);

// The fields of one DEVMODE while a script runs, and which of them the script changed.
class DevmodeFields {
public:
    explicit DevmodeFields(const DEVMODEW* devmode) { getPublicDevmodeFields(devmode, current_); }

    // False without a DEVMODE.
    bool applyTo(bool changedOnly, DEVMODEW* devmode) const;
    bool setField(const std::string& name, const std::string& value);
    // An unknown name is there from then on, with an empty value.
    std::string getField(const std::string& name) { return current_[name]; }
    const DevmodeFieldSet& currentFields() const { return current_; }

private:
    DevmodeFieldSet changed_;
    DevmodeFieldSet current_;
};
