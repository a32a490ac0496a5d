#include "coordinator/displays/extension_list_coordinator.h"

#include <stdexcept>

#include "foundation/printer/driver_info.h"
#include "window/controls/lists/list_view_component.h"
#include "window/module_instance.h"
#include "window/wordings.h"

ExtensionListCoordinator::ExtensionListCoordinator(std::u16string name,
                                                   std::shared_ptr<Application> application,
                                                   HWND window, MetaDataIF* settings,
                                                   PrinterHandle* printer, WideStrings infoKeys)
    : Coordinator(std::move(name), std::move(application), window, settings),
      extensionNames_(ExtensionInfo(getModuleInstance(), printer).names()),
      infoKeys_(std::move(infoKeys)) {}

void ExtensionListCoordinator::setListView(const std::shared_ptr<ListViewComponent>& component) {
    if (!component)
        throw std::invalid_argument("list_view is NULL.");
    if (!listView_)
        listView_ = component;
}

void ExtensionListCoordinator::onInitialize() {
    if (!listView_)
        return;
    for (const std::u16string& extension : extensionNames_) {
        std::u16string label = getWording(settings(), extension);
        if (label.empty())
            label = getElementWording(settings(), getName(), extension);
        // No extension tells anything for the other columns.
        WideStrings cells(1 + infoKeys_.size());
        cells.front() = label.empty() ? extension : label;
        listView_->addItem(extension, cells, {}, false);
    }
}
