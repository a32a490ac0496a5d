#pragma once

#include "entry/component_factory_if.h"
#include "entry/driver_call.h"

class ComponentFactory : public ComponentFactoryIF {
public:
    explicit ComponentFactory(const DriverCall& call) : call_(call) {}

    std::unique_ptr<MetaDataIF> createMetaData() override;
    // lumbexug's pages or, without that module, the system's tree of options.
    std::unique_ptr<GuiIF> createGui(MetaDataIF* settings, LiteDelegateIF* delegate) override;
    std::unique_ptr<ValidationIF> createValidation(MetaDataIF* settings,
                                                   TraceLogger* logger) override;
    std::unique_ptr<PrivateInformationUIInterface> createPrivateInformationUI() override;

private:
    const DriverCall& call_;
};
