#pragma once

#include <memory>

#include "devmode/record/private_information_ui.h"
#include "devmode/record/validation.h"
#include "entry/sheets/gui_if.h"
#include "entry/sheets/lite_delegate_if.h"
#include "foundation/capabilities/meta_data_if.h"

// Makes the parts of one call. They outlive the factory, but not what it was made with. A part that
// can't be made throws.
class ComponentFactoryIF {
public:
    virtual ~ComponentFactoryIF() = default;
    virtual std::unique_ptr<MetaDataIF> createMetaData() = 0;
    virtual std::unique_ptr<GuiIF> createGui(MetaDataIF* settings, LiteDelegateIF* delegate) = 0;
    virtual std::unique_ptr<ValidationIF> createValidation(MetaDataIF* settings,
                                                           TraceLogger* logger) = 0;
    virtual std::unique_ptr<PrivateInformationUIInterface> createPrivateInformationUI() = 0;
};
