#pragma once

#include <memory>

#include "entry/sheets/gui_exports.h"
#include "entry/sheets/gui_if.h"
#include "foundation/system/dll_file.h"
#include "services/printer_environment.h"

// The pages of lumbexug, which stays loaded as long as its sheet.
class Gui : public GuiIF {
public:
    // Null when the file named by "GUI_DllName" can't be loaded.
    static std::unique_ptr<Gui> create(const PrinterEnvironment& environment, MetaDataIF* settings,
                                       LiteDelegateIF* delegate);
    ~Gui() override;

    bool show(BOOL deviceSheet, HANDLE sheet, PFNCOMPROPSHEET sheetFunction) override;

private:
    Gui(const PrinterEnvironment& environment, MetaDataIF* settings, LiteDelegateIF* delegate,
        std::unique_ptr<DllFile> library)
        : environment_(environment),
          settings_(settings),
          delegate_(delegate),
          library_(std::move(library)) {}

    bool addPages(BOOL deviceSheet, HANDLE sheet, PFNCOMPROPSHEET sheetFunction);
    bool isAutoConfigWanted();
    bool autoConfigure();

    PrinterEnvironment environment_;
    MetaDataIF* settings_;
    LiteDelegateIF* delegate_;
    std::unique_ptr<DllFile> library_;
    GuiObjects_S* session_ = nullptr;
};
