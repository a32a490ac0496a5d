#pragma once

#include <string_view>

// How far a setting's value may go, the least secret first.
enum class Secrecy {
    None,
    // Names and texts of the user: logs mask them.
    Personal,
    // Only who may change it can read it. It is in no log, report or print ticket.
    Code,
    // The same, and what was typed isn't shown again.
    Password,
};

// By the setting's name, as it is written. What logs, reports, print tickets and sheets leave out
// or mask is decided here; sheets and their reports also hide the `private_features` of a package.
Secrecy secrecyOf(std::u16string_view feature);
