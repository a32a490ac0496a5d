#pragma once

#include <memory>

#include "foundation/capabilities/caps_db_if.h"
#include "foundation/capabilities/lang_db_if.h"
#include "services/printer_environment.h"

class LangDB : public LangDBIF {
public:
    // Null without capabilities, which must outlive the object, and after any failure.
    static std::unique_ptr<LangDB> create(const PrinterEnvironment& environment, CapsDBIF* capsDB);
};
