#include "coordinator/commands/printer_diagnostic_correction.h"

#include "coordinator/commands/companion_program.h"
#include "foundation/printer/printer_handle.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/text/strings.h"
#include "window/gui_component.h"
#include "window/module_instance.h"
#include "window/wordings.h"

PrinterDiagnosticCorrection::PrinterDiagnosticCorrection(std::u16string name,
                                                         std::shared_ptr<Application> application,
                                                         HWND window, MetaDataIF* settings,
                                                         PrinterHandle* printer)
    : Coordinator(std::move(name), std::move(application), window, settings),
      printerName_(printer ? textOrEmpty(printer->getPrinterName()) : std::u16string()),
      toolPath_(readConfigFilePath(getModuleInstance(), u"PrinterDiagnostic_Filename",
                                   u"common_scope")) {}

void PrinterDiagnosticCorrection::onInitialize() {
    constexpr DWORD longestWait = 10000;
    const CompanionProgram tool(toolPath_, u" c");
    available_ = tool.isStarted() && tool.waitForEnd(longestWait) && tool.getExitCode() == 0u;
}

void PrinterDiagnosticCorrection::onRefresh() {
    if (button_ && !available_)
        button_->deactivate();
}

void PrinterDiagnosticCorrection::onUpdate() {
    if (!available_)
        return;
    const std::u16string language = getLanguage(settings());
    CompanionProgram(toolPath_, u" r " + quoteArgument(printerName_) +
                                    (language.empty() ? std::u16string() : u" " + language));
}
