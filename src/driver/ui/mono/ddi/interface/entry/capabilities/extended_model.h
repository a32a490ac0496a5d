// Data with which an outside tool extends the printer models, in the driver's common folder, and
// what that tool is told and asks to be done.
#pragma once

#include <optional>
#include <string>

#include "foundation/capabilities/caps_db_if.h"
#include "foundation/capabilities/lang_db_if.h"
#include "services/printer_environment.h"

bool isExtendedModelReady(const PrinterEnvironment& environment);

// JSON texts, written letter for letter as the tool has always had them.
std::string describeExtendedModel(const PrinterEnvironment& environment);
std::string describeModelSelection(CapsDBIF& capsDB);

// Whether the wordings followed the model; none when there is no new model.
std::optional<bool> installExtendedModel(const PrinterEnvironment& environment, CapsDBIF& capsDB,
                                         LangDBIF& langDB);
// Without a wording archive the installed one is removed.
bool installExtendedWording(const PrinterEnvironment& environment, LangDBIF& langDB);
