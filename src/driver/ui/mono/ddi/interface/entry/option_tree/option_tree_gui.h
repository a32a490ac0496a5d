#pragma once

#include <memory>
#include <vector>

#include "entry/option_tree/option_item.h"
#include "entry/sheets/gui_if.h"
#include "entry/sheets/lite_delegate_if.h"
#include "foundation/capabilities/meta_data_if.h"
#include "services/printer_environment.h"

// Shows the settings as the system's own tree of options, when lumbexug is not there.
class OptionTreeGui : public GuiIF {
public:
    // Null without module, printer or settings.
    static std::unique_ptr<OptionTreeGui> create(const PrinterEnvironment& environment,
                                                 MetaDataIF* settings, LiteDelegateIF* delegate);

    // The sheet holds pointers into this object until it is destroyed.
    bool show(BOOL deviceSheet, HANDLE sheet, PFNCOMPROPSHEET sheetFunction) override;

private:
    OptionTreeGui(const PrinterEnvironment& environment, CapsDBIF* capsDB, LangDBIF* langDB,
                  LiteDelegateIF* delegate)
        : environment_(environment), capsDB_(capsDB), langDB_(langDB), delegate_(delegate) {}

    static LONG CALLBACK optionTreeCallback(CPSUICBPARAM* event);
    LONG onSheetEvent(const CPSUICBPARAM& event);
    bool buildItems(bool deviceSheet);

    PrinterEnvironment environment_;
    CapsDBIF* capsDB_;
    LangDBIF* langDB_;
    LiteDelegateIF* delegate_;
    std::vector<std::unique_ptr<OptionItem>> items_;
    std::vector<OPTITEM> lines_;
    std::u16string printerName_;
    std::u16string driverName_;
    COMPROPSHEETUI sheet_{};
};
