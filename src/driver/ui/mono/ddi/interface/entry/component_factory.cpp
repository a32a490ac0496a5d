#include "entry/component_factory.h"

#include "devmode/record/personal_data.h"
#include "entry/meta_data.h"
#include "entry/option_tree/option_tree_gui.h"
#include "entry/sheets/gui.h"
#include "foundation/system/checked_allocation.h"

namespace {

template <class Part>
std::unique_ptr<Part> required(std::unique_ptr<Part> part, const char* name) {
    if (!part)
        throw BadAllocation(name);
    return part;
}

}  // namespace

std::unique_ptr<MetaDataIF> ComponentFactory::createMetaData() {
    return std::make_unique<MetaData>(call_);
}

std::unique_ptr<GuiIF> ComponentFactory::createGui(MetaDataIF* settings, LiteDelegateIF* delegate) {
    if (auto gui = Gui::create(call_.environment(), settings, delegate))
        return gui;
    return required(OptionTreeGui::create(call_.environment(), settings, delegate), "GuiIF.");
}

std::unique_ptr<ValidationIF> ComponentFactory::createValidation(MetaDataIF* settings,
                                                                 TraceLogger* logger) {
    PrinterHandle& printer = call_.printer();
    return required(
        Validation::create(call_.environment(), &call_.translator(), printer.getPrinterName(),
                           printer.getDriverName(), settings, &call_.context(), logger),
        "ValidationIF.");
}

std::unique_ptr<PrivateInformationUIInterface> ComponentFactory::createPrivateInformationUI() {
    return required(
        PersonalData::create(call_.environment(), &call_.translator(), &call_.context()),
        "PrivateInformationUIInterface.");
}
