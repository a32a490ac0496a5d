#pragma once

#include "foundation/system/basic_types.h"
#include "window/coordinator.h"

class ListViewComponent;
class PrinterHandle;

// Lists the extensions that are installed for the printer.
class ExtensionListCoordinator : public Coordinator,
                                 public CreatedAsObserver<ExtensionListCoordinator> {
public:
    // Each key is a column after the name's.
    ExtensionListCoordinator(std::u16string name, std::shared_ptr<Application> application,
                             HWND window, MetaDataIF* settings, PrinterHandle* printer,
                             WideStrings infoKeys);

    // The first one stays. Throws std::invalid_argument without one.
    void setListView(const std::shared_ptr<ListViewComponent>& component);
    std::u16string getClassName() const override { return u"ExtensionListCoordinator"; }

protected:
    void onInitialize() override;
    void onUpdate() override {}
    void onRefresh() override {}

private:
    WideStrings extensionNames_;
    std::shared_ptr<ListViewComponent> listView_;
    WideStrings infoKeys_;
};
