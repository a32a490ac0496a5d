#include "session/builders/picture_builders.h"

#include "foundation/printer/driver_info.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/local_storage.h"
#include "foundation/storage/printer_data_store.h"
#include "shortcut/pictures/config_image_coordinator.h"
#include "shortcut/pictures/machine_image_coordinator.h"
#include "window/controls/pictures/image_box_component.h"
#include "window/module_instance.h"

std::shared_ptr<BuiltObject> ConfigImageBuilder::buildComponent(const ComponentNode& node) {
    const bool transparent = node.parameters.getBoolOr(u"transparent", true);
    const auto container = buildPlainContainer(node);
    const auto coordinator = retain(ConfigImageCoordinator::create(
        node.name, node.context->getLock(), node.application(), node.window(), node.storage(),
        node.context->getPrinter(), node.parameters.getTextOr(u"config_file_uri"),
        node.parameters.getTextOr(u"dll_name"), transparent,
        // The descriptions spell it so.
        node.parameters.getBoolOr(u"eracebackground", true)));
    const auto image = createControl<ImageBoxComponent>(
        node, node.placement(node.height(0)), coordinator, node.storage(), transparent, false);
    container->addChild(image);
    coordinator->attachImageBox(image);
    return container;
}

std::shared_ptr<BuiltObject> MachineImageBuilder::buildComponent(const ComponentNode& node) {
    const auto container = buildPlainContainer(node);
    PrinterHandle* const printer = node.context->getPrinter();
    const HMODULE module = getModuleInstance();
    std::shared_ptr<LocalStorage> pictures =
        LocalStorage::create(node.context->getDriverInfo()->getDriverName(),
                             getPrinterDirectoryName(printer, node.context->getLock()),
                             getPackageFileName(module, PackageKind::MachineImage),
                             ExtensionInfo(module, printer).names(), u"miz");
    const auto coordinator = retain(MachineImageCoordinator::create(
        node.name, node.application(), node.window(), node.storage(), std::move(pictures),
        node.parameters.getBoolOr(u"display_selected_tray", false)));
    const auto image = createControl<ImageBoxComponent>(node, node.placement(node.height(0)),
                                                        coordinator, node.storage(), true, false);
    container->addChild(image);
    coordinator->attachImageBox(image);
    return container;
}
