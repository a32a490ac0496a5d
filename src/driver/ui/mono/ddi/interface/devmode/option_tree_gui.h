#pragma once

#include <memory>

#include "entry/gui_if.h"
#include "entry/lite_delegate_if.h"
#include "entry/meta_data_if.h"

// Shows the settings as the system's own tree of options, when lumbexug is not there.
class OptionTreeGui : public GuiIF {
public:
    // Null without module, printer or settings.
    static std::unique_ptr<OptionTreeGui> create(const PrinterEnvironment& environment,
                                                 MetaDataIF* settings, LiteDelegateIF* delegate);
};
