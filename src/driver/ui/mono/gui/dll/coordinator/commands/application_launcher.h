#pragma once

#include "window/coordinator.h"

class PrinterHandle;

// Starts the companion program that belongs to the button of its name.
class ApplicationLauncher : public Coordinator, public CreatedAsObserver<ApplicationLauncher> {
public:
    // With `processMonitoring`, the sheet is disabled until the program ends.
    ApplicationLauncher(std::u16string name, std::shared_ptr<Application> application, HWND window,
                        MetaDataIF* settings, PrinterHandle* printer, bool processMonitoring);
    std::u16string getClassName() const override { return u"ApplicationLauncher"; }

protected:
    void onInitialize() override {}
    void onUpdate() override;
    void onRefresh() override {}

private:
    // Empty when it can't be told.
    std::u16string getFaxFolder() const;
    std::u16string makeSendResultArgument() const;
    void start(const std::u16string& program, const std::u16string& arguments);

    std::u16string printerName_;
    bool processMonitoring_;
};
