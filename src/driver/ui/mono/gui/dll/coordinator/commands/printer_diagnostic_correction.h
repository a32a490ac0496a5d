#pragma once

#include "window/coordinator.h"

class GuiComponent;
class PrinterHandle;

// Starts the printer diagnostic tool. Its button is there only when the tool says that it can
// serve.
class PrinterDiagnosticCorrection : public Coordinator,
                                    public CreatedAsObserver<PrinterDiagnosticCorrection> {
public:
    PrinterDiagnosticCorrection(std::u16string name, std::shared_ptr<Application> application,
                                HWND window, MetaDataIF* settings, PrinterHandle* printer);

    void setButton(std::shared_ptr<GuiComponent> button) { button_ = std::move(button); }
    std::u16string getClassName() const override { return u"PrinterDiagnosticCorrection"; }

protected:
    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override;

private:
    std::u16string printerName_;
    std::u16string toolPath_;
    std::shared_ptr<GuiComponent> button_;
    bool available_ = false;
};
