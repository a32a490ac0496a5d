#include <iostream>

#include "capabilities.h"
#include "commands.h"
#include "errors.h"
#include "printer.h"
#include "text.h"

namespace {

const std::u16string sharedScope = u"common_scope::";

// What the database may ask for when a model is made and the device is reached.
const std::u16string valuesForUpdate[] = {u"CDB_CUSTOM_MEDIA_TYPE", u"UI_Customize",
                                          sharedScope + u"DriverType"};

std::u16string printerDataName(const std::u16string& name) {
    return name.starts_with(sharedScope) ? name : u"capsdb_scope::" + name;
}

StoredValues readStoredValues(const Printer& printer) {
    StoredValues values;
    for (const std::u16string& name : valuesForUpdate)
        values[name] = printer.data(printerDataName(name));
    return values;
}

void keepStoredValues(Printer& printer, const StoredValues& values) {
    for (const auto& [name, value] : values) {
        if (!name.starts_with(sharedScope) && !value.empty())
            printer.setData(printerDataName(name), REG_BINARY, value);
    }
}

void useAddress(Capabilities& model, const std::u16string& address) {
    if (address.empty() || !model.setCurrentValue(u"bidi_ipaddress_mode", u"manual") ||
        !model.setCurrentValue(u"bidi_ipaddress", address))
        throw UsageError(toUtf8(address) + " is no address");
}

void printChanges(const std::map<std::u16string, std::u16string>& before,
                  const std::map<std::u16string, std::u16string>& after) {
    int changes = 0;
    for (const auto& [name, value] : after) {
        const auto old = before.find(name);
        if (old == before.end() || old->second == value)
            continue;
        std::cout << "    " << toUtf8(name) << ": " << toUtf8(old->second) << " -> "
                  << toUtf8(value) << "\n";
        ++changes;
    }
    if (changes == 0)
        std::cout << "    no item changed\n";
}

}  // namespace

void updatePrinter(Arguments& arguments) {
    const auto address = arguments.takeOption("address");
    const std::u16string name = arguments.take("PRINTER");
    arguments.finish();

    Printer printer(name, PRINTER_ALL_ACCESS);
    const std::u16string module = printer.driverModule();
    const std::u16string database = module.substr(0, module.rfind(u'\\')) + u"\\lumbexcd.dll";
    const std::u16string knownModel = printer.modelName();
    StoredValues values = readStoredValues(printer);
    Capabilities model(database, knownModel.empty() ? usualModel : knownModel, values, name);
    if (address)
        useAddress(model, *address);

    auto before = model.currentValues();
    if (!model.updateFromDevice())
        throw std::runtime_error(
            toUtf8(name) + " doesn't answer at " +
            (address ? toUtf8(*address) + "; nothing was changed"
                     : "its port; nothing was changed (--address asks elsewhere)"));
    const std::u16string foundModel = model.modelName();
    std::cout << toUtf8(name) << " is a " << toUtf8(foundModel);
    if (foundModel != knownModel) {
        if (!knownModel.empty())
            std::cout << ", not a " << toUtf8(knownModel);
        // What the device and the user's settings changed in the new model.
        before = Capabilities(database, foundModel, values, name).currentValues();
    }
    std::cout << ".\n";
    printChanges(before, model.currentValues());

    printer.setModelName(foundModel);
    keepStoredValues(printer, values);
}
